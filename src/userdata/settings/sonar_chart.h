#pragma once

#include "core/settings_record.h"
#include "userdata/settings/record_owner.h"

/** The user keeps several sets of sonar settings and works with one of them. Records of a preset are
 *  sub-records: LoadOfPreset(kSonarRange). */
struct tSonarPreset {
  static constexpr int kCount = 8;
  int index = 0;
  void Fields(auto& record) { record.Int32(index); }
  void Mend() {
    if (index < 0 || index >= kCount) index = 0;
  }
};
inline constexpr tSettingsRecord<tSonarPreset> kSonarPreset{.number = 108,
                                                            .onSave = TellOwner<tSonarPreset>};

/** A record of the preset in use. */
template <class T>
T LoadOfPreset(const tSettingsRecord<T>& record) {
  return record.Load(kSonarPreset.Load().index);
}
template <class T>
void SaveOfPreset(const tSettingsRecord<T>& record, const T& settings) {
  record.Save(settings, kSonarPreset.Load().index);
}

// ---- of each preset

struct tSonarFeatures {
  bool automaticChart = true;
  bool shows50kHz = false;
  bool fishSymbols = true;
  bool fishDepths = true;
  bool unused = false;
  void Fields(auto& record) {
    record.Bool(automaticChart, shows50kHz, fishSymbols, fishDepths, unused);
  }
};
inline constexpr tSettingsRecord<tSonarFeatures> kSonarFeatures{
    .number = 5, .onSave = TellOwner<tSonarFeatures>};

/** What cleans the echoes of one frequency. */
struct tSonarFilters {
  bool autoSensitivity = true;
  int noiseRejection = 1;
  int surfaceClarity = 0;
  void Fields(auto& record) {
    int unused = 0;
    record.Int16(unused).Bool(autoSensitivity).Int16(unused, unused);
    record.Int16(noiseRejection, surfaceClarity);
  }
};
inline constexpr tSettingsRecord<tSonarFilters> kSonarFilters200kHz{.number = 6};
inline constexpr tSettingsRecord<tSonarFilters> kSonarFilters50kHz{.number = 71};

/** Depths in feet. */
struct tSonarRange {
  /** A ping reaches deeper than the chart's scale: this times its end is the lower limit. */
  static constexpr float kPingPart = 1.1070111F;

  bool sonarOn = true;  // the chart scrolls
  int chartSpeed = 8;   // 0 to 8
  float upperLimit = 0;
  float lowerLimit = 110.7011F;
  bool autoRange = true;
  float pingSpeed = 0;  // -1 to 1
  void Fields(auto& record) {
    record.Bool(sonarOn).Int16(chartSpeed).Float(upperLimit, lowerLimit);
    record.Bool(autoRange).Float(pingSpeed);
  }
};
inline constexpr tSettingsRecord<tSonarRange> kSonarRange{.number = 7,
                                                          .onSave = TellOwner<tSonarRange>};

/** How a sonar page is looked at; a sub-record for each page. */
struct tSonarChartView {
  int zoomLevel = 0;
  bool cursorOn = false;
  int cursorRow = 0;
  int cursorColumn = 0;
  std::int16_t zoomOffset[3] = {};
  void Fields(auto& record) {
    record.Int16(zoomLevel).Bool(cursorOn).Int16(cursorRow).Int32(cursorColumn).Int16(zoomOffset);
  }
};
inline constexpr tSettingsRecord<tSonarChartView> kSonarChartView{.number = 14};
