#include <gtest/gtest.h>

#include "userdata/depth_range.h"
#include "userdata/settings/choices.h"
#include "userdata/settings/gps_alarms.h"
#include "userdata/settings/last_position.h"
#include "userdata/settings/radar_alarms.h"
#include "userdata/settings/recordings.h"
#include "userdata/settings/time_zone.h"
#include "userdata/settings/timers.h"
#include "userdata/settings/trail_recording.h"
#include "userdata/settings/trip.h"
#include "userdata/settings/water_sensors.h"

namespace {

TEST(Settings, OwnersHearOfWhatIsSaved) {
  SetSettingsStore(nullptr);
  int told = 0;
  WhenSaved<tActiveTrail>([&](const tActiveTrail& trail) { told = trail.id; });
  kActiveTrail.Save({7});
  gRecordSaved<tActiveTrail>.Forget();
  EXPECT_EQ(told, 7);
  EXPECT_EQ(kActiveTrail.Load().id, 7);
}

TEST(Settings, WhatCannotBeIsPutRight) {
  SetSettingsStore(nullptr);
  tGpsAlarmSettings alarms;
  alarms.offCourseLimit = 1e300;
  kGpsAlarmSettings.Save(alarms);
  EXPECT_EQ(kGpsAlarmSettings.Load().offCourseLimit, 1);
  tLastPosition nowhere;
  nowhere.position.lat = 7;
  kLastPosition.Save(nowhere);
  EXPECT_EQ(kLastPosition.Load().position, tLastPosition::First().position);
}

TEST(DaylightSaving, ItsRecordIsThirtyBytes) {
  SetSettingsStore(nullptr);
  EXPECT_EQ(kTimeZoneSettings.Load().selection, tTimeZoneSettings::kNoDaylightSaving);
  tMemoryStream stream;
  EXPECT_NE(SettingsStore().ReadSetting(88, 0, stream), 0);  // a missing one is not written back
  kTimeZoneSettings.Save({});
  SettingsStore().ReadSetting(88, 0, stream);
  EXPECT_EQ(stream.Bytes().size(), 30u);
}

TEST(DepthRange, FollowsTheBottomWithoutJumpingToAndFro) {
  struct {
    double shown, depth;
    tDepthUnit unit;
    int chosen;
  } const cases[] = {
      {60, 30, tDepthUnit::Feet, 60},       {60, 58, tDepthUnit::Feet, 100},
      {60, 7, tDepthUnit::Feet, 10},        {60, 20000, tDepthUnit::Feet, 10000},
      {60, 0, tDepthUnit::Feet, 5},         {5, 1.95, tDepthUnit::Meters, 5},
      {20000, 90, tDepthUnit::Meters, 200}, {7, 5, tDepthUnit::Fathoms, 8},
  };
  for (const auto& c : cases) {
    const int chosen = ChooseDepthRange(c.shown, c.depth, c.unit);
    EXPECT_EQ(chosen, c.chosen) << c.shown << " " << c.depth;
    EXPECT_EQ(ChooseDepthRange(chosen, c.depth, c.unit), chosen);
  }
}

}  // namespace
