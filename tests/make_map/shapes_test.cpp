#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "make_map/shapes/labels.h"
#include "make_map/shapes/plane.h"
#include "make_map/shapes/tiling.h"
#include "make_map/town/sea.h"

namespace mapmaker {
namespace {

/** Jagged, and with many corners right on the borders of blocks of 100. */
tPath Star(std::mt19937& random, int least, int most) {
  constexpr int kRays = 24;
  tPath ring;
  for (int ray = 0; ray < kRays; ++ray) {
    const double length = least + random() % (most - least), angle = ray * 6.2832 / kRays;
    ring.push_back({static_cast<int>(std::lround(length * std::cos(angle) / 20)) * 20,
                    static_cast<int>(std::lround(length * std::sin(angle) / 20)) * 20});
  }
  ring.push_back(ring.front());
  return ring;
}

TEST(Tiling, PiecesOfAnAreaFillWhatItDidAndAllRunClockwise) {
  std::mt19937 random(1);
  for (int round = 0; round < 20; ++round) {
    const tPaths rings{Star(random, 400, 700), Star(random, 150, 300)};
    tTiling tiling({-500, -500, 550, 550}, {100, 100});
    tiling.AddArea(0, {.rings = rings});
    tMap map;
    tiling.MoveInto(map, {});
    const tGrid& grid = map.sections.at(0).grid;
    for (int probe = 0; probe < 2000; ++probe) {
      const tPoint at{static_cast<int>(random() % 1050) - 500,
                      static_cast<int>(random() % 1050) - 500};
      const auto isNear = [&](const tPath& ring) { return Nearest(ring, at).distance < 2; };
      if (std::ranges::any_of(rings, isNear)) continue;
      const tBlock& block = grid.blocks[(at.y + 500) / 100 * grid.columns + (at.x + 500) / 100];
      int winding = 0;
      if (!block.records.empty()) {
        for (const tPath& ring : std::get<tAreaRecord>(block.records.at(0).at(0)).rings) {
          ASSERT_LT(SignedArea(ring), 0);
          winding += Encloses(ring, at);
        }
      }
      ASSERT_EQ(winding % 2, Fills(rings, at)) << round << ": " << at.x << ", " << at.y;
    }
  }
}

TEST(Sea, LiesOnTheRightOfItsCoast) {
  const tBox box{0, 0, 100, 100};
  const tPath island{{40, 40}, {60, 40}, {60, 60}, {40, 60}, {40, 40}};
  const struct {
    const char* what;
    tPaths coasts;
    tPath water, land;
  } cases[] = {
      {"no coast", {}, {}, {{50, 50}}},
      {"an island", {island}, {{10, 10}}, {{50, 50}}},
      {"two pieces that meet", {{{50, 20}, {120, 20}}, {{-20, 20}, {50, 20}}}, {{5, 5}}, {{5, 90}}},
      {"ends short of the border",
       {{{90, 30}, {10, 30}}, island},
       {{5, 95}, {95, 35}},
       {{5, 25}, {50, 50}}},
      {"a strait", {{{30, -9}, {30, 109}}, {{70, 109}, {70, -9}}}, {{50, 50}}, {{9, 50}, {90, 50}}},
      {"a neck of land",
       {{{70, -9}, {70, 109}}, {{30, 109}, {30, -9}}},
       {{9, 50}, {90, 50}},
       {{50, 50}}},
      {"a breakwater at the border, from where two pieces meet",
       {{{-20, 50}, {95, 50}}, {{95, 50}, {110, 45}, {110, 55}, {95, 50}}, {{95, 50}, {120, 50}}},
       {{50, 10}},
       {{50, 90}}},
      {"an inland lagoon with an island",
       {tBox{20, 20, 80, 80}.Ring(), island},
       {{30, 30}},
       {{9, 9}, {50, 50}}},
      {"an inland sea across the border, and the part of an island that is known",
       {tBox{-50, -50, 80, 80}.Ring(), {{-9, 40}, {30, 40}, {30, 60}, {-9, 60}}},
       {{9, 9}, {70, 50}},
       {{9, 50}, {90, 90}}},
  };
  for (const auto& c : cases) {
    const tPaths sea = SeaRings(c.coasts, box);
    for (tPoint at : c.water) EXPECT_TRUE(Fills(sea, at)) << c.what;
    for (tPoint at : c.land) EXPECT_FALSE(Fills(sea, at)) << c.what;
  }
}

TEST(Labels, TheLesserWaitsUntilBothHaveRoomWhereverOnEarthTheyLie) {
  tMap map;
  map.Define({.largest = 1024, .pointBands = ThinnedBands({.labelFlags = kLabelCentred}, 1024)});
  for (const double latitude : {0, 60}) {
    const tPoint at = Projected(latitude, 0);
    const tPoint tenKilometresEast{at.x + static_cast<int>(10000 * StretchAt(at)), at.y};
    std::vector<tLabel> labels{{0, {.name = "Little Snoring", .at = {tenKilometresEast}}, 2},
                               {0, {.name = "Great Snoring", .at = {at}}, 1},
                               {0, {.name = "On the Same Spot", .at = {at}}, 3}};
    ThinLabels(labels, map, 2);
    EXPECT_GT(ScaleOfPriority(labels.at(0).point.priority), 800);
    // The two names need some 90 pixels.
    EXPECT_NEAR(ScaleOfPriority(labels.at(1).point.priority), 95, 20);
    EXPECT_EQ(labels.at(2).point.priority, 0);
  }
}

}  // namespace
}  // namespace mapmaker
