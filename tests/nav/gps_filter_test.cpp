#include <gmock/gmock.h>

#include "nav/gps/fix_filter.h"

namespace {

constexpr double kEast = kHalfPi;

double Degrees(double course) { return course * kDegreesPerRadian; }

TEST(GpsCourse, IsSteadyAtSlowSpeeds) {
  tCourseSmoother smoother(0);
  const tMercatorPoint here(1000, 1000);
  std::int64_t now = 0;
  const auto smooth = [&](double speed, double course) {
    return Degrees(smoother.Smooth(speed, course, here, now += 1000));
  };
  EXPECT_EQ(smooth(0.5, kEast), 0) << "lies still";
  EXPECT_NEAR(smooth(2, kEast), 45, 1) << "half of the mean is new";
  EXPECT_NEAR(smooth(2, kEast), 90, 1);
  EXPECT_EQ(smooth(12, 1), Degrees(1)) << "fast: as it is";
  for (int second = 1; second < 20; ++second) EXPECT_EQ(smooth(2, kEast), Degrees(1));
  EXPECT_NE(smooth(2, kEast), Degrees(1)) << "after 20 s it moves again";
  smoother.isOn = false;
  EXPECT_EQ(smooth(1, 2), Degrees(2));
}

/** The courses at the end of 90 s at 3 knots from a place near the date line. The receiver says
 *  one course while the boat goes another; she may turn on the way. */
std::vector<double> Shown(double said, double gone, double turnASecond = 0) {
  constexpr double kMetresASecond = 3;  // on the map, at 60 degrees north
  tCourseSmoother smoother(said * kRadiansPerDegree);
  std::vector<double> shown;
  double x = kMercatorMaxX - 50, y = 8'000'000;
  for (int i = 1; i <= 90; ++i) {
    const double turned = i * turnASecond;
    x += kMetresASecond * std::sin((gone + turned) * kRadiansPerDegree);
    y += kMetresASecond * std::cos((gone + turned) * kRadiansPerDegree);
    const tMercatorPoint here(std::lround(y), tMercatorPoint::Wrapped(std::lround(x)));
    const double course = (said + turned) * kRadiansPerDegree;
    shown.push_back(Degrees(smoother.Smooth(3, course, here, i * 1000)) - turned);
  }
  return {shown.end() - 30, shown.end()};
}

TEST(GpsCourse, IsWhereTheBoatReallyGoes) {
  using testing::DoubleNear, testing::Each;
  EXPECT_THAT(Shown(100, 100), Each(DoubleNear(100, 1))) << "whole metres say little";
  EXPECT_THAT(Shown(0, 90), Each(DoubleNear(90, 3))) << "the receiver errs";
  EXPECT_THAT(Shown(30, 30, 2), Each(DoubleNear(30, 4))) << "a turn is no error";
}

TEST(GpsCourse, IsRightForWhoSlowsDownAndTurns) {
  tCourseSmoother smoother(0);
  double x = 0, y = 0;
  for (int i = 1; i <= 90; ++i) {
    const bool hasTurned = i > 20;
    (hasTurned ? x : y) += hasTurned ? 0.7 : 2;  // metres a second: 1.4 knots and 4 on the map
    const double knots = hasTurned ? 1.2 : 3.4;
    const tMercatorPoint here(std::lround(y), std::lround(x));
    const double shown = smoother.Smooth(knots, hasTurned ? kEast : 0, here, i * 1000);
    if (i > 50) {
      EXPECT_NEAR(Degrees(shown), 90, 3) << i;
    }
  }
}

TEST(GpsCourse, LearnsNothingAtAnchor) {
  tCourseSmoother smoother(0);
  std::int64_t now = 0;
  double y = 8'000'000;
  for (int i = 0; i < 60; ++i) {  // she swings south while the receiver guesses
    smoother.Smooth(0.4, i % 5 * 0.3, tMercatorPoint(std::lround(y -= 1), 1000), now += 1000);
  }
  double shown = 0;
  for (int i = 0; i < 10; ++i) {
    shown = smoother.Smooth(2.5, kEast, tMercatorPoint(std::lround(y), 1000 + 2 * i), now += 1000);
  }
  EXPECT_NEAR(Degrees(shown), 90, 1);
}

TEST(GpsFilter, TellsHowTheBoatTurnsAndClimbs) {
  tFixFilter filter;
  tGpsFix fix;
  const auto next = [&](double degrees, double altitude, std::int64_t ms) {
    fix.course = degrees * kRadiansPerDegree;
    fix.altitudeFt = altitude;
    filter.AddRates(fix, ms);
  };
  next(359, 100, 10000);
  next(1, 110, 11000);
  next(3, 120, 12000);
  EXPECT_NEAR(fix.rateOfTurn, 2, 0.01);
  EXPECT_NEAR(fix.verticalSpeedFtMin, 2 * 600 / 14.0, 0.01);
  next(50, 500, 14000);
  EXPECT_EQ(fix.rateOfTurn, 0) << "2 s say nothing";
  EXPECT_EQ(fix.verticalSpeedFtMin, 0);
}

TEST(GpsFilter, WorksOutTheMotionThatNobodyTells) {
  constexpr double kMetre = 1.0 / 1852 / 60;                 // degrees
  constexpr double kFast = 8.23, kSlow = 1.03, kLeap = 500;  // metres a second: 16 knots and 2
  tFixFilter filter;
  filter.Resume(1);
  tGpsFix fix;
  std::int64_t now = 1'000'000;
  double north = 0, east = 0;
  const auto sail = [&](int seconds, double northward, double eastward) {
    for (int i = 0; i < seconds; ++i) {
      fix = {.valid = true, .hasMotion = false};
      fix.SetPosition(tLatLon::Degrees(60 + (north += northward) * kMetre,
                                       10 + 2 * (east += eastward) * kMetre));
      filter.Steady(fix, now += 1000);
    }
  };
  sail(4, 0, kFast);
  EXPECT_EQ(fix.course, 1) << "as when the unit was switched off";
  sail(10, 0, kFast);
  EXPECT_NEAR(fix.speedKnots, 16, 0.5);
  EXPECT_NEAR(Degrees(fix.course), 90, 2);
  sail(1, kLeap, 0);
  sail(10, -kFast, 0);
  EXPECT_NEAR(fix.speedKnots, 16, 0.5);
  EXPECT_NEAR(Degrees(fix.course), 180, 2);
  sail(60, 0, -kSlow);
  EXPECT_NEAR(fix.speedKnots, 2, 0.2);
  EXPECT_NEAR(Degrees(fix.course), 270, 3);
  sail(240, 0, 0);
  sail(400, 0.12, 0);
  EXPECT_EQ(fix.speedKnots, 0);
  EXPECT_NEAR(Degrees(fix.course), 270, 3) << "at anchor";
}

TEST(GpsFilter, GoesOnWithWhatAReceiverToldLast) {
  tFixFilter filter;
  for (int i = 0; i < 60; ++i) {
    tGpsFix fix{.valid = true, .hasMotion = i % 3 == 0};
    fix.SetPosition(tLatLon::Degrees(60 + i / 60'000.0, 10));
    if (fix.hasMotion) fix.speedKnots = 3.6, fix.course = 1;
    filter.Steady(fix, 1000 * i);
    EXPECT_NEAR(fix.speedKnots, 3.6, 1e-9) << i;
    EXPECT_NEAR(fix.course, 1, 0.02) << i;
  }
}

TEST(GpsFilter, KnowsNoErrorThatNobodyTells) {
  tFixFilter filter;
  const auto errorOf = [&](double metres) {
    tGpsFix fix;
    fix.valid = true;
    filter.Judge(fix, metres);
    return fix.positionErrorFt;
  };
  EXPECT_NEAR(errorOf(3), 9.84, 0.01);
  EXPECT_EQ(errorOf(0), 0) << "another receiver";
  EXPECT_NEAR(errorOf(5), 16.4, 0.01) << "at once";
}

TEST(GpsFilter, DoubtsAFixThatIsTooFarAway) {
  tFixFilter filter;
  const auto isBelieved = [&](double latitude, double longitude) {
    tGpsFix fix;
    fix.valid = true;
    fix.SetPosition(tLatLon::Degrees(latitude, longitude));
    filter.Judge(fix, 0);
    return fix.valid;
  };
  EXPECT_TRUE(isBelieved(60, 179.99));
  EXPECT_TRUE(isBelieved(60, -179.98)) << "1.7 km on the ground, twice that on the map";
  EXPECT_FALSE(isBelieved(60.0202, -179.98)) << "2.24 km";
  EXPECT_TRUE(isBelieved(60.0203, -179.98)) << "the next one confirms it";
}

TEST(GpsFilter, MeasuresNoSimulatedBoatByTheRealOne) {
  tFixFilter filter;
  const auto isBelieved = [&](double latitude, bool isSimulated) {
    tGpsFix fix;
    fix.valid = true;
    fix.simulated = isSimulated;
    fix.SetPosition(tLatLon::Degrees(latitude, 10));
    filter.Judge(fix, 0);
    return fix.valid;
  };
  EXPECT_TRUE(isBelieved(54, false));
  EXPECT_TRUE(isBelieved(41, true));
  EXPECT_FALSE(isBelieved(42, true));
  EXPECT_TRUE(isBelieved(54, false));
}

class GpsEcho : public testing::Test {
 protected:
  static constexpr int kPort = 1, kOther = 2;

  bool IsNews(std::int32_t utc, double minutes, int source = kPort) {
    tGpsFix fix;
    fix.valid = true;
    fix.utc = utc;
    fix.SetPosition(tLatLon::Degrees(54 + minutes / 60, 10));
    if (filter.IsEcho(fix, source, nowMs)) return false;
    filter.Remember(fix, source, nowMs);
    return true;
  }

  tFixFilter filter;
  std::int64_t nowMs = 0;
};

TEST_F(GpsEcho, IsWhatOthersSendBack) {
  EXPECT_TRUE(IsNews(100, 30.00004));
  EXPECT_FALSE(IsNews(100, 30.0000, kOther)) << "rounded";
  EXPECT_TRUE(IsNews(100, 30.0010)) << "several a second";
  EXPECT_TRUE(IsNews(101, 30.0000)) << "at anchor";
  EXPECT_TRUE(IsNews(0, 30) && IsNews(0, 30)) << "without a time";
}

TEST_F(GpsEcho, IsNoneOfASlowReceiver) {
  EXPECT_TRUE(IsNews(100, 30));
  for (nowMs = 1000; nowMs <= 10000; nowMs += 1000) EXPECT_TRUE(IsNews(100, 30)) << nowMs;
  EXPECT_FALSE(IsNews(100, 30)) << "it is frozen";
  EXPECT_TRUE(IsNews(112, 31));
}

TEST_F(GpsEcho, IsNoRecordingThatBeginsAgain) {
  for (int round = 0; round < 2; ++round) {
    for (int second = 0; second < 20; ++second) {
      EXPECT_TRUE(IsNews(100 + second, second)) << round << ", " << second;
      EXPECT_FALSE(IsNews(100 + second, second, kOther));
    }
  }
}

}  // namespace
