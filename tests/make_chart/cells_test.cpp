// Cells that are unlike the real two. Places are in thousandths of a degree from 50 N 0 E.

#include <fstream>

#include "made_chart.h"
#include "map/chart_engine/legacy/paint_tile.h"
#include "map/chart_engine/legacy/tile.h"
#include "map/chart_engine/query/object_query.h"
#include "map/chart_engine/query/picker.h"
#include "map/chart_engine/util/depth.h"

using namespace chart;

namespace {

std::string At(double east, double north) {
  char text[64];
  std::snprintf(text, sizeof text, "[%.7f,%.7f]", east / 1000, 50 + north / 1000);
  return text;
}

chartmaker::tPoint Place(double east, double north) {
  return chartmaker::PlaceOf(50 + north / 1000, east / 1000);
}

std::string Shape(const std::string& type, const std::string& coordinates) {
  return R"({"type":")" + type + R"(","coordinates":)" + coordinates + "}";
}

std::string Polygon(std::initializer_list<std::pair<double, double>> corners) {
  std::string ring = "[[";
  for (const auto& [east, north] : corners) ring += At(east, north) + ",";
  return Shape("Polygon", ring + At(corners.begin()->first, corners.begin()->second) + "]]");
}

std::string Box(double west, double south, double east, double north) {
  return Polygon({{west, south}, {east, south}, {east, north}, {west, north}});
}

std::string Feature(const std::string& kind, const std::string& shape, std::string more = "") {
  if (!more.empty()) more.insert(0, ",");
  return R"({"properties":{"class":")" + kind + '"' + more + R"(},"geometry":)" + shape + "}\n";
}

/** A cell that is all water of 3 to 5 metres. */
std::string Water(const std::string& outline = Box(0, 0, 40, 30)) {
  return Feature("M_COVR", outline, R"("CATCOV":1)") +
         Feature("DEPARE", outline, R"("DRVAL1":3,"DRVAL2":5)");
}

chartmaker::tChart Read(std::initializer_list<std::string> cells) {
  std::vector<std::string> paths;
  for (const std::string& lines : cells) {
    paths.push_back(testing::TempDir() + "cell-" + std::to_string(getpid()) + "-" +
                    std::to_string(paths.size()) + ".geojsonl");
    std::ofstream(paths.back()) << lines;
  }
  chartmaker::tChart chart = chartmaker::ReadChart(paths);
  for (const std::string& path : paths) std::filesystem::remove(path);
  return chart;
}

/** Of the first map, round a place. */
struct tLook : tPicture {
  static constexpr tPoint kSize{200, 200}, kMiddle{100, 100};

  tLook(const tMadeChart& made, double east, double north)
      : tPicture(*made.nv2, 0, 0, Place(east, north), kSize) {
    Paint(PaintMap);
  }
  int Count(uint8_t colour) const {
    int count = 0;
    for (int y = 0; y < kSize.y; ++y) count += std::ranges::count(surface.Row(y), colour);
    return count;
  }
  std::string Cursor() const {
    std::string names;
    for (const tFeatureInfo& info : QueryObjects(file, Lens(), {.metres = viewport.centre}))
      names += "|" + info.name;
    return names;
  }
};

/** The soundings and names round a place of a legacy chart. */
std::vector<std::string> LegacyTexts(const tMadeChart& made, double east, double north) {
  const tLens lens = tPicture(*made.legacy, 0, 0, Place(east, north), {900, 900}).Lens();
  tPace pace(made.legacy->Bytes().Size());
  std::vector<std::string> texts;
  for (const tTileLabel& label : tTile(made.legacy->Bytes(), lens, pace).Labels(tTile::kTexts))
    texts.push_back(label.text);
  return texts;
}

