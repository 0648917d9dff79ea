#include "nav/navigator/active_route.h"

#include <gtest/gtest.h>

#include <functional>

#include "nav/navigator/nearest_leg.h"
#include "nav/navigator/temporary_route.h"
#include "nav/present.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/last_position.h"
#include "userdata/settings/recent_destinations.h"

namespace {

constexpr tLatLon kHere = tLatLon::Degrees(50, 1);

/** A store with the waypoints A to E, a mile apart to the north, and a route over them. */
class ActiveRoute : public testing::Test {
 protected:
  ActiveRoute() { MakeData(); }

  void MakeData() {
    tDataStorageProxy::SetStore(nullptr);
    store->AddRoute(id);
    store->SetRouteName(id, "Round trip");
    for (int i = 0; i < 5; ++i) {
      store->InsertRoutePoint(id, i, Add(std::string(1, static_cast<char>('A' + i)), i / 60.0));
    }
  }

  int Add(const tString& name, double degreesNorth) const {
    tWaypoint waypoint;
    waypoint.name = name;
    waypoint.position = tMercatorPoint(tLatLon::Degrees(50 + degreesNorth, 1));
    int added = kNoItem;
    EXPECT_EQ(store->AddWaypoint(waypoint, added), kStored);
    return added;
  }
  void GoToPlace(const tString& name) {
    route.GoToPlace({.legTo = kHere, .name = name, .targetKind = tTargetKind::Position}, kHere);
  }
  void Sail(int second, double milesNorth, double knots, double course = 0) {
    tGpsFix fix{.valid = true, .speedKnots = knots, .course = course, .utc = second};
    fix.SetPosition(tLatLon::Degrees(50 + milesNorth / 60, 1));
    route.OnPosition(fix);
  }
  void SwitchOffAndOn() {
    route = {};
    route.Restore();
  }
  int Point(int index) const { return store->GetRoutePoint(id, index); }

  /** "B to C", "start to A", or "nowhere"; as it is kept for the next start. */
  tString Way() const {
    const tNavDestination to = kNavDestination.Load();
    if (!to.isActive) return "nowhere";
    const int from = route.PreviousPointIndex();
    return (from == kNoItem ? tString("start") : store->GetWaypoint(Point(from))->name) + " to " +
           to.name;
  }

