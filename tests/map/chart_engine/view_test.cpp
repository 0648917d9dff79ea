#include <gtest/gtest.h>

#include <cstdio>

#include "hand_chart.h"
#include "map/chart_engine/features/layer.h"
#include "map/chart_engine/view/fit_view.h"

using namespace chart;

namespace {

TEST(ChartMercator, AgreesWithProj) {
  for (const tLatLng at : {tLatLng{38.97, -76.48}, {-45, 170}, {79.5, 12}, {0.01, -179.9}}) {
    const std::string command = std::string("echo ") + std::to_string(at.lng) + ' ' +
                                std::to_string(at.lat) +
                                " 0 0 | cct +proj=pipeline +step +proj=geoc +a=6378388 "
                                "+es=0.0067188445 +step +proj=merc +R=6378388";
    double x = 0, y = 0;
    FILE* cct = popen(command.c_str(), "r");
    const bool answered = std::fscanf(cct, "%lf %lf", &x, &y) == 2;
    pclose(cct);
    if (!answered) GTEST_SKIP() << "cct is not installed";
    const tPoint metres = ToMetres(at).value();
    EXPECT_NEAR(metres.x, x, 2);
    EXPECT_NEAR(metres.y, y, 2);
    EXPECT_NEAR(ToLatLng(metres)->lat, at.lat, 2e-5);
  }
  EXPECT_FALSE(ToMetres({80.0001, 0}));
  EXPECT_FALSE(ToLatLng({0, kLimitY}));
}

TEST(ChartMercator, GoesTheShortWayRound) {
  EXPECT_NEAR(Bearing({20'000'000, 0}, {-20'000'000, 0}), 90, 1e-9);
  EXPECT_NEAR(*RhumbDistance({20'000'000, 0}, {-20'000'000, 0}), 76600 / 1852.0, 0.05);
  EXPECT_EQ(Midpoint(tLatLng{0, 170}, tLatLng{0, -170}).lng, 180);

  const tMap map = *tMap::Make({{kMaxX - 2048, 0}, {2048 - kMaxX, 4096}}, {1024, 1024}, 0);
  const tPoint east{1000 - kMaxX, 2048};
  const tChartView view(map, 12, east, {512, 512});
  const tLens lens(view, tViewport::At(view, east, {600, 600}));
  EXPECT_TRUE(view.Box().Contains(east));
  EXPECT_EQ(lens.FromUnits({512, 512}), (tPoint{50, 300}));
  EXPECT_EQ(lens.FromMetres({kMaxX - 100, 2048}), (tPoint{25, 300}));
  EXPECT_TRUE(lens.VisibleMetres(0).Contains({kMaxX - 100, 2048}));
}

TEST(ChooseMap, TakesTheCoarsestThatNeedsNoMagnifying) {
  using enum tFitPolicy;
  using enum tMapChoice::tMatch;
  const tMap maps[] = {*tMap::Make({{0, 0}, {4096, 4096}}, {1024, 1024}, 0),
                       *tMap::Make({{-65536, -65536}, {65536, 65536}}, {4096, 4096}, 0)};
  const double harbour = maps[0].RangeAt(12), bay = maps[1].RangeAt(12);
  EXPECT_NEAR(harbour, 256 * 4 / 1852.0, 0.005);
  const struct {
    tPoint place;
    double range;
    tFitPolicy policy;
    int map;
    double chosen = 0;
    tMapChoice::tMatch match = Own;
  } cases[] = {
      {{100, 100}, harbour * 2.3, Nearest, 0, harbour * 2},
      {{100, 100}, bay, Nearest, 1, bay},
      {{100, 100}, harbour / 8, Nearest, 0, harbour, TooClose},
      {{-100, 100}, harbour, Nearest, 1, bay, TooClose},
      {{100, 100}, harbour * 4, ZoomOut, 1, bay, Other},
      {{100, 100}, bay * 100, ZoomIn, 1, bay * 8, Other},
      {{100, 100}, bay * 100, Nearest, -1},
      {{70000, 0}, bay, Nearest, -1},
  };
  for (const auto& c : cases) {
    const auto choice = ChooseMap(maps, {&c.place, 1}, c.range, c.policy, 12);
    ASSERT_EQ(choice ? choice->map - maps : -1, c.map) << &c - cases;
    if (!choice) continue;
    EXPECT_DOUBLE_EQ(choice->range, c.chosen);
    EXPECT_EQ(choice->match, c.match);
  }
}

TEST(FitView, WidensUntilAllPlacesAreInIt) {
  const auto file = hand_chart::Open(hand_chart::Nv2(), tFormat::Nv2);
  const tPoint places[] = {{100, 100}, {4000, 4000}};
  EXPECT_EQ(FitView(*file, {.range = 0.07}, places[0])->Zoom(), 9);
  EXPECT_EQ(FitView(*file, {.range = 0.07, .screenSize = {512, 512}}, places)->Zoom(), 13);
  EXPECT_FALSE(FitView(*file, {.range = 0.01}, places[0]));
}

TEST(DepthBands, AreTheLastFourThatDiffer) {
  constexpr uint8_t kDepthAreas = 38, kContours = 37;
  const auto band = [](int least, int greatest, tUnit unit = tUnit::Metres) {
    return tLayer{kDepthAreas, 0, 0, unit, least, greatest, {}};
  };
  std::vector layers{
      band(200, 300), band(100, 200), band(50, 100), band(50, 60), band(60, 120, tUnit::Feet),
      band(0, 18),    band(0, 0),     band(7, 8)};
  layers.back().category = kContours;
  EXPECT_EQ(LastDepthBands(layers), (std::vector{0, 18, 50, 100}));
}

}  // namespace
