#include "nav/navigator/navigator.h"

#include <gmock/gmock.h>

#include "core/geo/great_circle.h"
#include "nav/delete_route.h"
#include "nav/gps/gps.h"
#include "nav/gps_bench.h"
#include "nav/navigation/navigation.h"
#include "nav/navigator/trip_meter.h"
#include "nav/nmea0183/output.h"
#include "nav/route_points.h"
#include "services/alarm_notes.h"
#include "services/eventgen/housekeeping.h"
#include "ui/shell/unit_steps.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/recordings.h"
#include "userdata/user_data.h"

namespace {

using testing::AllOf;
using testing::AnyOf;
using testing::HasSubstr;
using testing::Not;

/** The navigator of a unit with a receiver on port 1. */
class NavigatorTest : public tGpsBench {
 protected:
  void SetUp() override {
    tGpsBench::SetUp();
    UsePorts(ReceiverOnPort1());
    bench::Run([] { Navigator().StopNavigation(); });
  }
  /** Heads north along a meridian, a second for each fix. */
  void HearFix(double minutesNorth, double knots = 5) {
    char fields[80];
    ++second;
    std::snprintf(fields, sizeof fields, "GPRMC,12%04d,A,54%07.4f,N,01000.0000,E,%.1f,0.0,150608,,",
                  second / 60 * 100 + second % 60, minutesNorth, knots);
    cables[1].Send(Wire(fields));
    bench::Wait(1000);
  }
  static void WatchAnchor() {
    Navigator().GoToAnchor();
    kGpsAlarmSettings.Save({.anchorOn = true});
  }
  inline static int second = 0;
  static tLatLon North(double minutes) { return tLatLon::Degrees(54 + minutes / 60, 10); }
};

TEST_F(NavigatorTest, KnowsTheWayAndLosesItWithTheReceiver) {
  HearFix(30);
  HearFix(30);
  bench::Run([] { Navigator().GoToPosition(North(35), "Buoy"); });
  HearFix(31);
  const tPresent now = PresentNow();
  EXPECT_TRUE(now.hasLeg);
  EXPECT_NEAR(now.nav.distance, 4, 0.02);
  EXPECT_NEAR(now.arrival.leg.secondsToGo, 4.0 / 5 * 3600, 20);

  const tAlarmNotes notes;
  bench::Wait(3000);
  EXPECT_TRUE(PresentNow().nav.fix.valid) << "a sentence may be lost";
  bench::Wait(5000);
  EXPECT_FALSE(PresentNow().nav.fix.valid);
  EXPECT_EQ(PresentNow().nav.fix.Position(), now.nav.fix.Position());
}

TEST_F(NavigatorTest, ARejectedFixMovesNobody) {
  HearFix(30);
  HearFix(30.01);
  const double odometer = ShownTrip().distance;
  kTripCalculator.Save({.on = true});
  HearFix(45);
  EXPECT_EQ(PresentNow().nav.fix.Position(), North(30.01));
  HearFix(30.02);
  HearFix(30.03);
  EXPECT_LT(ShownTrip().distance - odometer, 0.1);
}

TEST_F(NavigatorTest, TheNoiseOfAReceiverIsNoDistance) {
  HearFix(30);
  HearFix(30);
  const auto covered = [this](double knots, double step) {
    const double before = UnitTotals().distance;
    for (int i = 0; i < 5; ++i) HearFix(30 + i % 2 * step, knots);
    return UnitTotals().distance - before;
  };
  EXPECT_EQ(covered(0.4, 0.01), 0);
  EXPECT_EQ(covered(2, 0.001), 0);
  EXPECT_NEAR(covered(2, 0.01), 0.04, 0.002);
}

TEST_F(NavigatorTest, WhereTheBoatWentWhileThePcSleptNobodyKnows) {
  kTripCalculator.Save({.on = true});
  HearFix(30);
  HearFix(30.01);
  const double before = ShownTrip().distance;
  const tDataStorageProxy store;
  const int trail = Navigator().trail.ActiveTrail();
  const int points = store->GetTrailPointCount(trail);
  second += 61;
  HearFix(30.5);
  HearFix(30.51);
  EXPECT_NEAR(ShownTrip().distance - before, 0.01, 0.001);
  const int next = store->GetTrailPointCount(trail) - 1;
  EXPECT_GT(next, points - 1);
  EXPECT_FALSE(store->GetTrailPoints(trail, next, 1)->IsConnected(0));
}

TEST_F(NavigatorTest, ASimulatedBoatOnARealOneLeavesNoTrace) {
  HearFix(30);
  HearFix(30.01);
  kTripCalculator.Save({.on = true});
  bench::Run([] {
    const tLatLon elsewhere = North(50);
    kGpsSimulator.Save({elsewhere.lat, elsewhere.lon, 0, 60, 0, true});
  });
  HearFix(30.01);
  const tTripData before = ShownTrip();
  for (int i = 0; i < 4; ++i) HearFix(30.01);
  bench::Wait(12000);  // the receiver is switched off
  EXPECT_TRUE(PresentNow().nav.fix.IsOnlyShown());
  EXPECT_EQ(ShownTrip().distance, before.distance);
  EXPECT_EQ(ShownTrip().seconds, before.seconds);
  const tDataStorageProxy store;
  const int trail = Navigator().trail.ActiveTrail();
  const auto last = store->GetTrailPoints(trail, store->GetTrailPointCount(trail) - 1, 1);
  ASSERT_TRUE(last);
  EXPECT_LT(RhumbDistanceNm(tLatLon(last->points.front()), North(30.01)), 0.01);
}

TEST_F(NavigatorTest, ABoatThatARecordingTakesElsewhereHasNotSailedThere) {
  kTripCalculator.Save({.on = true});
  const auto play = [](bool on) {
    bench::Run([=] { kSonarSimulator.Save({{.on = on, .movesBoat = true}}); });
  };
  bench::Run([] {
    kGpsSimulator.Save({});  // one under way would keep her place
    kGpsSimulator.Save({North(30).lat, North(30).lon, 0, 1, 0, true});
  });
  bench::Wait(4000);
  const double before = ShownTrip().distance;
  play(true);
  bench::Wait(1500);  // until its first ping with a position
  bench::Run([] {
    GPS().SetSimulatedMotion(tBoatMover::SonarLog, {.position = North(31), .speedKnots = 1});
  });
  bench::Wait(2000);
  EXPECT_EQ(PresentNow().nav.fix.Position(), North(31));
  play(false);
  bench::Wait(2000);
  EXPECT_NEAR(ShownTrip().distance, before, 0.01);
}

TEST_F(NavigatorTest, ASimulatedBoatThatIsPutElsewhereBeginsHerWayThere) {
  std::vector<tMercatorPoint> points;
  for (const int minutes : {30, 40, 50}) points.emplace_back(North(minutes));
  const int route = StoreRoute("North", points, 0).route;
  const auto put = [](double minutes) {
    bench::Run([=] { GPS().PutUsersBoat(North(minutes)); });
    bench::Wait(2000);
  };
  HearFix(45);
  HearFix(45);
  bench::Run([&] { Navigator().FollowRoute({.route = route, .findNearest = true}); });
  bench::Run([] { kGpsSimulator.Save({North(35).lat, North(35).lon, 0, 5, 0, true}); });
  bench::Wait(4000);
  EXPECT_EQ(kNavDestination.Load().name, "(2)") << "beside the real one";

  const tRouteStart atSecond{.route = route, .point = 1, .legFromStart = true};
  bench::Run([&] { Navigator().FollowRoute(atSecond); });
  put(40);
  EXPECT_EQ(kNavDestination.Load().name, "(3)");
  put(35);
  EXPECT_EQ(kNavDestination.Load().name, "(2)") << "not over land to the last";
  bench::Run([] { Navigation().SetLegSequencing(false); });
  const double course = kGpsSimulator.Load().course;
  put(52);
  EXPECT_EQ(kGpsSimulator.Load().course, course) << "the user steers her";

  bench::Run([] { Navigator().GoToPosition(North(55), "Buoy"); });
  put(20);
  EXPECT_NEAR(PresentNow().nav.legStart.lat, North(20).lat, 1e-5);
  bench::Run([] { Navigator().GoToAnchor(); });
  put(30);
  EXPECT_NEAR(PresentNow().nav.destination.lat, North(20).lat, 1e-5) << "she has dragged";
}

TEST_F(NavigatorTest, BelievesTheUserWhileNoReceiverKnows) {
  HearFix(30);
  HearFix(30);
  bench::Wait(12000);
  bench::Run([] { GPS().InitializeReceiver({North(50), 0, tDateTime()}); });
  bench::Wait(1000);
  EXPECT_EQ(PresentNow().nav.fix.Position(), North(50));
}

TEST_F(NavigatorTest, AnchorWatchAndDestinationEndEachOther) {
  HearFix(30);
  HearFix(30);
  bench::Run([&] {
    WatchAnchor();
    EXPECT_TRUE(kNavDestination.Load().isAnchor);
    Navigator().GoToMapObject(North(35), "Pier\r\n7");
    EXPECT_FALSE(kGpsAlarmSettings.Load().anchorOn);
    EXPECT_EQ(kNavDestination.Load().name, "Pier  7");

    WatchAnchor();
    kGpsAlarmSettings.Save({.anchorOn = false});
    EXPECT_FALSE(Navigator().HasLeg());
  });
}

TEST_F(NavigatorTest, SaysUntilSomebodyComesThatTheAnchorIsUnwatched) {
  HearFix(30);
  HearFix(30);
  bench::Run(WatchAnchor);
  tAlarmNotes notes;
  bench::Wait(12000);
  EXPECT_THAT(notes.Take(), AllOf(HasSubstr("+10"), Not(HasSubstr("+44")))) << "perhaps a moment";
  bench::Wait(33000);
  EXPECT_THAT(notes.Take(), HasSubstr("+44"));
  bench::Run([] {
    Navigator().StopNavigation();
    WatchAnchor();
  });
  EXPECT_THAT(notes.Take(), HasSubstr("+44")) << "there is no fix to begin with";

  bench::Run([] {
    Navigator().StopNavigation();
    kGpsSimulator.Save({.simulating = true});
  });
  bench::Wait(2000);
  notes.Take();
  bench::Run(WatchAnchor);
  EXPECT_THAT(notes.Take(), HasSubstr("+44")) << "the real boat may drag";
}

TEST_F(NavigatorTest, ASimulatedBoatDragsNoRealAnchor) {
  HearFix(30);
  HearFix(30);
  bench::Run(WatchAnchor);
  HearFix(30);
  tAlarmNotes notes;
  const auto simulate = [](bool on) {
    bench::Run([=] {
      const tLatLon elsewhere = North(50);
      kGpsSimulator.Save({elsewhere.lat, elsewhere.lon, 0, 60, 0, on});
    });
  };
  simulate(true);
  for (int i = 0; i < 4; ++i) HearFix(30);
  ASSERT_TRUE(PresentNow().nav.fix.IsOnlyShown());
  EXPECT_THAT(notes.Take(), AllOf(HasSubstr("+44"), Not(HasSubstr("+17"))));
  simulate(false);
  for (int i = 0; i < 4; ++i) HearFix(32);
  EXPECT_THAT(notes.Take(), HasSubstr("+17")) << "she has dragged meanwhile";
}

TEST_F(NavigatorTest, TheRealBoatStaysAtAnchorWhereverAShownOneIsSent) {
  HearFix(30);
  HearFix(30);
  const std::vector points{tMercatorPoint(North(50)), tMercatorPoint(North(52))};
  const int route = StoreRoute("North", points, 0).route;
  const auto play = [this, route](const std::function<void()>& end) {
    bench::Run(WatchAnchor);
    HearFix(30);
    bench::Run([] { kGpsSimulator.Save({North(49.99).lat, North(49.99).lon, 0, 60, 0, true}); });
    for (int i = 0; i < 4; ++i) HearFix(30);
    ASSERT_TRUE(PresentNow().nav.fix.IsOnlyShown());
    const tAlarmNotes notes;
    bench::Run([&] { Navigator().FollowRoute({.route = route}); });
    for (int i = 0; i < 4; ++i) HearFix(30);
    EXPECT_EQ(kNavDestination.Load().name, "(2)") << "from leg to leg";
    EXPECT_TRUE(kGpsAlarmSettings.Load().anchorOn);
    bench::Run(end);
    bench::Run([] { kGpsSimulator.Save({}); });
    for (int i = 0; i < 4; ++i) HearFix(30);
    EXPECT_EQ(kNavDestination.Load().IsAtAnchor(), kGpsAlarmSettings.Load().anchorOn);
  };
  play([] { Navigator().StopNavigation(); });
  EXPECT_TRUE(kGpsAlarmSettings.Load().anchorOn);
  tAlarmNotes notes;
  HearFix(32);
  HearFix(32);
  EXPECT_THAT(notes.Take(), HasSubstr("+17"));
  HearFix(30);
  play([] { kGpsAlarmSettings.Save({.anchorOn = false}); });
  EXPECT_FALSE(kGpsAlarmSettings.Load().anchorOn) << "unless the user ends the watch";
}

TEST_F(NavigatorTest, AnAnchorIsNothingToSteerBy) {
  tSerialPortSettings ports = ReceiverOnPort1();
  ports.port2.nmeaOut = true;
  UsePorts(ports);
  kBeaconSettings.Save({.outputSentenceMask = kSendApb});
  const auto told = [this](const std::function<void()>& order) {
    bench::Run(order);
    HearFix(30);
    cables[2].TakeReceived();
    for (int i = 0; i < 4; ++i) HearFix(30);
    return cables[2].TakeReceived();
  };
  HearFix(30);
  EXPECT_THAT(told([] { Navigator().GoToPosition(North(35), "Buoy"); }), HasSubstr("GPAPB,A,"));
  EXPECT_THAT(told(WatchAnchor), AllOf(HasSubstr("GPAPB,,"), Not(HasSubstr("GPAPB,A,"))));
}

TEST_F(NavigatorTest, ARecordingSailsNothingOfTheRealBoatsWay) {
  HearFix(30);
  HearFix(30);
  const std::vector points{tMercatorPoint(North(31)), tMercatorPoint(North(35))};
  const int route = StoreRoute("North", points, 0).route;
  bench::Run([&] { EXPECT_TRUE(Navigator().FollowRoute({.route = route})); });
  HearFix(30.1);
  const auto play = [](bool on) {
    bench::Run([=] { kSonarSimulator.Save({{.on = on, .movesBoat = true}}); });
  };
  tAlarmNotes notes;
  play(true);
  for (const double minutes : {20.0, 31.0, 32.0, 33.0}) {
    bench::Run([=] {
      GPS().SetSimulatedMotion(tBoatMover::SonarLog, {.position = North(minutes), .speedKnots = 5});
    });
    HearFix(30.1);
  }
  ASSERT_TRUE(PresentNow().nav.fix.IsOnlyShown());
  play(false);
  HearFix(30.1);
  HearFix(30.1);
  EXPECT_THAT(notes.Take(), Not(AnyOf(HasSubstr("+14"), HasSubstr("+15"), HasSubstr("+16"))));
  EXPECT_EQ(kNavDestination.Load().name, "(1)");
}

TEST_F(NavigatorTest, AWayBeginsWithTheFirstFix) {
  HearFix(50);
  HearFix(50);
  std::vector<tMercatorPoint> points;
  for (const int minutes : {28, 32, 36, 49}) points.emplace_back(North(minutes));
  const int route = StoreRoute("North", points, 0).route;
  const std::pair<std::function<void()>, tLatLon> cases[] = {
      {[] { Navigator().GoToPosition(North(35), "Buoy"); }, North(35)},
      {[] { Navigator().GoToAnchor(); }, North(33)},
      {[&] { Navigator().FollowRoute({.route = route}); }, tLatLon(points[0])},
      {[&] { Navigator().FollowRoute({.route = route, .findNearest = true}); }, tLatLon(points[2])},
  };
  for (const auto& [order, destination] : cases) {
    bench::Wait(12000);  // the fix is lost, and the boat moves
    bench::Run(order);
    tAlarmNotes notes;
    HearFix(33);
    HearFix(33);
    EXPECT_EQ(PresentNow().nav.destination, destination);
    EXPECT_THAT(notes.Take(), Not(AnyOf(HasSubstr("+15"), HasSubstr("+16"))));
  }
}

TEST_F(NavigatorTest, BackOnCourseIsToldOnAnyLeg) {
  HearFix(30);
  HearFix(30);
  const tDataStorageProxy store;
  int route = kNoItem;
  store->AddRoute(route);
  // The boat passes the first point at a third of a mile.
  for (const tLatLon& place : {tLatLon::Degrees(54 + 31.0 / 60, 10.01), North(35)}) {
    tWaypoint point;
    point.position = tMercatorPoint(place);
    int id = kNoItem;
    store->AddWaypoint(point, id);
    store->InsertRoutePoint(route, store->GetRoutePointCount(route), id);
  }
  bench::Run([&] { EXPECT_TRUE(Navigator().FollowRoute({.route = route})); });
  const auto alarms = [this](double minutesNorth) {
    tAlarmNotes notes;
    HearFix(minutesNorth);
    const std::string all = notes.Take();
    return std::string(all.find("+15") != all.npos ? "off" : "") +
           (all.find("-15") != all.npos ? "on" : "");
  };
  EXPECT_EQ(alarms(30.9), "off");
  EXPECT_EQ(alarms(31.3), "");
  EXPECT_EQ(alarms(31.4), "") << "two fixes beyond it pass the point";
  EXPECT_EQ(PresentNow().nav.destination, tLatLon(tMercatorPoint(North(35))));
  EXPECT_EQ(alarms(32.3), "");
  EXPECT_EQ(alarms(33.3), "on");
}

TEST_F(NavigatorTest, ALegIsSetAgainOnlyWhenAnEndOfItMoves) {
  HearFix(30);
  HearFix(30);
  std::vector<tMercatorPoint> points;
  for (const int minutes : {28, 29, 35, 36}) points.emplace_back(North(minutes));
  const int route = StoreRoute("North", points, 0).route;
  const struct {
    int point, metresEast;
    bool isSetAgain;
  } cases[] = {{0, 90, false}, {1, 90, true}, {2, 90, true}, {3, 90, false}, {2, 0, false}};
  for (const auto& c : cases) {
    bench::Run([&] {
      Navigator().FollowRoute({.route = route, .point = 2});
      Navigation().StopLeg();  // so that it shows
      const tDataStorageProxy store;
      const int id = store->GetRoutePoint(route, c.point);
      tWaypoint edited = *store->GetWaypoint(id);
      edited.position.x += c.metresEast;
      edited.name += "+";
      store->SetWaypoint(id, edited);
      Navigator().OnWaypointChanged(id);
    });
    HearFix(30);
    EXPECT_EQ(PresentNow().nav.legActive, c.isSetAgain) << c.point << ' ' << c.metresEast;
  }
  EXPECT_EQ(kNavDestination.Load().name, "(3)++");
  EXPECT_EQ(kNavDestination.Load().finalName, "(4)+");
}

TEST_F(NavigatorTest, GoesAfterAVesselThatCallsFromElsewhereInABackup) {
  HearFix(30);
  HearFix(30);
  tUserData backup;
  tWaypoint& call = backup.waypoints.emplace_back();
  call.name = "360123456";
  call.symbol = tWaypoint::kDistressSymbol;
  call.position = tMercatorPoint(North(35));
  bench::Run([&] {
    tDataStorage& store = *tDataStorageProxy().operator->();
    AddUserData(store, backup);
    Navigator().GoToWaypoint(store.GetWaypointAt(store.GetWaypointCount() - 1));
    call.position = tMercatorPoint(North(36));
    call.time = 1000;
    AddUserData(store, backup);
  });
  EXPECT_EQ(kNavDestination.Load().legTo, tLatLon(call.position));
}

TEST_F(NavigatorTest, ARoutesPointGoesWithItsRoute) {
  const int route = StoreRoute("North", std::vector{tMercatorPoint(North(35))}, 0).route;
  bench::Run([&] {
    Navigator().GoToWaypoint(tDataStorageProxy()->GetRoutePoint(route, 0));
    DeleteRoute(route);
  });
  EXPECT_FALSE(Navigator().HasLeg()) << "its number will be given to another waypoint";
}

TEST_F(NavigatorTest, SettingsTakeTheDestinationWithThem) {
  bench::Run([] {
    Navigator().GoToPosition(North(35), "Buoy");
    tDataStorageProxy()->DeleteSetting(kNavDestination.number, 0);
    RunUnitSteps(tUnitMoment::SettingsReset);
  });
  EXPECT_FALSE(Navigator().HasLeg());
}

TEST_F(NavigatorTest, WaypointsJoinTheWay) {
  int ids[4];
  for (int i = 0; i < 4; ++i) {
    tWaypoint mark;
    mark.name = std::string(1, static_cast<char>('A' + i));
    mark.position = tMercatorPoint(North(40 + i));
    tDataStorageProxy()->AddWaypoint(mark, ids[i]);
  }
  const auto way = [] {
    const tNavDestination to = kNavDestination.Load();
    const tDataStorageProxy store;
    std::string points = "to " + to.name.ToUtf8() + " of ";
    for (int i = 0; i < store->GetRoutePointCount(to.routeId); ++i) {
      points += store->GetWaypoint(store->GetRoutePoint(to.routeId, i))->name.ToUtf8();
    }
    return points;
  };
  bench::Run([&] {
    Navigator().GoToWaypoint(ids[0]);
    EXPECT_EQ(Navigator().GoToViaTemporaryRoute(ids[1]), kStored);
    EXPECT_EQ(way(), "to B of BA");
    EXPECT_EQ(Navigator().AppendToTemporaryRoute(ids[2]), kStored);
    EXPECT_EQ(way(), "to B of BAC");
    EXPECT_EQ(Navigator().GoToViaTemporaryRoute(ids[3]), kStored);
    EXPECT_EQ(way(), "to D of DBAC");
  });
}

TEST_F(NavigatorTest, WhoSetsOutFromAMarkHasNotArrivedAtIt) {
  HearFix(30);
  HearFix(30);
  const std::vector points{tMercatorPoint(North(30)), tMercatorPoint(North(31))};
  const int route = StoreRoute("North", points, 0).route;
  bench::Run([&] { EXPECT_TRUE(Navigator().FollowRoute({.route = route, .findNearest = true})); });
  tAlarmNotes notes;
  HearFix(30.01);
  EXPECT_EQ(notes.Take().find('+'), std::string::npos);
  EXPECT_EQ(kNavDestination.Load().name, "(2)");
  HearFix(31);
  EXPECT_NE(notes.Take().find('+'), std::string::npos);
}

TEST_F(NavigatorTest, NobodyIsToldOfArrivalWhileSomebodySwims) {
  HearFix(30);
  HearFix(30);
  tWaypoint swimmer;
  swimmer.position = tMercatorPoint(North(30));
  int id = kNoItem;
  tDataStorageProxy()->AddWaypoint(swimmer, id);
  bench::Run([&] { EXPECT_TRUE(Navigator().GoToManOverboard(id)); });
  tAlarmNotes notes;
  HearFix(30.01);
  HearFix(31);
  EXPECT_EQ(notes.Take().find('+'), std::string::npos);
  EXPECT_TRUE(PresentNow().hasLeg);
  bench::Run([&] { Navigator().OnWaypointDeleted(id); });
  EXPECT_FALSE(Navigator().HasLeg());
}

}  // namespace
