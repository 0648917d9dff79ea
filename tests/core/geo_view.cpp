#include <gtest/gtest.h>

#include <cmath>
#include <vector>

#include "core/geo/rgb555_surface.h"
#include "core/geo/view_transform.h"

namespace {

/** 801 x 401 pixels of 10 map metres each. */
tViewTransform View(const tMercatorPoint& southWest, int rotation = 0) {
  const tMercatorPoint northEast(southWest.y + 4000, tMercatorPoint::Wrapped(southWest.x + 8000));
  const tMercatorPoint centre(southWest.y + 2000, tMercatorPoint::Wrapped(southWest.x + 4000));
  return {southWest, northEast, {801, 401}, rotation, centre};
}

tViewTransform TiltedView(const tScreenPoint& picture) {
  return {{0, 0}, {4000, 8000}, {801, 401}, 0, {2000, 4000}, 1, true, picture};
}

TEST(ViewTransform, HeadingPointsUp) {
  struct {
    int rotation;
    tScreenPoint north, east;
  } const cases[] = {
      {0, {400, 100}, {500, 200}}, {90, {300, 200}, {400, 100}}, {180, {400, 300}, {300, 200}}};
  for (auto& c : cases) {
    const tViewTransform view = View({0, 0}, c.rotation);
    EXPECT_EQ(view.WorldToScreen({2000, 4000}), tScreenPoint(400, 200));
    EXPECT_EQ(view.WorldToScreen({3000, 4000}), c.north) << c.rotation;
    EXPECT_EQ(view.WorldToScreen({2000, 5000}), c.east) << c.rotation;
  }
}

TEST(ViewTransform, PixelsComeBackAlsoOverTheDateLine) {
  for (int32_t west : {0, kMercatorMaxX - 3000}) {
    for (int rotation : {0, 30, 215, 359}) {
      const tViewTransform view = View({1000000, west}, rotation);
      for (int16_t x = 0; x <= 800; x += 50) {
        for (int16_t y = 0; y <= 400; y += 50) {
          const tMercatorPoint world = view.ScreenToWorld({x, y});
          ASSERT_EQ(world.x, tMercatorPoint::Wrapped(world.x));
          ASSERT_EQ(view.WorldToScreen(world), tScreenPoint(x, y));
          ASSERT_EQ(view.WorldToScreenIfNear(world), tScreenPoint(x, y));
        }
      }
    }
  }
}

TEST(ViewTransform, FindsRectanglesOnBothSidesOfTheDateLine) {
  const tViewTransform view = View({0, kMercatorMaxX - 3000});
  struct {
    tMercatorRect rect;
    bool visible;
  } const cases[] = {
      {{100, kMercatorMaxX - 500, 200, kMercatorMaxX}, true},
      {{100, -kMercatorMaxX, 200, -kMercatorMaxX + 500}, true},
      {{100, -kMercatorMaxX + 6000, 200, -kMercatorMaxX + 7000}, false},
      {{100, 0, 200, 1000}, false},
      {{4001, kMercatorMaxX - 500, 5000, kMercatorMaxX}, false},
  };
  for (auto& c : cases) {
    EXPECT_EQ(view.IsRectVisibleWrapped(c.rect), c.visible);
    EXPECT_EQ(view.IsRectVisible(c.rect), c.visible);
  }
  const int32_t centre = -kMercatorMaxX + 999;
  EXPECT_TRUE(view.ContainsRotationCentre({0, centre - 9, 4000, centre + 9}));
  EXPECT_FALSE(view.ContainsRotationCentre({0, centre + 5, 4000, centre + 9}));
}

TEST(ViewTransform, SegmentsTakeTheShortWayOverTheDateLine) {
  const tViewTransform view = View({0, kMercatorMaxX - 4000});
  const tMercatorPoint west(2000, kMercatorMaxX - 1000), east(2000, -kMercatorMaxX + 999);
  const tScreenSegment across{{300, 200}, {500, 200}};
  EXPECT_EQ(view.ProjectSegment(west, east), across);
  const auto delta = view.ProjectSegmentDelta(west, east);
  EXPECT_EQ(delta.start, (tPlanePoint{300, 200}));
  EXPECT_EQ(delta.delta, (tPlanePoint{200, 0}));

  const tMercatorPoint furtherEast(2000, -kMercatorMaxX + 1999);
  const auto copies = view.ProjectSegmentWrapped(east, furtherEast);
  EXPECT_FALSE(copies[0]);
  EXPECT_EQ(copies[1], (tScreenSegment{{500, 200}, {600, 200}}));
  EXPECT_FALSE(view.ProjectSegment({5000, west.x}, {6000, west.x}));
}

TEST(ViewTransform, ViewsWithoutExtentStayFinite) {
  for (const tScreenPoint& screen : {tScreenPoint(0, 0), tScreenPoint(1, 1)}) {
    const tViewTransform view({5, 5}, {5, 5}, screen, 0, {5, 5}, 1, true, screen);
    EXPECT_TRUE(std::isfinite(view.scaleX) && std::isfinite(view.groundMetresPerPixel));
    EXPECT_EQ(view.ScreenToWorld({0, 0}).x, 5);
    tScreenPoint point(0, -251);
    EXPECT_FALSE(view.FlatToPerspective(point));
  }
}

TEST(ClipSegment, CutsAtEveryEdge) {
  struct {
    tPlanePoint start, end;
    bool left;
    tPlanePoint clippedStart, clippedEnd;
  } const cases[] = {
      {{-10, 5}, {10, 5}, true, {0, 5}, {10, 5}},
      {{10, 5}, {-10, 5}, true, {10, 5}, {0, 5}},
      {{-10, -10}, {200, 200}, true, {0, 0}, {50, 50}},
      {{20, 60}, {20, -10}, true, {20, 50}, {20, 0}},
      {{-116, 45}, {60, 1}, true, {0, 16}, {60, 1}},
      {{0, 5}, {0, 40}, false, {}, {}},
      {{-30, 30}, {10, 70}, false, {}, {}},
      {{-2000000000, -1000000000}, {2000000000, 1000000050}, true, {0, 25}, {50, 50}},
  };
  for (auto& c : cases) {
    tPlanePoint start = c.start, end = c.end;
    ASSERT_EQ(ClipSegment(start, end, 100, 50), c.left);
    if (!c.left) continue;
    EXPECT_EQ(start, c.clippedStart);
    EXPECT_EQ(end, c.clippedEnd);
  }
}

TEST(Perspective, PointsComeBackFromTheTiltedPicture) {
  const tViewTransform view = TiltedView({800, 600});
  for (int16_t x = 0; x < 800; x += 40) {
    for (int16_t y = 260; y < 600; y += 40) {
      tScreenPoint point(x, y);
      ASSERT_TRUE(view.PerspectiveToFlat(point));
      ASSERT_TRUE(view.FlatToPerspective(point));
      // A far flat pixel covers little of the tilted picture, a near one up to four rows.
      ASSERT_NEAR(point.x, x, 5);
      ASSERT_NEAR(point.y, y, 5);
    }
  }
  tScreenPoint horizon(400, -1);
  EXPECT_FALSE(view.PerspectiveToFlat(horizon));
  EXPECT_EQ(horizon, tScreenPoint(-1000, -1000));
  for (int16_t outside : {100, 370}) {
    tScreenPoint point(400, outside);
    EXPECT_FALSE(view.FlatToPerspective(point));
  }
}

/** A flat picture whose pixels tell their place: the row in 64ths, and whether the column is odd.
 */
class PerspectiveWarp : public testing::Test {
 protected:
  static constexpr int32_t kWidth = 200, kHeight = 300;

