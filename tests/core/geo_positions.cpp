#include <gtest/gtest.h>

#include <cmath>

#include "core/geo/mercator.h"
#include "core/geo/rounding.h"
#include "core/geo/stream.h"
#include "core/memory_stream.h"

namespace {

TEST(Rounding, HalvesGoAwayFromZeroAndDamageGivesZero) {
  struct {
    double value;
    int32_t rounded;
  } const cases[] = {{2.5, 3},          {-2.5, -3}, {-0.4, 0},     {4294967297.0, 1},
                     {std::nan(""), 0}, {1e300, 0}, {-INFINITY, 0}};
  for (auto& c : cases) EXPECT_EQ(RoundToInt32(c.value), c.rounded) << c.value;
  EXPECT_EQ(RoundToInt16(32768.0), -32768);
}

TEST(MercatorPoint, PolesHaveAPlaceAndComeBack) {
  const tMercatorPoint north(tLatLon(kHalfPi, 0.1));
  EXPECT_EQ(north, tMercatorPoint(kMercatorPoleY, 635675));
  EXPECT_EQ(tMercatorPoint(tLatLon(-kHalfPi, 0)).y, -kMercatorPoleY);
  EXPECT_EQ(tLatLon(north).lat, kHalfPi);
}

TEST(MercatorPoint, ComesBackFromAPositionWithoutMoving) {
  for (int32_t y = -18000000; y <= 18000000; y += 999999) {
    for (int32_t x = -kMercatorMaxX; x <= kMercatorMaxX; x += 1234567) {
      const tMercatorPoint point(y, x);
      ASSERT_EQ(tMercatorPoint(tLatLon(point)), point);
    }
  }
}

TEST(MercatorPoint, FoldsXByOnePeriod) {
  struct {
    int32_t x, folded;
  } const cases[] = {
      {19970325, 19970325}, {19970326, -19970324}, {-19970326, 19970324}, {60000000, 20059350}};
  for (auto& c : cases) EXPECT_EQ(tMercatorPoint(0, c.x).WrapX(), c.folded);
}

TEST(LatLon, FoldsBackFromBeyondThePole) {
  tLatLon position = tLatLon::Degrees(100, 0);
  position.Normalise();
  EXPECT_NEAR(position.lat, 80 * kRadiansPerDegree, 1e-12);
  EXPECT_NEAR(position.lon, kPi, 1e-12);
}

TEST(LatLon, MovesAlongAGreatCircle) {
  struct {
    tLatLon from;
    double miles, bearing;
    tLatLon to;
  } const cases[] = {
      {{0, 0}, 60, 0, {1, 0}},   {{0, 0}, 60, 90, {0, 1}},          {{0, 0}, 60, -90, {0, -1}},
      {{0, 0}, 60, 450, {0, 1}}, {{0, 179.5}, 60, 90, {0, -179.5}}, {{50, 10}, 5400, 270, {0, -80}},
  };
  for (auto& c : cases) {
    tLatLon position = tLatLon::Degrees(c.from.lat, c.from.lon);
    position.Offset(c.miles, c.bearing * kRadiansPerDegree);
    EXPECT_NEAR(position.lat * kDegreesPerRadian, c.to.lat, 1e-6);
    EXPECT_NEAR(position.lon * kDegreesPerRadian, c.to.lon, 1e-6);
  }
}

TEST(GeoStream, PointsKeepTheirOrder) {
  tMemoryStream stream;
  WriteMercatorPoint(stream, {1, 2});
  WriteScreenPoint(stream, {3, 4});
  WriteMercatorRect(stream, {5, 6, 7, 8});
  WriteLatLon(stream, {0.5, -1});
  EXPECT_EQ(stream.Bytes().size(), 8u + 4 + 16 + 16);
  EXPECT_EQ(stream.Bytes()[0], 1);
  EXPECT_EQ(stream.Bytes()[8], 3);
  EXPECT_EQ(stream.Bytes()[12], 5);

  tMercatorPoint point;
  tScreenPoint pixel;
  tMercatorRect rect;
  tLatLon position;
  ReadMercatorPoint(stream, point);
  ReadScreenPoint(stream, pixel);
  ReadMercatorRect(stream, rect);
  ReadLatLon(stream, position);
  EXPECT_EQ(point, tMercatorPoint(1, 2));
  EXPECT_EQ(pixel, tScreenPoint(3, 4));
  EXPECT_EQ(rect, (tMercatorRect{5, 6, 7, 8}));
  EXPECT_EQ(position, tLatLon(0.5, -1));
}

}  // namespace