TEST(OtherCells, KeepTheirWaterInSight) {
  const std::string box = Box(10, 10, 30, 20),
                    town = Feature("LNDARE", box) + Feature("BUAARE", box);
  const struct {
    std::string features;
    tColour colour;
  } cases[] = {{Feature("TUNNEL", box), kMiddling},
               {Feature("HRBFAC", box), kMiddling},
               {Feature("FRPARE", box), kMiddling},
               {Feature("LOCMAG", box), kMiddling},
               {Feature("DAMCON", box), kGrey},
               {Feature("DOCARE", box) + town, kBrightBlue},
               {Feature("CANALS", box) + town, kBrightBlue},
               {Feature("BUISGL", box) + town, kBlack},
               {Feature("BRIDGE", box) + Feature("CANALS", box), kGrey}};
  for (const auto& c : cases) {
    const tMadeChart made(Read({Water() + c.features}));
    const tLook look(made, 20, 15);
    EXPECT_EQ(look.surface.At(tLook::kMiddle), c.colour) << c.features;
    EXPECT_NE(look.Cursor(), "|Depth area") << c.features;
  }
}

TEST(OtherCells, ThatInterlockFillEachOthersCorners) {
  const std::string lower = Water(Polygon({{0, 0}, {40, 0}, {0, 30}}));
  const std::string upper =
      Water(Polygon({{40, 0}, {40, 30}, {0, 30}})) + Feature("BOYLAT", Shape("Point", At(30, 24)));
  const tMadeChart both(Read({lower, upper})), alone(Read({lower}));
  EXPECT_EQ(tLook(both, 30, 24).Cursor(), "|Buoy, lateral|Depth area");
  EXPECT_EQ(tLook(both, 10, 6).Cursor(), "|Depth area");

  const tLook corner(alone, 30, 24);
  EXPECT_EQ(corner.Cursor(), "|Unsurveyed area");
  EXPECT_GT(corner.Count(kGrey), 1000);
  // Also for who hides the contours.
  const auto countLines = [&](double east, double north) {
    tPicture picture(*alone.legacy, 0, 0, Place(east, north), tLook::kSize);
    picture.Paint(PaintTileLand);
    int count = 0;
    for (int y = 0; y < tLook::kSize.y; ++y)
      count += std::ranges::count(picture.surface.Row(y), kTileInk);
    return count;
  };
  EXPECT_GT(countLines(30, 24), 100);
  EXPECT_EQ(countLines(10, 6), 0);
}

TEST(OtherCells, KeepDangersThatAreThinnerThanAUnit) {
  const tMadeChart made(Read({Water() + Feature("LNDARE", Box(10, 10, 10.01, 10.005)) +
                              Feature("SLCONS", Box(20, 10, 30, 10.001))}));
  EXPECT_EQ(tLook(made, 10, 10).Cursor(), "|Land area|Depth area");
  EXPECT_GT(tLook(made, 25, 10).Count(kPierLine), 150);
}

std::string Line(std::initializer_list<std::pair<double, double>> places) {
  std::string list;
  for (const auto& [east, north] : places) list += (list.empty() ? "[" : ",") + At(east, north);
  return Shape("LineString", list + "]");
}

