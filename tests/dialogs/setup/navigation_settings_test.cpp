#include <gtest/gtest.h>

#include "bench/window_bench.h"
#include "core/geo/position_settings.h"
#include "core/text/date_text.h"
#include "core/unit_settings.h"
#include "dialogs/setup/gps/gps_dialogs.h"
#include "dialogs/setup/map/map_settings_dialogs.h"
#include "dialogs/setup/ports/port_dialogs.h"
#include "dialogs/setup/position/position_dialogs.h"
#include "nav/gps/gps.h"
#include "nav/present.h"
#include "ui/toolkit/column_list.h"
#include "userdata/settings/gps_alarms.h"
#include "userdata/settings/map_view.h"
#include "userdata/settings/nav_destination.h"

namespace {

class NavigationSettings : public testing::Test {
 protected:
  NavigationSettings() {
    SetSettingsStore(nullptr);
    Present() = {};
    if (HasWindow(kCommPortsDialog)) return;
    AddCommPortsScreen();
    AddGpsAlarmsScreen();
    AddInitializeGpsScreen();
    AddMapFixScreen();
    AddMapOrientationScreen();
    AddSatelliteListScreen();
    AddSteeringOverlay();
  }
  ~NavigationSettings() override { Present() = {}; }

  void Use(const tWindowKey& key, const char* keys) {
    bench.OpenByKey(key);
    bench.Press(keys);
  }

