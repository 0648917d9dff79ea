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
  /** Who buys one of the better units wants to see the echoes of fish, not symbols. */
  static tSonarFeatures First();
  bool operator==(const tSonarFeatures&) const = default;
  void Fields(auto& record) {
    record.Bool(automaticChart, shows50kHz, fishSymbols, fishDepths, unused);
  }
};
inline constexpr tSettingsRecord<tSonarFeatures> kSonarFeatures{
    .number = 5, .defaults = tSonarFeatures::First, .onSave = TellOwner<tSonarFeatures>};

/** What cleans the echoes of one frequency. */
struct tSonarFilters {
  static constexpr int kHighestLevel = 3;  // 0 is off

  bool autoSensitivity = true;
  int noiseRejection = 1;
  int surfaceClarity = 0;
  void Fields(auto& record) {
    int unused = 0;
    record.Int16(unused).Bool(autoSensitivity).Int16(unused, unused);
    record.Int16(noiseRejection, surfaceClarity);
  }
  void Mend();
};
inline constexpr tSettingsRecord<tSonarFilters> kSonarFilters200kHz{
    .number = 6, .onSave = TellOwner<tSonarFilters>};
inline constexpr tSettingsRecord<tSonarFilters> kSonarFilters50kHz{
    .number = 71, .onSave = TellOwner<tSonarFilters>};

/** Depths in feet. */
struct tSonarRange {
  /** A ping reaches deeper than the chart's scale: this times its end is the lower limit. */
  static constexpr float kPingPart = 1.1070111F;
  static constexpr int kFastestChart = 8;
  static constexpr float kDeepest = 10000;
  static constexpr float kLeastSpan = 5;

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
  void Mend();
  /** The chart has a column for one of so many pings. */
  int PingsPerColumn() const { return kFastestChart + 1 - chartSpeed; }
};

/** Where the scale of a chart ends whose pings reach down to `lower`; and the other way round. */
constexpr float ShownLowerLimit(float upper, float lower) {
  return upper + (lower - upper) * 0.9033333F;
}
constexpr float RequestedLowerLimit(float upper, float shownLower) {
  return upper + (shownLower - upper) * tSonarRange::kPingPart;
}

inline constexpr tSettingsRecord<tSonarRange> kSonarRange{.number = 7,
                                                          .onSave = TellOwner<tSonarRange>};
