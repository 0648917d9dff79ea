#include <gtest/gtest.h>

#include <cmath>

#include "core/geo/great_circle.h"
#include "core/geo/nav_calculator.h"
#include "core/geo/segment.h"

namespace {

constexpr double Degrees(double radians) { return radians * kDegreesPerRadian; }

tNavCalculator EastwardsOnTheEquator(double latitude, double longitude) {
  tNavCalculator calculator;
  calculator.SetLeg({0, 0}, tLatLon::Degrees(0, 1));
  calculator.position = tLatLon::Degrees(latitude, longitude);
  calculator.course = kHalfPi;
  calculator.speed = 10;
  calculator.Update();
  return calculator;
}

TEST(NavCalculator, TellsHowFarOffAndAlongTheLeg) {
  struct {
    double lat, lon, crossTrack, alongTrack, bearing, back;
  } const cases[] = {
      {0, 0.5, 0, 30, 90, 270},
      {0.1, 0.5, -6, 30, 101.31, 281.31},
      {-0.1, 0.5, 6, 30, 78.69, 258.69},
      {0, 1.5, 0, -30, 270, 90},
  };
  for (auto& c : cases) {
    const tNavCalculator leg = EastwardsOnTheEquator(c.lat, c.lon);
    EXPECT_NEAR(leg.crossTrackError, c.crossTrack, 0.01);
    EXPECT_NEAR(leg.alongTrack, c.alongTrack, 0.01);
    EXPECT_NEAR(Degrees(leg.bearing), c.bearing, 0.01);
    EXPECT_NEAR(Degrees(leg.backBearing), c.back, 0.01);
    EXPECT_NEAR(Degrees(leg.desiredTrack), 90, 0.01);
  }
}

TEST(NavCalculator, KnowsTheCourseOfANewLegAtOnce) {
  constexpr tLatLon kHawaii = tLatLon::Degrees(21.3, -157.9);
  constexpr tLatLon kSanFrancisco = tLatLon::Degrees(37.8, -122.5);
  constexpr tLatLon kJapan = tLatLon::Degrees(35.6, 139.8);
  tNavCalculator calculator;
  for (const auto& [from, to, course] : {std::tuple{kHawaii, kSanFrancisco, 54},
                                         {kSanFrancisco, kJapan, 303},
                                         {kJapan, kJapan, 0}}) {
    calculator.SetLeg(from, to);
    calculator.position = from;
    calculator.Update();
    EXPECT_NEAR(std::remainder(Degrees(calculator.desiredTrack) - course, 360), 0, 1);
  }
}

TEST(NavCalculator, TimeToGoIsUnknownWithoutHeadway) {
  tNavCalculator calculator = EastwardsOnTheEquator(0, 0);
  EXPECT_EQ(calculator.timeToGo, 6 * 3600);
  struct {
    double speed, course;
  } const hopeless[] = {{0, kHalfPi}, {10, -kHalfPi}, {1e-5, kHalfPi}, {1e-310, kHalfPi}};
  for (auto& c : hopeless) {
    calculator.speed = c.speed;
    calculator.course = c.course;
    calculator.Update();
    EXPECT_EQ(calculator.timeToGo, tNavCalculator::kUnknownTime) << c.speed;
  }
}

TEST(NavCalculator, TakesANewPositionOrDestinationUpByItself) {
  tNavCalculator calculator = EastwardsOnTheEquator(0, 0);
  calculator.SetDestination(tLatLon::Degrees(1, 0));
  calculator.UpdateBearing();
  EXPECT_NEAR(calculator.bearing, 0, 1e-12);
  calculator.position = tLatLon::Degrees(2, 0);
  calculator.Invalidate();
  calculator.UpdateBearing();
  EXPECT_NEAR(calculator.bearing, kPi, 1e-12);
}

TEST(GreatCircle, DistancesFromMetresToHalfTheEarth) {
  struct {
    tLatLon from, to;
    double miles;
  } const cases[] = {
      {{50, 8}, {50, 8}, 0},          {{0, 179.9999}, {0, -179.9999}, 0.012},
      {{60, 10}, {60, 10.001}, 0.03}, {{60, 10}, {60, 10.01}, 0.3},
      {{90, 0}, {-90, 0}, 10800},     {{40.6397, -73.7789}, {51.4700, -0.4543}, 2991.2},
  };
  for (auto& c : cases) {
    const tLatLon from = tLatLon::Degrees(c.from.lat, c.from.lon);
    const tLatLon to = tLatLon::Degrees(c.to.lat, c.to.lon);
    EXPECT_NEAR(GreatCircleDistanceNm(from.lat, from.lon, to.lat, to.lon), c.miles,
                1e-6 + c.miles * 1e-3);
  }
  EXPECT_NEAR(RhumbDistanceNm(tLatLon::Degrees(0, 179.99), tLatLon::Degrees(0, -179.99)), 1.2,
              0.01);
}

TEST(Segment, NearestPointFromEverySide) {
  struct {
    tMercatorPoint a, b, from, nearest;
  } const cases[] = {
      {{0, 0}, {100, 100}, {0, 100}, {50, 50}},                       // a leg at 45 degrees
      {{0, 0}, {100, 0}, {30, 40}, {30, 0}},                          // due north
      {{0, 0}, {0, 100}, {40, 30}, {0, 30}},                          // due east
      {{0, 0}, {0, 100}, {40, -30}, {0, 0}},                          // before the start
      {{0, 0}, {50, 100}, {100, 200}, {50, 100}},                     // beyond the end
      {{5, 5}, {5, 5}, {9, 9}, {5, 5}},                               // no length
      {{0, 19970300}, {0, -19970300}, {7, 19970320}, {0, 19970320}},  // over the date line
      {{0, 19970000}, {0, 19970300}, {7, -19970320}, {0, 19970300}},
  };
  for (auto& c : cases) {
    const tNearestPoint found = NearestPointOnSegment(0, c.a, c.b, c.from);
    EXPECT_EQ(found.point, c.nearest);
    const int32_t dy = c.nearest.y - c.from.y, dx = DifferenceX(c.nearest.x, c.from.x);
    EXPECT_EQ(found.squaredDistance, dx * dx + dy * dy);
    const tSegmentDistance distance = DistanceToSegment(c.a, c.b, c.from);
    EXPECT_NEAR(distance.distance, std::sqrt(found.squaredDistance), 0.51);
    EXPECT_EQ(distance.nearest, c.nearest);
  }
}

TEST(Segment, WhatIsTooFarToSquareIsFarAway) {
  EXPECT_EQ(NearestPointOnSegment(0, {0, 0}, {9, 9}, {40000, 0}).squaredDistance, INT32_MAX);
  EXPECT_EQ(NearestPointOnSegment(2, {0, 0}, {9, 9}, {40000, 0}).squaredDistance, 9997 * 9997 + 4);
}

}  // namespace
