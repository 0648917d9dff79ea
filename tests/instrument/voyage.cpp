// A route of ten legs, sailed by the simulator on the whole unit, which is switched off on the way.

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "bench/factory_files.h"
#include "bench/task_bench.h"
#include "core/geo/great_circle.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "kernel/host/device_keys.h"
#include "kernel/start.h"
#include "nav/navigator/navigator.h"
#include "nav/navigator/trip_meter.h"
#include "services/eventgen/event_generator.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/gps_receiver.h"

namespace {

constexpr int kLegs = 10;
constexpr int kLegOfPowerOff = 5;
constexpr double kKnots = 60;
const std::filesystem::path kFolder = std::filesystem::current_path() / "voyage";
constexpr tLatLon kHarbour = tLatLon::Degrees(41.48, -71.33);

/** A zigzag to the east: a mile to each point, and turns of 90 degrees. */
tLatLon PointOf(int i) {
  tLatLon place = kHarbour;
  for (int leg = 0; leg < i; ++leg) place.Offset(1, (leg % 2 ? 135 : 45) * kRadiansPerDegree);
  return place;
}

double Distance(const tLatLon& a, const tLatLon& b) {
  return GreatCircleDistanceNm(a.lat, a.lon, b.lat, b.lon);
}

/** As a task of the unit sees it: only a task may wait for the others' locks. */
tPresent Now() {
  tPresent now;
  bench::Run([&now] { now = PresentNow(); });
  return now;
}

void SwitchOn() {
  bench::AddFactoryFiles(kFolder);
  SetProgramPath(kFolder / "Mareva-10D");
  bench::Boot(TaskTable(), PrepareUnit);
  bench::Wait(3000);
}

void SwitchOff() {
  RequestPowerOff();
  for (int i = 0; i < 600 && !QuitFlag(); ++i) bench::Wait(100);
  EXPECT_TRUE(QuitFlag());
}

/** Where the simulated boat is when the unit is switched on. */
void PutBoat(const tLatLon& place) {
  tGpsSimulator boat = kGpsSimulator.Load();
  boat.latitude = place.lat;
  boat.longitude = place.lon;
  boat.speed = kKnots;
  boat.simulating = true;
  kGpsSimulator.Save(boat);
}

void StartRoute() {
  const tDataStorageProxy store;
  int route = kNoItem;
  ASSERT_EQ(store->AddRoute(route), kStored);
  for (int i = 0; i <= kLegs; ++i) {
    tWaypoint point;
    point.position = tMercatorPoint(PointOf(i));
    point.name = "P" + std::to_string(i);
    int id = kNoItem;
    ASSERT_EQ(store->AddWaypoint(point, id), kStored);
    ASSERT_EQ(store->InsertRoutePoint(route, i, id), kStored);
  }
  PutBoat(kHarbour);
  bench::Wait(2000);
  EXPECT_TRUE(Navigator().FollowRoute({.route = route, .point = 1, .legFromStart = true}));
}

/** The first seconds of a leg, while the boat turns. */
constexpr int kTurnSeconds = 3;

void CheckWay(const tPresent& now, int leg, int seconds) {
  const tNavData& nav = now.nav;
  EXPECT_NEAR(nav.distance, Distance(nav.fix.Position(), PointOf(leg)), 0.001);
  EXPECT_NEAR(nav.routeDistance, nav.distance + kLegs - leg, 0.01);
  EXPECT_LT(std::abs(nav.crossTrackError), 0.1);
  if (seconds <= kTurnSeconds) return;
  EXPECT_NEAR(now.arrival.leg.secondsToGo, nav.distance / kKnots * 3600, 2);
  EXPECT_NEAR(now.arrival.route.secondsToGo, nav.routeDistance / kKnots * 3600, 5);
}

/** Sails on until the unit turns to the next leg, or arrives. */
void SailLeg(int leg) {
  SCOPED_TRACE("leg " + std::to_string(leg));
  const tString name = "P" + std::to_string(leg);
  const double arrivalRadius = kGpsAlarmSettings.Load().arrivalRadius;
  double distance = 1;
  int seconds = 0;
  while (kNavDestination.Load().name == name && distance > arrivalRadius) {
    ASSERT_LT(++seconds, 70) << "it never arrives";
    const tPresent now = Now();
    if (now.nav.destination == kNavDestination.Load().legTo) CheckWay(now, leg, seconds);
    distance = Distance(now.nav.fix.Position(), PointOf(leg));
    bench::Wait(1000);
  }
  EXPECT_LT(distance, arrivalRadius + kKnots / 3600 * 2);
}

/** Goes over every point of the route, with one gap for the time without power. */
void CheckTrail() {
  const tDataStorageProxy store;
  const int trail = kActiveTrail.Load().id;
  const auto track = store->GetTrailPoints(trail, 0, store->GetTrailPointCount(trail));
  ASSERT_TRUE(track);
  EXPECT_EQ(std::ranges::count(track->connected, false), 2);
  for (int i = 0; i < kLegs; ++i) {
    const auto isNear = [&](auto& point) { return Distance(tLatLon(point), PointOf(i)) < 0.12; };
    EXPECT_TRUE(std::ranges::any_of(track->points, isNear)) << "P" << i;
  }
  EXPECT_LT(track->Count(), 5 * kLegs) << "straight lines need no more";
}

TEST(Voyage, Begins) {
  std::filesystem::remove_all(kFolder);
  std::filesystem::create_directories(kFolder);
  SwitchOn();
  kTripCalculator.Save({.on = true});
  StartRoute();
  for (int leg = 1; leg < kLegOfPowerOff; ++leg) SailLeg(leg);
  bench::Wait(20000);
  PutBoat(Now().nav.fix.Position());
  SwitchOff();
}

TEST(Voyage, GoesOnAfterPowerOff) {
  SwitchOn();
  for (int leg = kLegOfPowerOff; leg <= kLegs; ++leg) SailLeg(leg);
  Navigator().trail.Finish();
  CheckTrail();
  double trip = 0;
  bench::Run([&] {
    const auto guard = Guard();
    trip = ShownTrip().distance;
  });
  EXPECT_NEAR(trip, kLegs, 1) << "from the first harbour on";
}

}  // namespace
