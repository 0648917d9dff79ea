#include <gtest/gtest.h>

#include <cmath>

#include "core/geo/magnetic_model.h"
#include "core/trace.h"

namespace {

constexpr int32_t Seconds(double year) { return static_cast<int32_t>((year - 2000) * 365 * 86400); }

TEST(MagneticModel, VariationAllOverTheGlobe) {
  // From another program's sum over the same terms.
  const struct {
    double lat, lon, in2005, in2007;
  } cases[] = {{80, 0, -7.954817, -6.923657},        {0, 120, 1.154084, 1.076806},
               {-80, 240, 70.578047, 70.393810},     {51.5, 0, -2.375142, -2.030865},
               {38.9, -94.7, 3.158529, 2.847134},    {-33.9, 151.2, 12.619490, 12.635599},
               {89.9999, 0, -19.935530, -16.841172}, {90, 0, -19.9355, -16.8411}};
  for (auto& c : cases) {
    tMagneticModel model;
    model.Update(tLatLon::Degrees(c.lat, c.lon));
    EXPECT_NEAR(model.variation * kDegreesPerRadian, c.in2005, 1e-3) << c.lat;
    model.SetTime(Seconds(2007.5));
    model.Update(tLatLon::Degrees(c.lat, c.lon));
    EXPECT_NEAR(model.variation * kDegreesPerRadian, c.in2007, 1e-3) << c.lat;
  }
}

TEST(MagneticModel, ForetellsWhatWasMeasuredFiveYearsLater) {
  const struct {
    double lat, lon, in2010;
  } cases[] = {{80, 0, -6.13}, {0, 120, 0.97}, {-80, 240, 70.21}};
  tMagneticModel model;
  model.SetTime(Seconds(2010));
  for (auto& c : cases) {
    model.Update(tLatLon::Degrees(c.lat, c.lon));
    EXPECT_NEAR(model.variation * kDegreesPerRadian, c.in2010, 0.3);
  }
}

TEST(MagneticModel, WarnsWhenItIsTooOldAndGoesOn) {
  tMagneticModel model;
  ClearTrace();
  model.SetTime(Seconds(1999));
  EXPECT_EQ(TraceLine(0), "");
  model.SetTime(Seconds(2010.1));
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