TEST(OtherCells, TellOnALegacyChartOfAllThatABoatCanHit) {
  const std::string place = Shape("Point", At(20, 15)), box = Box(18, 13, 22, 17);
  const std::string light = Feature("LIGHTS", place, R"("LITCHR":4)");
  const struct {
    std::string features, mark;
  } cases[] = {
      {Feature("PILPNT", place), "! PILE"},
      {Feature("OFSPLF", place), "! PLATFORM"},
      {Feature("MORFAC", place, R"("CATMOR":1)"), "! DOLPHIN"},
      {Feature("MORFAC", place, R"("CATMOR":7)"), "MB"},
      {Feature("LNDMRK", place, R"("CATLMK":["19"])"), "! WIND TURBINE"},
      {Feature("MARCUL", box, R"("VALSOU":0.6)"), "! MARINE FARM, DEPTH 0.6m"},
      {Feature("CBLOHD", Line({{10, 15}, {30, 15}}), R"("VERCLR":12,"VERCSA":10.4)"),
       "! CABLE, CLEARANCE 10.4m"},
      {Feature("CBLOHD", Line({{10, 15}, {30, 15}})) + Feature("LNDARE", Box(0, 0, 40, 10)),
       "! CABLE"},
      {Feature("CBLOHD", Line({{10, 15}, {30, 15}})) + Feature("LNDARE", Box(0, 20, 40, 30)),
       "! CABLE"},
      {Feature("LNDARE", Box(0, 0, 10, 30)) + Feature("PIPOHD", Line({{0, 15}, {9, 15}, {30, 15}})),
       "! PIPE"},
      {Feature("BRIDGE", box, R"("VERCCL":3)"), "! BRIDGE, CLEARANCE 3.0m"},
      // These are seen or need no words.
      {Feature("SLCONS", box), ""},
      {Feature("PYLONS", place) + Feature("LNDARE", box), ""},
      {Feature("PILPNT", place) + light, "Q W"}};
  for (const auto& c : cases) {
    const tMadeChart made(Read({Water() + c.features}));
    const tPicture picture(*made.legacy, 0, 0, Place(20, 15), {200, 200});
    const tLens lens = picture.Lens();
    tPace pace(picture.file.Bytes().Size());
    std::string marks;
    for (const tTileLabel& label : tTile(picture.file.Bytes(), lens, pace).Labels(tTile::kAids))
      marks += label.text;
    EXPECT_EQ(marks, c.mark) << c.features;
  }
}

TEST(OtherCells, ShowTheEdgesAndDepthsOfDangersOnALegacyChart) {
  const std::string box = Box(10, 10, 30, 20);
  const struct {
    std::string feature;
    bool hasEdge;
  } cases[] = {{Feature("OBSTRN", box, R"("VALSOU":1.2)"), true},
               {Feature("DRGARE", box, R"("DRVAL1":1.2)"), false}};
  for (const auto& c : cases) {
    const tMadeChart made(Read({Water() + c.feature}));
    tPicture picture(*made.legacy, 0, 0, Place(10, 15), {200, 200});
    // As for who hides the contours.
    picture.Paint(PaintTileLand);
    int ink = 0;
    for (int y = 0; y < 200; ++y) ink += std::ranges::count(picture.surface.Row(y), kTileInk);
    EXPECT_EQ(ink > 80, c.hasEdge) << c.feature;
    EXPECT_TRUE(std::ranges::count(LegacyTexts(made, 20, 15), "1.2")) << c.feature;
  }
}

TEST(OtherCells, TellTheLeastDepthOfADangerAmongDeeperSoundings) {
  for (const bool isDeeper : {true, false}) {
    const std::string sounding = "[[0.0201,50.0151," + std::string(isDeeper ? "4" : "0.9") + "]]";
    const tMadeChart made(
        Read({Water() + Feature("OBSTRN", Box(19, 14, 21, 16), R"("VALSOU":1.2)") +
              Feature("SOUNDG", Shape("MultiPoint", sounding))}));
    EXPECT_EQ(LegacyTexts(made, 20, 15), std::vector<std::string>{isDeeper ? "1.2" : "0.9"});
  }
}

TEST(OtherCells, AreToldWhatALegacyChartLeavesOut) {
  const std::string box = Box(10, 10, 30, 20), place = Shape("Point", At(5, 5));
  const auto chart = Read({Water() + Feature("RESARE", box) + Feature("OBSTRN", box) +
                           Feature("FOGSIG", place) + Feature("SEAARE", box, R"("OBJNAM":"Bay")")});
  EXPECT_EQ(chartmaker::LeftOutOfLegacy(chart.maps[0]),
            (std::set<std::string>{"FOGSIG", "RESARE"}));
}

