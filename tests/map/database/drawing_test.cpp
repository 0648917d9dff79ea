#include <random>

#include "core/geo/angle.h"
#include "core/geo/rounding.h"
#include "graphics/display.h"
#include "graphics/graphics.h"
#include "map/database/database_proxy.h"
#include "map/database/map_test.h"
#include "map/database/render/ring_clipper.h"
#include "map/database/render/view_maps.h"
#include "map/database/search/object_search.h"
#include "map/database/station_symbols.h"
#include "map/database/vector_charts.h"

using namespace village;
using MapDrawing = tMapTest;

TEST_F(MapDrawing, EverythingLiesWhereTheViewSaysHoweverItIsTurned) {
  Load({Map()});
  for (const int rotation : {0, 30, 180, 275}) {
    SCOPED_TRACE(rotation);
    const tPicture picture(ViewOf({}, 1.5, rotation));
    EXPECT_EQ(picture.ColourAt(-150, 50), kWater);
    EXPECT_EQ(picture.ColourAt(-200, 0), kDarkGray) << "the islet";
    EXPECT_EQ(picture.ColourAt(-100, 200), kRoad);
    EXPECT_EQ(picture.ColourAt(350, -100), kRoad);
    EXPECT_EQ(picture.ColourAt(20, 100), kSign);
  }
  const tPicture upright(ViewOf({}, 1));
  EXPECT_GT(upright.Count(kShore), 950) << "outlines lie over the fill";
  EXPECT_EQ(upright.Count(kShieldColour), 2 * 25);
  EXPECT_EQ(tPicture(ViewOf({0, 20000}, 1)).ColourAt(20000, 0), kSign) << "in a grid of a grid";
  const tPicture hill(ViewOf({500, 1500}, 2));
  EXPECT_NE(hill.At({250, 1500}), hill.At({750, 1500}));
  EXPECT_EQ(hill.ColourAt(1500, 250), -1);
}

TEST_F(MapDrawing, AMapAtTheDateLineIsSeenFromBothSides) {
  Load({Square("west", {-100, kMercatorMaxX - 200, 100, kMercatorMaxX}, kRed),
        Square("east", {-100, -kMercatorMaxX, 100, 200 - kMercatorMaxX}, kBlue)});
  for (const int x : {kMercatorMaxX - 50, 50 - kMercatorMaxX}) {
    const tPicture picture(ViewOf({0, x}, 1));
    EXPECT_NEAR(picture.Count(kRed), 200 * 200, 500);
    EXPECT_NEAR(picture.Count(kBlue), 200 * 200, 500);
  }
}

TEST_F(MapDrawing, TheUsersChoicesAndTheScaleDecideWhatIsShown) {
  tTestMap map = Square("sea", {-9000, -9000, 9000, 9000}, kMapWater);
  map.sections[0].closestGoodScale = 2;
  map.sections[0].outline = {{-100, 0}, {100, 0}, {100, 0}, {100, 100}, {-100, 100}};
  Load({map});
  const tPixel water = tDisplay::LogicalPixel(kColourMapFill16),
               nothing = tDisplay::PalettePixel(kDarkGray);
  const struct {
    int detail;
    double scale;
    tPixel pixel;
    int flags;
  } cases[] = {{2, 40, water, 0}, {2, 60, nothing, 0}, {1, 40, nothing, 0},
               {3, 60, water, 0}, {0, 10, nothing, 0}, {2, 1, water, kOverZoomed}};
  for (const auto& c : cases) {
    ChangeMapData([&](tMapData& data) { data.detail = c.detail; });
    const tPicture picture(ViewOf({}, c.scale));
    EXPECT_EQ(picture.At({-2000, 0}), c.pixel) << c.detail << " at " << c.scale;
    EXPECT_EQ(picture.flags, c.flags);
  }
  const tPicture outlined(ViewOf({}, 1));
  EXPECT_EQ(outlined.At({100, 0}), tDisplay::LogicalPixel(kColourMapOutline));
  EXPECT_EQ(outlined.At({50, 100}), water) << "the gap in the outline";
  ChangeMapData([](tMapData& data) { data.whiteWater = true, data.outlines = false; });
  EXPECT_EQ(tPicture(ViewOf({}, 1)).ColourAt(0, 100), kWhite);
}

TEST_F(MapDrawing, ItIsNotTooCloseWhereLessDetailPassesOverFinerMaps) {
  tTestMap coarse = Square("coarse", {-9000, -9000, 9000, 9000}, kBlue), fine = coarse;
  coarse.sections[0].closestGoodScale = 10;
  fine.name = "fine";
  fine.sections[0].largestScale = 10;
  fine.sections[0].closestGoodScale = 4;
  Load({coarse, fine});
  ChangeMapData([](tMapData& data) { data.detail = 1; });
  EXPECT_EQ(tPicture(ViewOf({}, 8)).flags, 0);
  EXPECT_EQ(tPicture(ViewOf({}, 3)).flags, kOverZoomed);
}

