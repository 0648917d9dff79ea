#include <gtest/gtest.h>

#include <cmath>

#include "core/geo/magnetic_model.h"
#include "core/trace.h"

namespace {

constexpr int32_t Seconds(double year) { return static_cast<int32_t>((year - 2000) * 365 * 86400); }

TEST(MagneticModel, VariationAllOverTheGlobe) {
  // From another program's sum over the same terms.
  const struct {
    double lat, lon, in2025, in2027;
  } cases[] = {{80, 0, 1.281481, 2.594133},       {0, 120, -0.158274, -0.241539},
               {-80, 240, 68.775384, 68.486116},  {51.5, 0, 0.948749, 1.374288},
               {38.9, -94.7, 1.257070, 1.092449}, {-33.9, 151.2, 12.797969, 12.851907},
               {89.99, 0, 13.959874, 19.179615},  {64.5, -165.4, 7.686505, 6.854859}};
  for (auto& c : cases) {
    tMagneticModel model;
    model.Update(tLatLon::Degrees(c.lat, c.lon));
    EXPECT_NEAR(model.variation * kDegreesPerRadian, c.in2025, 1e-3) << c.lat;
    model.SetTime(Seconds(2027.5));
    model.Update(tLatLon::Degrees(c.lat, c.lon));
    EXPECT_NEAR(model.variation * kDegreesPerRadian, c.in2027, 1e-3) << c.lat;
  }
}

TEST(MagneticModel, ReachesBackToOldRecordings) {
  const struct {
    double lat, lon, in2010;
  } cases[] = {{80, 0, -6.13}, {0, 120, 0.97}, {-80, 240, 70.21}};
  tMagneticModel model;
  model.SetTime(Seconds(2010));
  for (auto& c : cases) {
    model.Update(tLatLon::Degrees(c.lat, c.lon));
    EXPECT_NEAR(model.variation * kDegreesPerRadian, c.in2010, 0.7);
  }
}

TEST(MagneticModel, WarnsWhenItIsTooOldAndGoesOn) {
  tMagneticModel model;
  ClearTrace();
  model.SetTime(Seconds(1999));
  EXPECT_EQ(TraceLine(0), "");
  model.SetTime(Seconds(2030.1));
  EXPECT_EQ(TraceLine(7), "WARNING - TIME EXTENDS BEYOND MODEL 5-YEAR LIFE SPAN");
  model.Update({1, 1});
  EXPECT_NE(model.variation, 0);
}

TEST(MagneticModel, AnglesStayInOneTurn) {
  tMagneticModel model;
  model.variation = 2 * kRadiansPerDegree;
  EXPECT_NEAR(model.AddAngleOffset(359 * kRadiansPerDegree), 1 * kRadiansPerDegree, 1e-12);
  EXPECT_NEAR(model.SubtractAngleOffset(1 * kRadiansPerDegree), 359 * kRadiansPerDegree, 1e-12);
  EXPECT_EQ(model.SubtractAngleOffset(std::nextafter(model.variation, 0)), 0);
}

}  // namespace