TEST(OtherCells, ShowWhatClosesARiver) {
  const std::string river =
      Feature("LNDARE", Box(0, 0, 40, 30)) + Feature("RIVERS", Box(0, 10, 40, 20));
  const std::string line = Line({{20, 10}, {20, 20}});
  for (const char* kind : {"DAMCON", "GATCON", "WATFAL", "RAPIDS"}) {
    const tMadeChart made(Read({Water() + river + Feature(kind, line)}));
    EXPECT_LT(tLook(made, 20, 15).Count(kBrightBlue), 200 * 200 - 60) << kind;
  }
}

TEST(OtherCells, ShowASmallWreckByItsSymbol) {
  // Of 20 and of 200 metres: the larger one turns into a symbol farther off.
  for (const double size : {0.28, 2.8}) {
    const tMadeChart made(Read(
        {Water(Box(0, 0, 120, 90)) + Feature("WRECKS", Box(20, 15, 20 + size, 15 + size / 1.5))}));
    const int top = made.nv2->Maps()[0].HighestZoom() - tMap::kNativeZoom;
    ASSERT_GT(top, 2);
    for (const int level : {0, top}) {
      tPicture picture(*made.nv2, 0, level, Place(20 + size / 2, 15 + size / 3), {60, 60});
      picture.ShowOnly({tGroup::Wrecks}, tShape::Point);
      picture.Paint(PaintMap);
      int symbol = 0;
      for (int y = 0; y < 60; ++y)
        symbol += 60 - std::ranges::count(picture.surface.Row(y), kWhite);
      EXPECT_EQ(symbol > 20, size < 1 || level == top) << size << ' ' << level;
    }
  }
}

TEST(OtherCells, HaveTheirCoastInPlaceAlongAStrip) {
  const tMadeChart made(Read({Water(Box(0, 0, 900, 20)) + Feature("LNDARE", Box(0, 0, 333, 20))}));
  const tLook coast(made, 333, 10);
  const double metresOff =
      (coast.Count(kLand) / tLook::kSize.y - tLook::kMiddle.x) * coast.viewport.metresPerPixelX;
  EXPECT_LE(std::abs(metresOff), 6);
}

TEST(OtherCells, HaveNoNameThatPassesForASounding) {
  const tMadeChart made(Read({Water() + Feature("ACHARE", Box(9, 9, 30, 20), R"("OBJNAM":"12")")}));
  const auto texts = LegacyTexts(made, 20, 15);
  ASSERT_EQ(texts.size(), 1u);
  EXPECT_FALSE(ParseSounding(texts[0], tUnit::Metres));
}

TEST(OtherCells, HaveNoPartWithoutMarksAmongTheHundredThatShow) {
  std::string cell = Water();
  for (int i = 0; i < 120; ++i) {
    const std::string place = Shape("Point", At(1 + i / 10, 1 + i % 10));
    cell += Feature("UWTROC", place) + Feature("BOYLAT", place, R"("COLOUR":["3"])");
  }
  const tMadeChart made(Read({cell + Feature("UWTROC", Shape("Point", At(38, 28)))}));
  const tPicture picture(*made.legacy, 0, 0, Place(20, 15), {800, 600});
  const tLens lens = picture.Lens();
  tPace pace(picture.file.Bytes().Size());
  const auto labels = tTile(picture.file.Bytes(), lens, pace).Labels(tTile::kAids);
  ASSERT_EQ(labels.size(), 241u);
  const auto lonely = std::ranges::max_element(labels, {}, [](auto& label) { return label.at.x; });
  EXPECT_LT(lonely - labels.begin(), 100);
}