TEST_F(MapDrawing, ATiltedViewListsItsSymbolsAndNames) {
  Load({Map()});
  tViewTransform view = ViewOf({}, 1);
  view.perspective = true;
  EXPECT_EQ(tPicture(view).Count(kSign), 0);
  std::vector<tLabelQueueEntry> labels;
  tDatabaseProxy().TryCopyHitList(0, labels);
  std::vector<tString> names;
  for (const tLabelQueueEntry& label : labels) names.push_back(label.text);
  EXPECT_THAT(names, ElementsAre("I-95", "I-95", "Baker", "Bank", "Exit 12"));
  EXPECT_EQ(labels.at(2).pixel, view.WorldToScreen({100, 0}));
}

TEST_F(MapDrawing, ObjectsOfTheRouteAreShownAndFoundWhateverTheScaleHides) {
  Load({Map()});
  const tSharedHandle baker = SearchObjectAtPoint({100, 0}, "Baker");
  tDatabaseProxy().SetRouteObjects({baker, {}});
  const tPicture far(ViewOf({}, 500));
  EXPECT_EQ(far.Count(kSign), 25);
  EXPECT_EQ(far.Ask({100, 0}).object, baker);
  EXPECT_EQ(tPicture(ViewOf({}, 1001)).Count(kSign), 0);

  tDatabaseProxy().DrawObjectNow(0, far.surface, {100, 0}, far.view, baker, true);
  EXPECT_EQ(far.Count(kSign), 50);
}

TEST_F(MapDrawing, ARescanOrALostFileInTheMiddleOfAPictureDoesNoHarm) {
  Load({Map()});
  tPicture picture(ViewOf({}, 1), false);
  picture.DrawLayer(kPrepareViewLayer);
  Reset();
  for (const int layer : {50, 100, 300, 500, 1400}) picture.DrawLayer(layer);
  EXPECT_FALSE(picture.Ask({100, 0}).IsFound());

  Rescan();
  picture.DrawLayer(300);
  EXPECT_EQ(picture.At({}), tDisplay::LogicalPixel(kColourNoMap));
}

TEST_F(MapDrawing, AnotherCardsTilesAreNotTakenForTheOldOnes) {
  Load({Map()});
  const tPixel before = tPicture(ViewOf({500, 1500}, 2)).At({750, 1500});
  std::string bytes = Map().Bytes();
  bytes.replace(bytes.find("##\x9D\x9D"), 4, "####");
  Reset();
  PutFile("0.at5", bytes);
  Rescan();
  EXPECT_NE(tPicture(ViewOf({500, 1500}, 2)).At({750, 1500}), before);
}

TEST_F(MapDrawing, GridsThatHoldEachOtherOrHaveNoSizeAreLeftAlone) {
  const tMercatorRect place{-100, -100, 100, 100};
  tTestMap map = Square("deep", place, kRed);
  map.definitions.push_back({"", 4});
  for (int depth = 1; depth <= 9; ++depth) {
    Load({map});
    EXPECT_EQ(tPicture(ViewOf({}, 1)).ColourAt(0, 0) == kRed, depth <= 8) << depth;
    map.sections[0].grid = GridOf(place, 1, {{{1, map.sections[0].grid}}});
  }
  map.sections[0].grid = GridOf({}, 1, {{{0, tBytes().Text("").Packed(0)}}});
  Load({map});
  EXPECT_EQ(tPicture(ViewOf({}, 1)).Count(kRed), 0);
}

TEST_F(MapDrawing, BlocksThatClaimTheSameBytesAgainAndAgainEndSoon) {
  constexpr int kSide = 20, kBytes = 50'000;
  tTestMap map = Square("torn", {-100, -100, 100, 100}, kRed);
  tBytes& grid = map.sections[0].grid;
  grid = tBytes().U32(-100, -100, 200 / kSide, 200 / kSide).U16(kSide, kSide).Packed(kSide * kSide);
  const tBytes header = tBytes().Packed(1).Packed(0, 0, kBytes);
  for (int i = 0; i < kSide * kSide; ++i) grid.Packed(0, header.size());
  grid.Add(header).Add(std::string(kBytes, 0));
  Load({map});
  tPicture(ViewOf({}, 1), false).DrawLayer(kPrepareViewLayer);
  const auto& selection = MapDatabase().Slot(0).maps->selection;
  ASSERT_EQ(selection.size(), 1u);
  EXPECT_GT(selection[0].blocks.size(), 0u);
  EXPECT_LT(selection[0].blocks.size(), 50u);
}

