#pragma once

#include "sonar/sonar_settings.h"

/** Reads a record of the preset in use, has it changed, and puts it to work. */
template <class T>
void ChangeOfPreset(const tSettingsRecord<T>& record, const auto& change) {
  T settings = LoadOfPreset(record);
  change(settings);
  SaveOfPreset(record, settings);
}

/** Makes a record of the preset in use last. */
template <class T>
void CommitOfPreset(const tSettingsRecord<T>& record) {
  record.Commit(kSonarPreset.Load().index);
}

/** All of them, and the names and the choice of the presets. */
void CommitPreset();

/** The preset in use is as it came from the factory, with its name. */
void ResetPreset();

/** The user takes the range into his own hands. Fish symbols go, as they need an automatic chart. */
void SwitchAutoRangeOff();

/** Of both frequencies. */
void SetAutoSensitivity(bool on);