TEST(OtherCells, TellAllThatLiesAtAPlaceToTheEnd) {
  constexpr size_t kZones = 45;
  const std::string note = std::string(150, 'a') + " for vessels";
  std::string cell = Water();
  for (size_t i = 0; i < kZones; ++i)
    cell += Feature("RESARE", Box(10, 10, 30, 20), R"("INFORM":")" + note + '"');
  const tMadeChart made(Read({cell}));
  const tLook look(made, 20, 15);
  const auto found = QueryObjects(look.file, look.Lens(), {.metres = look.viewport.centre});
  ASSERT_EQ(found.size(), kZones + 1);
  EXPECT_EQ(found[kZones - 1].lines.at(0).text, note);
}

TEST(OtherCells, MayHaveEmptyMixedAndUnknownFeatures) {
  const std::string mixed = R"({"type":"GeometryCollection","geometries":[)" + Box(10, 10, 30, 20) +
                            "," + Shape("LineString", "[]") + "]}";
  const tMadeChart made(Read({Water() + Feature("LNDARE", mixed) + Feature("NEWOBJ", mixed) +
                              Feature("SEAARE", Shape("Polygon", "[[]]"), R"("OBJNAM":"Void")") +
                              Feature("SOUNDG", Shape("Point", At(5, 5)), R"("DEPTH":4.2)")}));
  EXPECT_EQ(tLook(made, 20, 15).surface.At(tLook::kMiddle), kLand);
  EXPECT_EQ(made.source.maps[0].soundings.at(0).metres, 4.2);
  EXPECT_EQ(made.source.maps[0].leftOut, std::set<std::string>{"NEWOBJ"});
}

TEST(OtherCells, ShowSectorsOfAnyWidth) {
  const struct {
    const char* limits;
    int radius;
  } cases[] = {{R"("SECTR1":80,"SECTR2":100)", 60},
               {R"("SECTR1":10.2,"SECTR2":10)", 60},
               {R"("SECTR1":0,"SECTR2":360)", 30}};
  for (const auto& c : cases) {
    const tMadeChart made(Read({Water() + Feature("LIGHTS", Shape("Point", At(20, 15)),
                                                  std::string(R"("COLOUR":["3"],)") + c.limits)}));
    // Whoever sees it in the east lies west of it.
    EXPECT_EQ(tLook(made, 20, 15).surface.At(tLook::kMiddle - tPoint{c.radius, 0}), kRed)
        << c.limits;
    // With the chart's west at the bottom.
    tPicture turned(*made.nv2, 0, 0, Place(20, 15), tLook::kSize, 90);
    turned.Paint(PaintMap);
    EXPECT_EQ(turned.surface.At(tLook::kMiddle - tPoint{0, c.radius}), kRed) << c.limits;
  }
}

TEST(ChartEngine, TellsItsBandsGridNamesAndRoughPicks) {
  const tMadeChart made(Read(
      {Water() + Feature("DEPARE", Polygon({{0, 0}, {9, 0}, {0, 9}}), R"("DRVAL1":1,"DRVAL2":3)") +
       Feature("LIGHTS", Shape("Point", At(8, 8)), R"("LITCHR":4)")}));
  tLook look(made, 8, 8);
  const tLens lens = look.Lens();
  tPace pace(look.file.Bytes().Size());
  EXPECT_EQ(LastDepthBands(ReadLayers(look.file.Bytes(), lens, pace)), (std::vector{10, 30}));

  const tChartView::tGrid grid = look.view.Grid();
  EXPECT_EQ(grid.step, 0.2);
  EXPECT_NEAR(grid.latitude, 50.008 * 60, grid.step);

  std::vector<tNameLabel> names;
  PaintMap({look.file, lens, look.options, look.surface, pace, &names});
  ASSERT_EQ(names.size(), 1u);
  EXPECT_EQ(names[0].name, "Q");
  EXPECT_EQ(names[0].at, tLook::kMiddle);

  tPicker picker(look.file.Bytes(), lens, pace);
  const auto rough = picker.Pick(tShape::Area, look.viewport.centre, {.rough = true});
  ASSERT_EQ(rough.size(), 1u);
  EXPECT_EQ(rough[0].distance, 0);
}

}  // namespace
