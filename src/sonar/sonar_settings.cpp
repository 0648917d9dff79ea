#include "sonar/sonar_settings.h"

#include <algorithm>

void tSonarGrayline::Mend() {
  for (int& level : levels) level = std::clamp(level, 0, kHighest);
}

void tSonarChartModes::Mend() {
  for (tChartMode& mode : modes) {
    if (mode < tChartMode::Grayscale || mode > tChartMode::UserRegions) {
      mode = tChartMode::WhiteBackground;
    }
  }
}

void tSonarSensitivities::Mend() {
  for (auto& channel : of) {
    for (tSensitivity& one : channel) one.level = std::clamp(one.level, 0, 100);
  }
}

tSonarSettings tSonarSettings::Load() {
  tSonarSettings all;
  all.preset = kSonarPreset.Load().index;
  all.features = kSonarFeatures.Load(all.preset);
  all.range = kSonarRange.Load(all.preset);
  for (const tFrequency frequency : kFrequencies) {
    all.filters[frequency] = FiltersRecord(frequency).Load(all.preset);
    all.grayline[frequency] = GraylineRecord(frequency).Load(all.preset);
  }
  all.chartModes = kSonarChartModes.Load(all.preset);

  all.transducer = kDetectedTransducer.Load();
  all.isTransducerDetected = all.transducer.mode != tSonarChannelMode::Undetected;
  if (!all.isTransducerDetected) all.transducer = kTransducerType.Load();
  if (all.transducer.mode == tSonarChannelMode::Undetected) all.transducer = {};

  all.test = kSonarTestOptions.Load();
  all.log = kSonarLogSettings.Load();
  return all;
}