  const tDataStorageProxy store{};
  int id = kNoItem;
  tActiveRoute route;
};

TEST_F(ActiveRoute, LeadsFromPointToPoint) {
  EXPECT_TRUE(route.StartRoute({.route = id}, kHere));
  tString ways = Way();
  while (route.AdvanceLeg()) ways += ", " + Way();
  EXPECT_EQ(ways, "start to A, A to B, B to C, C to D, D to E");
  EXPECT_EQ(Way(), "D to E") << "it stays where the route ends";
  EXPECT_EQ(kNavDestination.Load().finalName, "E");
  EXPECT_TRUE(route.TurnBack());
  EXPECT_EQ(Way(), "E to D");
  route.ComeBack(kHere);
  EXPECT_EQ(Way(), "E to D");
}

TEST_F(ActiveRoute, FollowsWhatTheUserMakesOfHisData) {
  struct {
    const char* what;
    bool fromStart;
    std::function<void()> change;
    const char* way;
  } const cases[] = {
      {"nothing", false, [] {}, "B to C"},
      {"nothing, from the start", true, [] {}, "start to C"},
      {"a point before", false,
       [&] { store->InsertRoutePoint(id, 0, Point(4)), route.OnRoutePointInserted(id, 0); },
       "B to C"},
      {"a point on this leg", false,
       [&] { store->InsertRoutePoint(id, 2, Point(4)), route.OnRoutePointInserted(id, 2); },
       "B to E"},
      {"a point behind", false,
       [&] { store->InsertRoutePoint(id, 3, Point(4)), route.OnRoutePointInserted(id, 3); },
       "B to C"},
      {"the other way", false,
       [&] { store->SetRouteReversed(id, true), route.OnRouteReversed(id); }, "C to B"},
      {"the other way, from the start", true,
       [&] { store->SetRouteReversed(id, true), route.OnRouteReversed(id); }, "start to C"},
      {"without A", false, [&] { EXPECT_FALSE(route.OnWaypointDeleted(Point(0))); }, "B to C"},
      {"without B", false, [&] { EXPECT_FALSE(route.OnWaypointDeleted(Point(1))); }, "start to C"},
      {"without C", false, [&] { EXPECT_FALSE(route.OnWaypointDeleted(Point(2))); }, "B to D"},
      {"without C, D and E", false,
       [&] {
         route.OnWaypointDeleted(Point(4));
         route.OnWaypointDeleted(Point(3));
         EXPECT_TRUE(route.OnWaypointDeleted(Point(2))) << "there it stops";
       },
       "nowhere"},
      {"without A since a power cut", false,
       [&] { store->DeleteRoutePoint(id, 0), SwitchOffAndOn(); }, "B to C"},
      {"without C since a power cut", false,
       [&] { store->DeleteRoutePoint(id, 2), SwitchOffAndOn(); }, "B to D"},
      {"a point before since a power cut", false,
       [&] { store->InsertRoutePoint(id, 0, Point(4)), SwitchOffAndOn(); }, "B to C"},
      {"another route", false, [&] { EXPECT_FALSE(route.OnRouteDeleted(id + 1)); }, "B to C"},
      {"without the route", false, [&] { EXPECT_TRUE(route.OnRouteDeleted(id)); }, "nowhere"},
      {"another name", false,
       [&] {
         tWaypoint renamed = *store->GetWaypoint(Point(2));
         renamed.name = "";
         store->SetWaypoint(Point(2), renamed);
         route.OnWaypointChanged(Point(2));
       },
       "B to Round trip"},
  };
  for (const auto& c : cases) {
    MakeData();
    route.StartRoute({.route = id, .point = 2, .legFromStart = c.fromStart}, kHere);
    c.change();
    EXPECT_EQ(Way(), c.way) << c.what;
  }
}

TEST_F(ActiveRoute, GoesOnWithTheOldWhenTheNewIsNotThere) {
  ASSERT_TRUE(route.GoToWaypoint(Point(1), kHere, false));
  EXPECT_FALSE(route.GoToWaypoint(77, kHere, false));
  EXPECT_FALSE(route.StartRoute({.route = id, .point = 5}, kHere));
  EXPECT_FALSE(route.StartRoute({.route = 99}, kHere));
  EXPECT_EQ(Way(), "start to B");
  EXPECT_FALSE(route.FollowsRoute());

  tActiveRoute afterPowerOff;
  afterPowerOff.Restore();
  EXPECT_EQ(afterPowerOff.Destination().name, "B");
  store->DeleteWaypoint(Point(1));
  EXPECT_TRUE(afterPowerOff.OnWaypointChanged(Point(1)));
}

TEST_F(ActiveRoute, WhatASimulatedBoatSailsIsNotTheRealOnesWay) {
  const auto fix = [](double degreesNorth, bool isSimulated, bool isReceiverHeard) {
    tGpsFix fix{.receiverKnown = isReceiverHeard, .valid = true, .simulated = isSimulated};
    fix.SetPosition(tLatLon::Degrees(50 + degreesNorth, 1));
    return fix;
  };
  const auto sail = [&](int legs) {
    while (legs-- > 0) EXPECT_TRUE(route.AdvanceLeg());
  };
  const tGpsFix shown = fix(1, true, true), practised = fix(3.5 / 60, true, false),
                real = fix(0, false, true);

  route.StartRoute({.route = id}, kHere);
  sail(1);
  route.OnPosition(shown);
  sail(2);
  EXPECT_EQ(Way(), "C to D");
  store->InsertRoutePoint(id, 0, Point(4));
  route.OnRoutePointInserted(id, 0);
  EXPECT_TRUE(route.OnPosition(real));
  EXPECT_EQ(Way(), "A to B") << "where the real boat was, though a point has come before it";

  route.OnPosition(shown);
  sail(2);
  SwitchOffAndOn();
  EXPECT_EQ(Way(), "A to B") << "nothing of a boat that was only shown";

  route.OnPosition(practised);
  route.StartRoute({.route = id, .findNearest = true}, practised.Position());
  EXPECT_EQ(Way(), "E to A");
  SwitchOffAndOn();
  EXPECT_EQ(Way(), "E to A") << "without a receiver she is the boat";
  EXPECT_TRUE(route.OnPosition(real));
  EXPECT_EQ(Way(), "A to B") << "the nearest to the real one";
  EXPECT_FALSE(route.OnPosition(real));
}

TEST_F(ActiveRoute, BeginsWhereTheBoatIsBeyondItsEnd) {
  const tLatLon beyond = tLatLon::Degrees(50 + 5.0 / 60, 1);
  const auto reverse = [&] {
    store->SetRouteReversed(id, !store->GetRouteReversed(id));
    route.OnRouteReversed(id);
    return Way();
  };
  route.StartRoute({.route = id, .findNearest = true}, beyond);
  EXPECT_EQ(Way(), "start to E");
  EXPECT_EQ(route.Destination().legFrom, beyond);
  EXPECT_EQ(reverse(), "start to E") << "she has not been there";
  reverse();
  route.SetProgress({.hasArrived = true});
  EXPECT_EQ(reverse(), "E to D");
  reverse();
  route.ComeBack(beyond);
  route.SetProgress({.raised = {.passed = true}});
  EXPECT_EQ(reverse(), "E to D") << "back from his pots";
}

TEST_F(ActiveRoute, ComesBackAlongTheLineBetweenTheLastMarksUnlessBeyondIt) {
  route.StartRoute({.route = id, .point = 4}, kHere);
  const tLatLon lineStart = route.Destination().legFrom;
  const struct {
    double milesNorth, degreesEast;
    bool isOtherLine, isFromHere;
    const char* what;
  } cases[] = {{3, 1.1, false, false, "home by eye"},
               {5, 1, true, true, "from a berth beyond"},
               {4.5, 1.1, true, true, "from pots there"},
               {3, 1.1, true, false, "from the sea"}};
  for (const auto& c : cases) {
    const tLatLon here = tLatLon::Degrees(50 + c.milesNorth / 60, c.degreesEast);
    EXPECT_EQ(route.ComeBack(here), c.isOtherLine) << c.what;
    EXPECT_EQ(route.Destination().legFrom, c.isFromHere ? here : lineStart) << c.what;
  }

  const tLatLon beyond = tLatLon::Degrees(50 + 5.0 / 60, 1);
  route.ComeBack(beyond);
  route.OnWaypointChanged(Point(0));
  EXPECT_EQ(route.Destination().legFrom, beyond) << "with another name for a mark";
  route.SetProgress({.raised = {.passed = true}});
  store->InsertRoutePoint(id, 5, Point(0));
  route.OnRoutePointInserted(id, 5);
  EXPECT_EQ(Way(), "D to E") << "which lies behind her, and another mark ahead";
  EXPECT_FALSE(route.ComeBack(beyond));

  MakeData();
  route.StartRoute({.route = id, .point = 4, .legFromStart = true}, kHere);
  route.SetProgress({.raised = {.passed = true}});
  store->InsertRoutePoint(id, 5, Point(0));
  route.OnRoutePointInserted(id, 5);
  EXPECT_EQ(Way(), "start to E") << "past which she has gone straight";
}

TEST_F(ActiveRoute, ABoatThatIsPutElsewhereBeginsAnewAlsoOnHerWayBack) {
  const tLatLon beyond = tLatLon::Degrees(50 + 5.0 / 60, 1);
  tGpsFix put{.valid = true, .simulated = true};
  put.SetPosition(tLatLon::Degrees(50 - 1.0 / 60, 1));
  route.GoToWaypoint(Point(4), kHere, false);
  route.ComeBack(beyond);
  route.OnPosition(put, true);
  EXPECT_EQ(route.Destination().legFrom, put.Position());
  route.StartRoute({.route = id, .legFromStart = true}, kHere);
  while (route.AdvanceLeg()) {
  }
  route.ComeBack(beyond);
  route.OnPosition(put, true);
  EXPECT_EQ(Way(), "start to A");
}

TEST_F(ActiveRoute, NoMarkButTheLastLiesBehindTheBoatFromTheStart) {
  // After an ocean, where the map's straight line and the great circle come from elsewhere.
  int ocean = kNoItem;
  store->AddRoute(ocean);
  const std::pair<double, double> marks[] = {{40.5, -60}, {49.8, -6}, {50.007, -5.438}};
  for (int i = 0; i < 3; ++i) {
    tWaypoint mark;
    mark.position = tMercatorPoint(tLatLon::Degrees(marks[i].first, marks[i].second));
    int added = kNoItem;
    store->AddWaypoint(mark, added);
    store->InsertRoutePoint(ocean, i, added);
  }
  route.StartRoute({.route = ocean, .findNearest = true}, tLatLon::Degrees(49.75, -6));
  EXPECT_EQ(route.LegIndex(), 2);
}

TEST_F(ActiveRoute, DeletingAllWaypointsEndsTheWaysToThemOnly) {
  route.GoToPlace({.isGoto = true, .name = "Town", .targetKind = tTargetKind::MapObject}, kHere);
  EXPECT_FALSE(route.OnAllWaypointsDeleted());
  EXPECT_EQ(Way(), "start to Town");
  route.GoToWaypoint(Point(0), kHere, false);
  EXPECT_TRUE(route.OnAllWaypointsDeleted());
}

TEST_F(ActiveRoute, MarksInOnePlaceAreReachedTogether) {
  store->InsertRoutePoint(id, 2, Add("B too", 1 / 60.0 + 0.0001));
  route.StartRoute({.route = id, .point = 1}, kHere);
  EXPECT_EQ(Way(), "A to B");
  EXPECT_TRUE(route.AdvanceLeg());
  EXPECT_EQ(Way(), "B too to C");
}

TEST_F(ActiveRoute, AWayChosenWithoutAFixBeginsWithTheFirst) {
  route.StartRoute({.route = id, .findNearest = true}, {tLatLon::Degrees(51, 1), false});
  EXPECT_EQ(Way(), "start to E");
  SwitchOffAndOn();
  tGpsFix fix{.valid = true};
  fix.SetPosition(tLatLon::Degrees(49, 1));
  EXPECT_TRUE(route.OnPosition(fix));
  EXPECT_EQ(Way(), "start to A");
  EXPECT_EQ(route.Destination().legFrom, fix.Position());
}

TEST_F(ActiveRoute, ARoutePlannedAtHomeBeginsAtTheBerth) {
  route.StartRoute({.route = id}, {kHere, false});
  SwitchOffAndOn();
  Sail(100, 3.4, 0);
  Sail(150, 3.6, 5);
  EXPECT_EQ(Way(), "start to A") << "though she leaves her harbour along the last leg";
}

TEST_F(ActiveRoute, AWayToAPlaceThatMovesAwayBeginsAnew) {
  struct {
    const char* what;
    double milesNorth;
    bool isVessel;
    double boat;
    bool beginsAnew;
  } const cases[] = {{"another name", 0, true, 4.5, false},
                     {"put right", 0.09, false, 2.5, false},
                     {"elsewhere", 0.11, false, 2.5, true},
                     {"put right after it was passed", 0.09, false, 4.5, true},
                     {"put behind the boat before she is there", -0.09, false, 3.95, true},
                     {"adrift", 0.09, true, 2.5, true}};
  for (const auto& c : cases) {
    MakeData();
    route.GoToWaypoint(Point(4), kHere, false);
    Present().nav.fix = {.valid = true, .simulated = true};  // shown elsewhere
    tGpsFix& fix = Present().lastFix = {.valid = true};
    fix.SetPosition(tLatLon::Degrees(50 + c.boat / 60, 1));
    tWaypoint place = *store->GetWaypoint(Point(4));
    place.name = c.what;
    if (c.isVessel) place.symbol = tWaypoint::kDistressSymbol;
    place.position = tMercatorPoint(tLatLon::Degrees(50 + (4 + c.milesNorth) / 60, 1));
    store->SetWaypoint(Point(4), place);
    route.OnWaypointChanged(Point(4));
    EXPECT_EQ(route.OnPosition(fix), c.beginsAnew) << c.what;
    EXPECT_EQ(route.Destination().legFrom, c.beginsAnew ? fix.Position() : kHere) << c.what;
  }
}

TEST_F(ActiveRoute, AWaypointWithTheNumberOfTheOldOneIsAnother) {
  const int buoy = Add("Buoy", 1);
  route.GoToWaypoint(buoy, kHere, false);
  store->DeleteWaypoint(buoy);
  tActiveRoute afterPowerOff;
  afterPowerOff.Restore();
  ASSERT_EQ(Add("Wreck", 2), buoy);
  afterPowerOff.OnWaypointChanged(buoy);
  EXPECT_EQ(afterPowerOff.Destination().name, "Buoy");
  EXPECT_FALSE(afterPowerOff.OnWaypointDeleted(buoy));
}

TEST_F(ActiveRoute, GoesOnWithTheLegThatSheSailsAlong) {
  route.StartRoute({.route = id, .point = 1}, kHere);
  const struct {
    int second;
    double milesNorth, knots;
    const char* way;
    const char* what;
    double course = 0;
  } cases[] = {{210, 1.3, 5, "A to B", "where she is seen"},
               {900, 3.5, 0, "A to B", "moored where the unit is switched on"},
               {930, 3.49, 3, "A to B", "turning off her berth", kPi},
               {960, 3.44, 3, "A to B", "not yet along a leg", kPi / 2},
               {990, 3.6, 5, "D to E", "under way from there"}};
  for (const auto& c : cases) {
    Sail(c.second, c.milesNorth, c.knots, c.course);
    EXPECT_EQ(Way(), c.way) << c.what;
  }
}

TEST_F(ActiveRoute, LosesNoLapWhereAShortLegLeadsBack) {
  tWaypoint turn = *store->GetWaypoint(Point(2));
  turn.position = tMercatorPoint(tLatLon::Degrees(50 + 0.72 / 60, 1 + 0.15 / 60));
  store->SetWaypoint(Point(2), turn);
  for (const int again : {0, 1}) store->InsertRoutePoint(id, 5 + again, Point(again));
  route.StartRoute({.route = id, .point = 2}, kHere);
  Sail(10, 0.91, 5);
  Sail(25, 0.93, 5);
  EXPECT_EQ(Way(), "B to C") << "still on her way to B";
}

TEST_F(ActiveRoute, KnowsWhenSheHasRoundedTheMarkOfAWayOutAndBack) {
  store->InsertRoutePoint(id, 2, Point(0));
  route.StartRoute({.route = id, .point = 1}, kHere);
  const auto sail = [&](double milesNorth, bool isSimulated = false) {
    tGpsFix fix{.valid = true, .simulated = isSimulated};
    fix.SetPosition(tLatLon::Degrees(50 + milesNorth / 60, 1));
    route.OnPosition(fix);
    return route.HasRoundedMark(fix.Position());
  };
  const struct {
    double milesNorth;
    bool hasRounded;
    const char* what;
  } cases[] = {{0.4, false, "on her way"},      {0.85, false, "a wrong fix"},
               {0.85, false, "told again"},     {0.41, false, "still on her way"},
               {0.88, false, "near the mark"},  {0.9, false, "at the nearest"},
               {0.89, false, "turning back"},   {0.7, false, "not yet clear of it"},
               {0.65, true, "on her way home"}, {0.9, false, "back for a hat"}};
  for (const auto& c : cases) EXPECT_EQ(sail(c.milesNorth), c.hasRounded) << c.what;
  EXPECT_TRUE(sail(0.5));
  EXPECT_FALSE(sail(0.5, true)) << "another boat";
  SwitchOffAndOn();
  EXPECT_FALSE(sail(0.4, true));
}

TEST_F(ActiveRoute, GoesOnBeyondACornerThatWasRoundedWhileTheUnitWasOff) {
  tWaypoint west = *store->GetWaypoint(Point(0));
  west.position = tMercatorPoint(tLatLon::Degrees(50 + 1.0 / 60, 0.95));
  store->SetWaypoint(Point(0), west);
  route.StartRoute({.route = id, .point = 1}, kHere);
  kLastPosition.Save({.position = tLatLon::Degrees(50 + 1.0 / 60, 0.9922)});
  SwitchOffAndOn();
  Sail(700, 1.25, 3);
  Sail(780, 1.32, 3);
  EXPECT_EQ(Way(), "B to C") << "0.3 miles before the mark, and 0.25 beyond it";
}

TEST_F(ActiveRoute, RemembersTheLastTwentyPlaces) {
  for (int i = 0; i < 25; ++i) {
    GoToPlace("Place " + std::to_string(i));
  }
  GoToPlace("Place 10");
  const auto recent = kRecentDestinations.Load().finds;
  ASSERT_EQ(recent.size(), 20U);
  EXPECT_EQ(recent[0].name, "Place 10");
  EXPECT_EQ(recent[1].name, "Place 24");
  EXPECT_EQ(recent[19].name, "Place 5");
}

TEST(NearestLeg, IsTheFirstInTheHarbourOfARoundTrip) {
  tMercatorPoint route[] = {{0, 0}, {0, 1000}, {1000, 1000}, {1000, 0}, {}};
  struct {
    int lastNorth;
    tMercatorPoint boat;
    int leg;
  } const cases[] = {{0, {0, 0}, 0},   {300, {300, -10}, 0}, {300, {500, -10}, 4},
                     {0, {0, 500}, 1}, {400, {390, 0}, 4},   {0, {1000, 500}, 3},
                     {0, {40, 30}, 0}, {0, {200, 10}, 4},    {80, {0, 50}, 1}};
  for (const auto& c : cases) {
    route[4].y = c.lastNorth;
    EXPECT_EQ(NearestLeg(route, c.boat), c.leg) << c.lastNorth << ' ' << c.boat.y;
  }
  const tMercatorPoint byTheBuoy[] = {{0, 0}, {0, 9000}, {0, 0}, {-2000, -500}};
  EXPECT_EQ(NearestLeg(byTheBuoy, byTheBuoy[3]), 0);
  EXPECT_EQ(NearestLeg(byTheBuoy, {-4000, -1000}), 3) << "home from up the river";
  const tMercatorPoint pastTheStart[] = {{0, 0}, {1000, 0}, {-9000, 0}};
  EXPECT_EQ(NearestLeg(pastTheStart, pastTheStart[2]), 2) << "on to another harbour";
  const tMercatorPoint roundTheIsland[] = {{0, 0}, {0, 9000}, {9000, 9000}, {9000, 0}, {1000, 0}};
  EXPECT_EQ(NearestLeg(roundTheIsland, roundTheIsland[4]), 4) << "its ends are no one harbour";
}

TEST(NearestLeg, IsTheFirstOfThoseThatLeadByTheSamePlace) {
  const tMercatorPoint a{0, 0}, b{1000, 100}, c{1000, 2000}, d{0, 2000}, by{500, 0};
  struct {
    std::vector<tMercatorPoint> route;
    tMercatorPoint boat;
    int leg;
  } const cases[] = {{{a, b, c, b, a}, by, 1},
                     {{a, b, c, b, a}, {1100, 100}, 2},
                     {{a, b, c, b, a}, {1100, 900}, 2},
                     {{a, b, c, b, a}, {1100, 2000}, 3},
                     {{a, b, a}, by, 1},
                     {{a, b, c, d, a, b, c, d, a}, {500, 2100}, 3},
                     {{a, a, b}, {-500, 0}, 0},
                     {{a, a, b}, by, 2},
                     {{a, b, b, c}, {1100, 100}, 3},
                     {{a, b, c, c}, {1000, 2500}, 2},
                     {{a, a}, by, 0}};
  for (const auto& [route, boat, leg] : cases) {
    EXPECT_EQ(NearestLeg(route, boat), leg) << route.size() << ' ' << boat.y << ' ' << boat.x;
  }
}

TEST(NearestLeg, IsTheLaterOfEquals) {
  const tMercatorPoint route[] = {{0, 0}, {0, 1000}, {1000, 1000}, {1000, 0}};
  struct {
    tMercatorPoint boat;
    int leg;
  } const cases[] = {{{0, -500}, 0},  {{-100, 0}, 0},  {{-100, 400}, 1}, {{500, 1200}, 2},
                     {{500, 500}, 3}, {{900, 100}, 3}, {{1000, -900}, 3}};
  for (const auto& c : cases) EXPECT_EQ(NearestLeg(route, c.boat), c.leg) << c.boat.y;
  EXPECT_EQ(NearestLeg({}, {}), 0);
}

TEST(LegsGoneBy, AreThoseBeforeTheOneThatSheSailsAlong) {
  // Round a headland and back.
  const tMercatorPoint route[] = {{0, 0}, {0, 3000}, {0, 3010}, {3000, 3000}, {0, 3000}, {0, 0}};
  const struct {
    tMercatorPoint boat;
    int course;
    int gone;
    const char* what;
  } cases[] = {{{100, 2800}, 90, 0, "on her leg"},     {{300, 2920}, 0, 2, "inside the mark"},
               {{300, 2920}, 290, 0, "on a tack"},     {{300, 2920}, 180, 3, "on the way back"},
               {{20, 2990}, 0, 0, "hardly nearer"},    {{1500, 2880}, 0, 0, "too far from all"},
               {{2000, 2920}, 45, 2, "not far off it"}};
  for (const auto& c : cases) {
    EXPECT_EQ(LegsGoneBy(route, c.boat, c.course * kRadiansPerDegree).value_or(0), c.gone)
        << c.what;
  }
}

TEST(IsOnNextLeg, OrClearlyNearerToItThanToTheLast) {
  const struct {
    tMercatorPoint boat;
    bool isOnNext;
    const char* what;
  } cases[] = {
      {{900, 0}, false, "on the way to the mark"}, {{980, 10}, true, "at the mark"},
      {{800, 590}, false, "hardly nearer"},        {{800, 610}, true, "cutting the corner"},
      {{1400, 500}, false, "as far from both"},    {{1020, -20}, true, "round it"}};
  for (const auto& c : cases) {
    EXPECT_EQ(IsOnNextLeg({0, 0}, {1000, 0}, {1000, 2000}, c.boat), c.isOnNext) << c.what;
  }
}

// ---- the temporary route

class TemporaryRoute : public ActiveRoute {
 protected:
  tString Make(int waypoint, bool isLast) const {
    const auto made = MakeTemporaryRoute(route.Destination(), waypoint, isLast, 0);
    EXPECT_EQ(made.result, kStored);
    tString points;
    for (int i = 0; i < store->GetRoutePointCount(made.route); ++i) {
      points += store->GetWaypoint(store->GetRoutePoint(made.route, i))->name + ".";
    }
    return points;
  }
};

TEST_F(TemporaryRoute, LeadsByWayOfTheWaypointOrOnToIt) {
  EXPECT_EQ(Make(Point(0), false), "A.") << "it was going nowhere";
  route.GoToWaypoint(Point(4), kHere, false);
  EXPECT_EQ(Make(Point(0), false), "A.E.");
  GoToPlace("Buoy");
  EXPECT_EQ(Make(Point(0), true), "Buoy.A.");
  route.Stop();
  EXPECT_EQ(Make(Point(0), true), "A.") << "and not to where it went before";
  EXPECT_EQ(store->GetRouteCount(), 2) << "each takes the place of the last";
  EXPECT_EQ(store->GetWaypointCount(), 5) << "the buoy has gone with its route";
}

TEST_F(TemporaryRoute, LeavesTheLastOneWhenThereIsNoRoom) {
  Make(Point(0), false);
  tWaypoint filler;
  for (int i = 0; store->AddWaypoint(filler, i) == kStored;) {
  }
  GoToPlace("Buoy");
  EXPECT_EQ(MakeTemporaryRoute(route.Destination(), Point(0), false, 0).result, kRefused);
  EXPECT_EQ(store->GetRouteCount(), 2);
}

}  // namespace