  std::vector<uint16_t> Warp(const tScreenPoint& sourceOrigin, bool smooth) {
    std::vector<uint16_t> tilted(kWidth * kHeight, 1);
    TiltedView({kWidth, kHeight})
        .WarpPerspective({flat.data(), kWidth, kHeight, kWidth}, sourceOrigin,
                         {tilted.data(), kWidth, kHeight, kWidth}, {0, 0}, smooth);
    return tilted;
  }

  std::vector<uint16_t> flat = std::vector<uint16_t>(kWidth * kHeight, 0x1234);
};

TEST_F(PerspectiveWarp, SkyAboveMapBetweenAndGroundBelow) {
  for (bool smooth : {false, true}) {
    const std::vector<uint16_t> high = Warp({0, 200}, smooth);
    EXPECT_EQ(high[kWidth * 5], 7646);
    EXPECT_EQ(high[kWidth * 200 + 100], 0x1234);
    const std::vector<uint16_t> low = Warp({0, 260}, smooth);
    EXPECT_EQ(low[kWidth * (kHeight - 1)], 15941);
  }
}

TEST_F(PerspectiveWarp, SymbolsStandWhereTheMapShowsTheirPlace) {
  const tViewTransform view = TiltedView({kWidth, kHeight});
  // The view draws its flat picture 230 rows down, where the near map has room.
  const tScreenPoint origin(0, 230);
  for (const tScreenPoint& place : {tScreenPoint(100, 30), tScreenPoint(80, 0)}) {
    for (int32_t dy : {0, 1}) {
      for (int32_t dx : {0, 1}) flat[(place.y + dy + origin.y) * kWidth + place.x + dx] = 0x7FFF;
    }
    tScreenPoint tilted = place;
    ASSERT_TRUE(view.FlatToPerspective(tilted));
    for (bool smooth : {false, true}) {
      const std::vector<uint16_t> picture = Warp(origin, smooth);
      EXPECT_EQ(picture[tilted.y * kWidth + tilted.x], 0x7FFF) << tilted.x << " " << tilted.y;
    }
  }
}

TEST_F(PerspectiveWarp, StaysInsideBothPictures) {
  constexpr int kSide = 9, kMiddle = kHeight * kWidth + kWidth / 2;
  constexpr uint16_t kGuard = 0x7001;
  for (bool smooth : {false, true}) {
    for (int16_t x : {-500, -100, -3, 150, 500}) {
      for (int16_t y : {-500, -200, 0, 250, 500}) {
        // A small target in the middle of a wide field.
        std::vector<uint16_t> field(2 * kMiddle, kGuard);
        for (const tScreenPoint source : {tScreenPoint(0, 0), tScreenPoint(x, y)}) {
          TiltedView({kWidth, kHeight})
              .WarpPerspective({flat.data(), kWidth, kHeight, kWidth}, source,
                               {field.data() + kMiddle, kSide, kSide, kWidth}, {x, y}, smooth);
        }
        for (int row = 0; row < kSide; ++row)
          std::fill_n(&field[kMiddle + row * kWidth], kSide, kGuard);
        ASSERT_EQ(field, std::vector<uint16_t>(2 * kMiddle, kGuard)) << x << ", " << y;
      }
    }
  }
}

}  // namespace