TEST_F(MapDrawing, ChartsTakeOverTheViewsOfThoseWhoChoseThem) {
  struct : tVectorCharts {
    bool TakeOverView(tMapDrawJob& job) override { return job.view.rotation == 0; }
    void DrawLayer(tMapDrawJob& job) override { layers.push_back(job.Layer()); }
    tCursorAnswer ObjectAtCursor(const tCursorQuery&) override { return {{}, {}, "buoy", {}}; }
    std::vector<int> layers;
  } charts;
  SetVectorCharts(&charts);
  Load({Map()});
  EXPECT_GT(tPicture(ViewOf({}, 1)).Count(kRoad), 0);
  ChangeMapData([](tMapData& data) { data.source = kVectorCharts; });
  const tPicture picture(ViewOf({}, 1));
  EXPECT_EQ(picture.Count(kRoad), 0);
  EXPECT_THAT(charts.layers, ElementsAre(277, 398, 900, 901, 902));
  EXPECT_EQ(picture.Ask({}).name, "buoy");
  EXPECT_GT(tPicture(ViewOf({}, 1, 90)).Count(kRoad), 0) << "no chart there";
  SetVectorCharts(nullptr);
}

TEST_F(MapDrawing, TheGaugeOfATideFillsBetweenLowAndHighWater) {
  const struct {
    tTideGauge gauge;
    int rows;
  } cases[] = {{{1, 2, 0}, 12}, {{-1, 2, 0}, 0}, {{9, 2, 0}, 22}, {{1, 1, 1}, 0}, {{1, 2, {}}, 0}};
  for (auto [gauge, due] : cases) {
    for (const auto& [isFalling, colour] : {std::pair{false, kLightBlue}, {true, kLightRed}}) {
      const tPicture picture(ViewOf({}, 1), false);
      tCanvas canvas;
      canvas.Attach(picture.surface);
      gauge.isFalling = isFalling;
      EXPECT_TRUE(DrawTideGauge(canvas, {100, 100}, gauge));
      int rows = 0;
      while (picture.Pixels().Row(111 - rows)[93] == tDisplay::PalettePixel(colour)) ++rows;
      EXPECT_EQ(rows, due);
    }
  }
}

TEST_F(MapDrawing, TheArrowOfACurrentPointsWhereItFlows) {
  for (const int rotation : {0, 60}) {
    const tPicture picture(ViewOf({}, 1, rotation), false);
    const tPixel paper = picture.Pixels().Row(0)[0];
    tCanvas canvas;
    canvas.Attach(picture.surface);
    DrawCurrentArrow(canvas, picture.view, {400, 300}, {2, 120});
    const auto isInked = [&](double degrees) {
      const tMercatorPoint tip(RoundToInt32(31 * std::cos(degrees * kRadiansPerDegree)),
                               RoundToInt32(31 * std::sin(degrees * kRadiansPerDegree)));
      return picture.At(tip) != paper;
    };
    EXPECT_TRUE(isInked(120)) << rotation;
    for (const int beside : {60, 180, 300}) EXPECT_FALSE(isInked(beside)) << rotation;
  }
}

namespace {

std::vector<tPixel> Filled(const std::vector<tPlanePoint>& ring, bool isClipped) {
  const tViewTransform view({}, {29, 39}, {40, 30}, 0, {});
  tCanvas canvas;
  canvas.Attach(tGraphics::CreateSurface({40, 30}));
  canvas.SetColor(kSlotFill, kWhite);
  canvas.BeginPolygon();
  if (isClipped) {
    tRingClipper clipper(canvas, view, ring[0], false);
    for (const tPlanePoint point : ring) clipper.Add(point);
    clipper.Close();
  } else {
    for (const tPlanePoint point : ring) canvas.AddPolygonPoint(point.x, point.y);
  }
  canvas.FillPolygon();
  const tPixmap& pixels = tDrawState::Of(canvas.GetSurface())->pixmap;
  return {pixels.Row(0), pixels.Row(30)};
}

}  // namespace

TEST(RingClipper, FillsWhatTheWholeRingWould) {
  std::mt19937 random(5);
  for (int i = 0; i < 2000; ++i) {
    std::vector<tPlanePoint> ring(3 + random() % 12);
    for (tPlanePoint& point : ring) point = {int(random() % 300) - 130, int(random() % 300) - 135};
    ring[random() % ring.size()] = {20, 15};
    ASSERT_EQ(Filled(ring, true), Filled(ring, false)) << i;
  }
}

TEST(RingClipper, ARingAllRoundTheScreenFillsItOnlyClockwise) {
  std::vector<tPlanePoint> ring = {{-500, 10}, {20, -500}, {500, 10}, {20, 500}};
  EXPECT_THAT(Filled(ring, true), testing::Each(tDisplay::PalettePixel(kWhite)));
  std::ranges::reverse(ring);
  EXPECT_THAT(Filled(ring, true), testing::Each(tDisplay::PalettePixel(kBlack)));
}
