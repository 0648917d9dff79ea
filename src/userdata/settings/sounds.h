#pragma once

#include <algorithm>
#include <array>

#include "core/settings_record.h"
#include "userdata/settings/record_owner.h"

enum class tAlarmStyle : int { Beeps = 0, SoundEffects = 1, Songs = 2 };

/** What the user wants to hear. */
struct tAudioSettings {
  static constexpr int kFullVolume = 1024;
  static constexpr int kVolumeStep = 128;

  bool keySounds = true;
  bool alarmSounds = true;
  int volume = kFullVolume;
  tAlarmStyle style = tAlarmStyle::Beeps;

  void Fields(auto& record) { record.Bool(keySounds, alarmSounds).Int16(volume, style); }
  void Mend() {
    volume = std::clamp(volume, 0, kFullVolume);
    if (style < tAlarmStyle::Beeps || style > tAlarmStyle::Songs) style = tAlarmStyle::Beeps;
  }
};
inline constexpr tSettingsRecord<tAudioSettings> kAudioSettings{
    .number = 3, .onSave = TellOwner<tAudioSettings>};

/** Stored with the others, though nothing in the unit goes by it. */
struct tOtherAudioSettings {
  std::array<std::int16_t, 7> values = {-3};
  void Fields(auto& record) { record.Int16(values); }
};
inline constexpr tSettingsRecord<tOtherAudioSettings> kOtherAudioSettings{.number = 104};