  tWindowBench bench;
};

TEST_F(NavigationSettings, TheUnitListensToOnePortAndHasOneRadar) {
  Use(kCommPortsDialog, "DOWN*2 ENT RIGHT ENT");
  EXPECT_FALSE(kSerialPortSettings.Load().port1.nmeaIn);
  EXPECT_TRUE(kSerialPortSettings.Load().port2.nmeaIn);
  bench.Press("DOWN ENT LEFT DOWN");
  const tSerialPortSettings ports = kSerialPortSettings.Load();
  EXPECT_TRUE(ports.port2.radar);
  EXPECT_FALSE(ports.port2.nmeaIn);
  EXPECT_FALSE(bench.Top()->Control(3).IsEnabled()) << "Radar of port 1";
  bench.Press("EXIT");
  Use(kCommPortsDialog, "RIGHT ENT");
  EXPECT_FALSE(kSerialPortSettings.Load().port2.radar) << "its box is within reach";
  EXPECT_EQ(kBaudTable[kSerialPortSettings.Load().port2.baudIndex], 9600) << "as when new";
}

TEST_F(NavigationSettings, AWorkshopsReceiverComesAndGoesByFivePresses) {
  kSerialPortSettings.Save({.port1 = {.baudIndex = 2, .nmeaOut = true, .nmeaIn = true}});
  Use(kSatelliteListDialog, "WPT*4");
  EXPECT_FALSE(kSerialPortSettings.Load().HasExternalGps());
  bench.Press("WPT");
  EXPECT_TRUE(kSerialPortSettings.Load().port1GpsIn);
  bench.Press("WPT*5 EXIT");
  const tSerialPortSettings ports = kSerialPortSettings.Load();
  EXPECT_FALSE(ports.HasExternalGps());
  EXPECT_TRUE(ports.port1.nmeaOut && ports.port1.nmeaIn) << "for the autopilot";

  kSerialPortSettings.Save({.port1 = {.baudIndex = 8, .radar = true}});
  Use(kSatelliteListDialog, "WPT*5 EXIT");
  EXPECT_FALSE(kSerialPortSettings.Load().HasExternalGps()) << "a radar has its port to itself";
}

TEST_F(NavigationSettings, AlarmDistancesStayUnlessTheUserChangesThem) {
  kUnitSettings.Save({.distance = tDistanceUnit::Metric});
  kGpsAlarmSettings.Save({.anchorRadius = 6, .arrivalRadius = 0.1 / 1.852});
  Use(kGpsAlarmsDialog, "ENT RIGHT ENT RIGHT DOWN ENT EXIT");
  const tGpsAlarmSettings alarms = kGpsAlarmSettings.Load();
  EXPECT_EQ(alarms.anchorRadius, 6) << "shown as 9.00 km";
  EXPECT_EQ(alarms.offCourseLimit, tGpsAlarmSettings().offCourseLimit);
  EXPECT_NEAR(alarms.arrivalRadius * 1852, 10, 1e-6) << "0.00 km was entered";
  EXPECT_FALSE(alarms.arrivalOn || alarms.passedOn);
}

TEST_F(NavigationSettings, AnAnchorThatDragsIsWatchedAnewByItsBox) {
  for (const bool hasDragged : {false, true}) {
    kNavDestination.Save(
        {.isActive = true, .isAnchor = true, .progress = {.raised = {.anchor = hasDragged}}});
    kGpsAlarmSettings.Save({.anchorOn = true});
    Use(kGpsAlarmsDialog, "DOWN*4 ENT EXIT");
    EXPECT_EQ(kGpsAlarmSettings.Load().anchorOn, hasDragged) << "was it checked?";
  }
}

TEST_F(NavigationSettings, AHeldArrowSteersInGrowingSteps) {
  kUnitSettings.Save({.distance = tDistanceUnit::Nautical, .heading = tHeadingReference::True});
  const struct {
    const char* key;
    int presses, from, to;
  } cases[] = {{"UP", 5, 0, 5},      {"UP", 10, 0, 50},   {"UP", 12, 0, 150},
               {"UP", 12, 900, 999}, {"DOWN", 6, 28, 20}, {"DOWN", 7, 28, 10},
               {"DOWN", 3, 1, 0},    {"LEFT", 6, 3, 356}, {"RIGHT", 11, 343, 3}};
  GPS().LetMove(tBoatMover::User);
  GPS().SetSimulatedMotion(tBoatMover::User, {});  // nobody else sets her going here
  bench.OpenByKey(kSimulatorSteering);
  for (const auto& [key, presses, from, to] : cases) {
    kGpsSimulator.Save(
        {.course = from * kRadiansPerDegree, .speed = 1.0 * from, .simulating = true});
    bench.Hold(key, presses - 1);
    const tGpsSimulator boat = kGpsSimulator.Load();
    const bool isTurn = key[0] == 'L' || key[0] == 'R';
    EXPECT_NEAR(isTurn ? boat.course * kDegreesPerRadian : boat.speed, to, 1e-6) << key << presses;
  }
}

TEST_F(NavigationSettings, InitializingSetsTheClockByTheTimeThatItShows) {
  Present().nav.fix.SetPosition(tLatLon::Degrees(20, 90));
  GPS().SetUtc(300'000'000);
  GPS().SetZone(5 * 3600);
  const std::int32_t local = GPS().Local();
  Use(kInitializeGpsDialog, "EXIT");
  EXPECT_EQ(GPS().Utc(), 300'000'000) << "nothing was touched";
  Use(kInitializeGpsDialog, "ENT RIGHT UP ENT EXIT");
  EXPECT_EQ(GPS().Utc(), 300'000'000) << "only the latitude";
  Use(kInitializeGpsDialog, "RIGHT DOWN*2 ENT DOWN ENT EXIT");
  EXPECT_EQ(GPS().Utc(), 300'000'000 + kSecondsPerDay);
  Use(kInitializeGpsDialog, "DOWN ENT UP ENT UP RIGHT DOWN*2 ENT DOWN ENT EXIT");
  EXPECT_EQ(GPS().Utc(), local + 2 * kSecondsPerDay + 6 * 3600) << "by the sun at 90 W";
}

TEST_F(NavigationSettings, TheOriginOfAMapFixIsTypedInDegrees) {
  kPositionSettings.Save({.format = tPositionNotation::MapFix, .mapFix = {}});
  Use(kMapFixDialog, "ENT RIGHT UP*2 ENT RIGHT ENT RIGHT UP*4 ENT EXIT");
  const tPositionSettings settings = kPositionSettings.Load();
  EXPECT_EQ(settings.format, tPositionNotation::MapFix);
  EXPECT_EQ(settings.mapFix.scale, 20000);
  EXPECT_NEAR(tLatLon(settings.mapFix.origin).lat * kDegreesPerRadian, 40, 1e-4);

  Use(kMapFixDialog, "ENT UP ENT RIGHT ENT RIGHT UP*5 RIGHT UP*5 ENT EXIT RIGHT ENT");
  EXPECT_EQ(bench.Windows(), 0);
  EXPECT_EQ(kPositionSettings.Load().mapFix.scale, 20000) << "95 degrees, and cancelled";
  EXPECT_EQ(kPositionSettings.Load().format, tPositionNotation::MapFix);
}

TEST_F(NavigationSettings, TheMapTurnsWithTheFocusAndALinkedOneWithIt) {
  Use(kMapOrientationDialog, "DOWN");
  EXPECT_EQ(LoadMapOptions(0).orientation, tMapOrientation::TrackUp);
  EXPECT_EQ(LoadMapOptions(1).orientation, tMapOrientation::NorthUp);
  kChangeBothMaps.Save({true});
  bench.Press("DOWN");
  EXPECT_EQ(LoadMapOptions(1).orientation, tMapOrientation::CourseUp);
}

TEST_F(NavigationSettings, SatellitesAreListedAlsoWithoutAPlaceInTheSky) {
  tSatelliteStatus& status = Present().satellites;
  status.channels[1] = {.used = true, .prn = 7, .signal = 44};
  status.channels[4] = {.prn = 12, .signal = 30};
  status.satellites[0] = {7, 200 * kRadiansPerDegree, 35 * kRadiansPerDegree};
  status.count = 1;
  const auto& list = bench.OpenByKey(kSatelliteListDialog)->Control<tColumnList>(0);
  tString shown;
  for (int row = 0; row < list.Count(); ++row) {
    for (int column = 0; column < 5; ++column) shown += list.GetCellText(column, row) + " ";
  }
  EXPECT_EQ(shown, "7 35° 200° Yes 44 12 --° ---° No 30 ");
}

}  // namespace
