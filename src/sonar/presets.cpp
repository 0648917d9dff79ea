#include "sonar/presets.h"

#include "sonar/sonar_manager.h"

namespace {

void ForEachRecordOfPreset(const auto& visit) {
  visit(kSonarRange);
  visit(kSonarFeatures);
  visit(kSonarChartModes);
  visit(kSonarSensitivities);
  for (const tFrequency frequency : kFrequencies) {
    visit(GraylineRecord(frequency));
    visit(FiltersRecord(frequency));
  }
}

}  // namespace

void CommitPreset() {
  ForEachRecordOfPreset([](const auto& record) { CommitOfPreset(record); });
  kSonarPreset.Commit();
  kSonarPresetNames.Commit();
}

void ResetPreset() {
  ForEachRecordOfPreset([](const auto& record) { SaveOfPreset(record, record.defaults()); });
  Sonar().ReloadGainLevels();

  const int preset = kSonarPreset.Load().index;
  tSonarPresetNames presets = kSonarPresetNames.Load();
  presets.names[preset] = tSonarPresetNames().names[preset];
  kSonarPresetNames.Save(presets);
  CommitPreset();
}

void SwitchAutoRangeOff() {
  ChangeOfPreset(kSonarFeatures, [](tSonarFeatures& features) {
    if (features.fishSymbols) features.fishSymbols = features.fishDepths = false;
  });
  ChangeOfPreset(kSonarRange, [](tSonarRange& range) { range.autoRange = false; });
  CommitOfPreset(kSonarFeatures);
  CommitOfPreset(kSonarRange);
}

void SetAutoSensitivity(bool on) {
  for (const tFrequency frequency : kFrequencies) {
    ChangeOfPreset(FiltersRecord(frequency), [on](auto& filters) { filters.autoSensitivity = on; });
  }
  Sonar().KeepGainLevels();
}
