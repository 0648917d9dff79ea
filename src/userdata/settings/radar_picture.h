#pragma once

#include <algorithm>
#include <cmath>

#include "core/settings_record.h"
#include "userdata/settings/record_owner.h"

inline constexpr float kRadarRanges[] = {0.125, 0.25, 0.5, 0.75, 1,  1.5, 2,  3,
                                         4,     6,    8,   12,   16, 24,  36, 48};
inline constexpr int kRadarTrailSeconds[] = {0, -1, 15, 30, 60, 180, 360};

struct tRadarRange {
  float nauticalMiles = 1;  // one of kRadarRanges
  std::int16_t unused[2] = {};
  int offsetX = 0, offsetY = 0;  // of the boat from the middle of the picture, in percent
  void Fields(auto& record) { record.Float(nauticalMiles).Int16(unused, offsetX, offsetY); }

  bool IsCentred() const { return offsetX == 0 && offsetY == 0; }
  bool IsOffsetAllowed() const { return std::lround(std::hypot(offsetX, offsetY)) <= 66; }
  /** To the far side of the picture. */
  double FarNm() const { return nauticalMiles * (1 + std::hypot(offsetX, offsetY) / 100); }

  void Mend() {
    if (std::ranges::count(kRadarRanges, nauticalMiles) == 0) nauticalMiles = 1;
    if (!IsOffsetAllowed()) offsetX = offsetY = 0;
  }
};
inline constexpr tSettingsRecord<tRadarRange> kRadarRange{.number = 113,
                                                          .onSave = TellOwner<tRadarRange>};

struct tRadarInstallation {
  enum tOrientation : std::int32_t { HeadUp, NorthUp, CourseUp };
  int unused = 0;
  tOrientation orientation = HeadUp;
  int trailSeconds = 0;  // how long echoes leave a trail; -1 for ever
  bool echoExpansion = false;
  int alignment = 0;  // degrees, as the rest
  int silentFrom = 0, silentTo = 0;
  int parkedAt = 0;
  void Fields(auto& record) {
    record.Int16(unused, orientation, trailSeconds).Bool(echoExpansion);
    record.Int16(alignment, silentFrom, silentTo, parkedAt);
  }
  void Mend() {
    if (orientation < HeadUp || orientation > CourseUp) orientation = HeadUp;
    if (trailSeconds < -1 || trailSeconds > 255 * 60) trailSeconds = 0;
  }
};
inline constexpr tSettingsRecord<tRadarInstallation> kRadarInstallation{
    .number = 115, .onSave = TellOwner<tRadarInstallation>};
