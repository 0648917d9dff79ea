#pragma once

#include "core/settings_record.h"
#include "userdata/settings/record_owner.h"

struct tRadarRange {
  float nauticalMiles = 0;
  std::int16_t unused[2] = {};
  int offsetX = 0, offsetY = 0;  // of the boat from the middle of the picture, in percent
  void Fields(auto& record) { record.Float(nauticalMiles).Int16(unused, offsetX, offsetY); }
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
};
inline constexpr tSettingsRecord<tRadarInstallation> kRadarInstallation{
    .number = 115, .onSave = TellOwner<tRadarInstallation>};
