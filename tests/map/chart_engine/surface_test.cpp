#include <gtest/gtest.h>

#include <random>

#include "map/chart_engine/drawing/light_sectors.h"
#include "map/chart_engine/surface/area_mask.h"
#include "map/chart_engine/surface/lettering.h"
#include "map/chart_engine/surface/pen.h"

using namespace chart;

namespace {

std::string Row(const tSurface& surface, int y) {
  std::string row;
  for (const uint8_t pixel : surface.Row(y)) row += pixel == kWhite ? '.' : '#';
  return row;
}

int Count(const tSurface& surface, uint8_t colour) {
  int count = 0;
  for (int y = 0; y < surface.Size().y; ++y) count += std::ranges::count(surface.Row(y), colour);
  return count;
}

TEST(ChartPen, LeavesTheLastPixelToTheNextLine) {
  tSurface surface({12, 3});
  tPen(surface, {}).Line({0, 0}, {3, 0});
  tPen(surface, {}).Line({-1'000'000, 1}, {1'000'000, 1});
  tPen dashed(surface, {kBlack, tDash::Long});
  dashed.Line({0, 2}, {2, 2});
  dashed.Line({2, 2}, {12, 2});
  EXPECT_EQ(Row(surface, 0), "###.........");
  EXPECT_EQ(Row(surface, 1), "############");
  EXPECT_EQ(Row(surface, 2), "###....####.");
}

TEST(ChartPen, LeavesNoGapForAFloodAtTheEdge) {
  std::mt19937 random(1);
  const auto any = [&] { return static_cast<int>(random() % 300) - 130; };
  for (int i = 0; i < 2000; ++i) {
    const tPoint ring[] = {{any(), any()}, {any(), any()}, {any(), any()}};
    tSurface inside({40, 40}), lined({40, 40});
    FillPolygon(inside, ring, kLand);
    tPen pen(lined, {kLand});
    for (int side = 0; side < 3; ++side) pen.Line(ring[side], ring[(side + 1) % 3]);
    const int outline = Count(lined, kLand);
    const auto isWellInside = [&](tPoint p) { return inside.At(tPoint{20, 20} + p) == kLand; };
    if (!std::ranges::all_of(std::array<tPoint, 4>{{{-2, -2}, {2, -2}, {2, 2}, {-2, 2}}},
                             isWellInside))
      continue;
    lined.Flood({20, 20}, kLand);
    ASSERT_LE(Count(lined, kLand), Count(inside, kLand) + outline + 20) << i;
  }
}

TEST(AreaMask, JoinsNeighboursWithoutGapOrOverlap) {
  tSurface surface({130, 70}, 0);
  const tPoint a{-30'000'000, -17'000'000}, b{30'000'130, 17'000'061};
  FillPolygon(surface, std::array{a, b, tPoint{a.x, b.y}}, {1, tRasterOp::Xor});
  EXPECT_NEAR(Count(surface, 1), 130 * 70 / 2 + 130 * 4, 130);
  FillPolygon(surface, std::array{a, tPoint{b.x, a.y}, b}, {1, tRasterOp::Xor});
  EXPECT_EQ(Count(surface, 1), 130 * 70);
}

TEST(ChartTexture, LiesOnTheSurfaceWhereverASpanBegins) {
  tSurface whole({300, 105}), pieces({300, 105});
  for (int y = 0; y < 105; ++y) {
    whole.FillSpan(y, -5, 400, kViolet, tTexture{3, 0});
    for (int x = 0; x < 300; x += 7) pieces.FillSpan(y, x, x + 7, kViolet, tTexture{3, 0});
    EXPECT_EQ(Row(whole, y), Row(pieces, y));
  }
  EXPECT_GT(Count(whole, kViolet), 20);
}

TEST(ChartSurface, CopiesWhatLiesOnBoth) {
  tSurface source({3, 2}, kRed), target({6, 2});
  target.Copy(source, {{-1, 1}, {9, 9}}, {3, 0}, tRasterOp::Xor);
  EXPECT_EQ(Row(target, 0), "....##");
  EXPECT_EQ(Row(target, 1), "......");
  target.Copy(source, {{-1, 1}, {9, 9}}, {3, 0}, tRasterOp::Xor);
  EXPECT_EQ(Count(target, kWhite), 12);
}

TEST(ChartLettering, IsReadFromTheLeftAlsoUpsideDown) {
  tSurface plain({30, 12}), turned({30, 12}), large({60, 60});
  DrawText(plain, {0, 0}, "AB", {});
  DrawText(turned, {6, 0}, "AB", {.angle = 180});
  for (int y = 0; y < 12; ++y) EXPECT_EQ(Row(plain, y), Row(turned, y));
  DrawText(large, {40, 0}, "AB", {.cell = {1, {2, 3}}});
  EXPECT_EQ(Count(large, kBlack), 6 * Count(plain, kBlack));
}

TEST(LightSectors, PointAwayFromTheirBearingsAndStepOutOfWiderOnes) {
  tSurface surface({200, 200});
  const tLightSector sectors[] = {{300, 60, kRed}, {350, 10, kGreen}, {60, 120, kYellow}};
  DrawLightSectors(surface, {100, 100}, sectors, 0);
  EXPECT_EQ(surface.At({100, 40}), kRed);
  EXPECT_EQ(surface.At({100, 10}), kGreen);
  EXPECT_EQ(surface.At({40, 100}), kYellow);
  EXPECT_EQ(surface.At({100, 160}), kWhite);
}

TEST(ChartPen, DrawsASharedLineOnTheSamePixelsFromEitherEnd) {
  for (const tPoint end : {tPoint{8, 2}, {2, 8}, {-8, 2}, {2, -8}}) {
    const tPoint there[] = {{10, 10}, tPoint{10, 10} + end}, back[] = {there[1], there[0]};
    tSurface surface({20, 20});
    tPen(surface, {kBlack}).TwoWayPolyline(there);
    tPen(surface, {kBlack}).TwoWayPolyline(back);
    int drawn = 0;
    for (int y = 0; y < 20; ++y) drawn += std::ranges::count(surface.Row(y), kBlack);
    EXPECT_EQ(drawn, 9);
  }
}

}  // namespace
