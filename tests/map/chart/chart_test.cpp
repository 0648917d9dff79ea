#include <gtest/gtest.h>

#include "chart_rig.h"
#include "core/unit_settings.h"
#include "graphics/display.h"
#include "make_chart/make_chart.h"
#include "map/chart/aid_labels.h"
#include "map/chart/chart_colours.h"
#include "map/chart/open_chart.h"
#include "map/chart_engine/hand_chart.h"
#include "map/chart_engine/surface/lettering.h"
#include "map/chart_engine/symbols/aid.h"

namespace {

tMercatorPoint Unit(int u, int v) { return FromChart({4 * u, 4 * v}); }
tPixel Colour(chart::tColour colour) { return tDisplay::PalettePixel(kChartColours + int{colour}); }

class HandChart : public testing::Test, public tChartRig {
 protected:
  HandChart() {
    WriteFile("Hand.nv2", hand_chart::Nv2());
    WriteFile("Nv2.nav", hand_chart::Legacy());
    EXPECT_TRUE(InsertCard("Hand.nv2 Nv2.nav"));
  }
  void Use(const char* name) {
    Choose(name);
    VectorCharts().ReloadCharts();
  }
};

TEST(ChartViewport, LiesOnTheMapWithinAPixel) {
  const chart::tMap map = *chart::tMap::Make({{0, 0}, {9, 9}}, {512, 512}, 0);
  for (const double latitude : {-55.0, 39.0, 70.0}) {
    for (const int half : {2000, 30000}) {
      const tMercatorPoint c(tLatLon::Degrees(latitude, 179.9));
      const tViewTransform view({c.y - half * 3 / 4, c.x - half},
                                {c.y + half * 3 / 4, tMercatorPoint::Wrapped(c.x + half)},
                                {800, 600}, static_cast<int>(latitude), {c.y - half / 2, c.x});
      const chart::tLens lens({map, 12, {}, {}}, ViewportOf(view, {800, 600}).value());
      for (const tScreenPoint pixel : {tScreenPoint{0, 0}, {799, 0}, {400, 599}}) {
        const chart::tPoint at = lens.FromMetres(*ToChart(view.ScreenToWorld(pixel)));
        EXPECT_NEAR(at.x, pixel.x, 1) << latitude << ' ' << half;
        EXPECT_NEAR(599 - at.y, pixel.y, 1) << latitude << ' ' << half;
      }
    }
  }
}

TEST_F(HandChart, IsDrawnAtAnyRangeAndSaysWhenItIsMagnified) {
  Use("Hand.nv2");
  for (const double metres : {1.3, 3.3, 5.0}) {
    ASSERT_TRUE(Draw(Unit(260, 260), metres, 35));
    EXPECT_EQ(PixelAt(Unit(297, 297)), Colour(chart::kLand));
    EXPECT_EQ(PixelAt(Unit(303, 297)), Colour(chart::kMiddling));
    EXPECT_EQ(flags == kOverZoomed, metres < 2);
  }
  // A boat beside the chart sees what lies ahead.
  ASSERT_TRUE(Draw(Unit(-50, 260), 4));
  EXPECT_EQ(PixelAt(Unit(297, 297)), Colour(chart::kLand));
  EXPECT_EQ(PixelAt(Unit(-5, 260)), tDisplay::LogicalPixel(kColourNoMap));
  EXPECT_FALSE(Draw(Unit(-1000, 260), 4));
  EXPECT_FALSE(Draw(Unit(260, 260), 40));
}

TEST_F(HandChart, IsColouredDownToTheUsersContour) {
  Use("Hand.nv2");
  const auto colour = [&](int safetyContour) {
    tMapData mapData = kMapData.Load();
    mapData.safetyContour = safetyContour;
    kMapData.Save(mapData);
    EXPECT_TRUE(Draw(Unit(260, 260), 3.3));
    return PixelAt(Unit(303, 297));
  };
  constexpr int kFiveMetres = 0, kTenMetres = 1;
  EXPECT_NE(colour(kFiveMetres), colour(kTenMetres));
}

TEST_F(HandChart, HasSoundingsWithoutContours) {
  Use("Hand.nv2");
  const auto picture = [&](const char* hidden) {
    tDataStorageProxy()->SetLayerVisible(kChartLayerGroup, hidden, false);
    EXPECT_TRUE(Draw(Unit(400, 400), 4));
    return std::vector<tPixel>(Picture().Row(0), Picture().Row(kSize.height));
  };
  const std::vector<tPixel> withSoundings = picture("Depth Contours");
  EXPECT_NE(withSoundings, picture("Spot Soundings"));
}

TEST_F(HandChart, AnswersAtTheCursor) {
  Use("Hand.nv2");
  Draw(Unit(400, 400), 4);
  const tCursorAnswer water = Ask(Unit(400, 600));
  EXPECT_EQ(water.name, "Depth area\n6.56 Feet - 16.40 Feet");
  EXPECT_EQ(water.kind, tMapObjectKind::ChartTitle);
  kUnitSettings.Save({.depth = tDepthUnit::Fathoms});
  Draw(Unit(400, 400), 4);
  EXPECT_EQ(Ask(Unit(400, 600)).name, "Depth area\n1.09 Fathoms - 2.73 Fathoms");
  kUnitSettings.Save({});

  const tCursorAnswer buoy = Ask(Unit(500, 500));
  EXPECT_EQ(buoy.name, "Buoy, lateral...");
  const tChartDetails features = VectorCharts().PointObjects(buoy.object).value();
  ASSERT_EQ(features.groups.size(), 3u);
  EXPECT_EQ(features.groups[0].lines.at(2), "R 4");

  const tCursorAnswer port = Ask(Unit(260 + 12, 240 + 12));
  EXPECT_EQ(port.name, "Haven");
  EXPECT_EQ(VectorCharts().ObjectDetails(port.object).value().groups.at(0).lines.size(), 2u);
  Use("Nv2.nav");
  EXPECT_FALSE(VectorCharts().ObjectDetails(port.object));
}

TEST_F(HandChart, OfTheLegacyKindHasLandAndAidsAtEveryRange) {
  Use("Nv2.nav");
  ASSERT_TRUE(Draw(Unit(330, 330), 4, 200));
  const tPixel water = PixelAt(Unit(300, 300));
  EXPECT_NE(PixelAt(Unit(190, 190)), water);
  EXPECT_EQ(Ask(Unit(505, 500)).name, "R 4");

  // Magnified, with the island's only seeds far below the picture.
  ASSERT_TRUE(Draw(Unit(190, 265), 1));
  EXPECT_EQ(flags, kOverZoomed);
  EXPECT_NE(PixelAt(Unit(190, 197)), water);
  EXPECT_EQ(PixelAt(Unit(190, 203)), water);
  ASSERT_TRUE(Draw(Unit(490, 490), 1));
  EXPECT_EQ(Ask(Unit(500, 500)).name, "R 4");
}

TEST_F(HandChart, HasLightInkOnDarkPaperAtNight) {
  const auto light = [](tPixel pixel) { return pixel >> 10; };  // its red
  tDisplay::SetMode(kNightMode);
  for (const char* name : {"Hand.nv2", "Nv2.nav"}) {
    Use(name);
    EXPECT_TRUE(Draw(Unit(200, 200), 4));
    const int beyond = light(PixelAt(Unit(-50, 200)));
    EXPECT_TRUE(0 < beyond && beyond < 8) << name << beyond;  // deep water is black
    EXPECT_GT(light(std::ranges::max(std::span(Picture().Row(300), kSize.width))), 22) << name;
  }
  tDisplay::SetMode(kDayMode);
}

TEST(ChartColours, TellMarksLightsAndPiersApartAtNight) {
  constexpr chart::tPoint kSize{200, 64};
  const tSharedHandle canvas = tGraphics::CreateSurface({kSize.x, kSize.y});
  const tPixmap& picture = tDrawState::Of(canvas)->pixmap;
  chart::tSurface surface(kSize);
  const auto differ = [&](chart::tPoint a, chart::tPoint b) {
    const tPixel first = picture.Row(kSize.y - 1 - a.y)[a.x],
                 second = picture.Row(kSize.y - 1 - b.y)[b.x];
    int most = 0;
    for (const int shift : {0, 5, 10})
      most = std::max(most, std::abs((first >> shift & 31) - (second >> shift & 31)));
    return most > 10;
  };
  // An east cardinal mark is black, yellow and black; the lights are white, red and green.
  constexpr chart::tPoint kMark{20, 30}, kLights[] = {{60, 30}, {100, 30}, {140, 30}};
  const chart::tAid east{.objectClass = chart::tClass::CardinalBuoy, .colours = "BYB"};
  DrawSymbol(surface, kMark, *AidSymbol(east, {}));
  for (int i = 0; i < 3; ++i) {
    const chart::tAid light{.objectClass = chart::tClass::Light,
                            .colours = std::string(1, "WRG"[i])};
    DrawSymbol(surface, kLights[i], LightSymbol(light, 0, true, {}));
  }
  constexpr chart::tPoint kPier{180, 30}, kWater{185, 30}, kShallowWater{190, 30};
  surface.Plot(kPier, chart::kPierLine);
  surface.Plot(kWater, chart::kMiddling);
  surface.Plot(kShallowWater, chart::kShallow);
  tDisplay::SetMode(kNightMode);
  LoadChartColours(chart::tFormat::Nv2);
  CopyChartToPicture(surface, 0, chart::tFormat::Nv2, picture);
  const auto band = [&](int up) { return kMark + chart::tPoint{0, up}; };
  EXPECT_TRUE(differ(band(12), band(7)) && differ(band(7), band(3)));
  EXPECT_FALSE(differ(band(12), band(3)));
  constexpr chart::tPoint kInFlare{7, -5};
  for (int i = 0; i < 3; ++i)
    EXPECT_TRUE(differ(kLights[i] + kInFlare, kLights[(i + 1) % 3] + kInFlare)) << i;
  EXPECT_TRUE(differ(kPier, kWater) && differ(kPier, kShallowWater));
  tDisplay::SetMode(kDayMode);
}

TEST_F(HandChart, OutlivesItsCard) {
  for (const char* name : {"Hand.nv2", "Nv2.nav"}) {
    Use(name);
    PullCard();
    Draw(Unit(330, 330), 4);
    Ask(Unit(500, 500));
    VectorCharts().ReloadCharts();
    EXPECT_FALSE(Draw(Unit(330, 330), 4)) << name;
    ASSERT_TRUE(InsertCard("Hand.nv2 Nv2.nav"));
    EXPECT_TRUE(Draw(Unit(330, 330), 4) && Ask(Unit(500, 500)).IsFound()) << name;
  }
}

/** In thousandths of a degree from 50 N 0 E. */
std::string At(double east, double up) {
  return "[" + std::to_string(east / 1000) + "," + std::to_string(50 + up / 1000) + "]";
}
std::string PointFeature(const char* kind, double east, double up, const char* attributes = "") {
  return std::string(R"({"properties":{"class":")") + kind + "\"" + attributes +
         R"(},"geometry":{"type":"Point","coordinates":)" + At(east, up) + "}}\n";
}

std::string AreaFeature(const std::string& properties, double west, double south, double east,
                        double north) {
  return R"({"properties":{)" + properties + R"(},"geometry":{"type":"Polygon","coordinates":[[)" +
         At(west, south) + "," + At(east, south) + "," + At(east, north) + "," + At(west, north) +
         "," + At(west, south) + "]]}}\n";
}

/** A cell of shallow water, and more features. */
void WriteCell(const char* name, int scale, int south, int north, const std::string& more = "") {
  std::ofstream(tChartRig::Folder() + "/" + name)
      << AreaFeature(
             R"("class":"DEPARE","DRVAL1":1,"DRVAL2":4,"DSPM_CSCL":)" + std::to_string(scale), 0,
             south, 40, north)
      << more;
}

TEST_F(HandChart, HasNoBareStripBetweenFineMaps) {
  WriteCell("coast", 50000, -20, 40);
  WriteCell("south", 10000, 0, 10);
  WriteCell("north", 10000, 11, 30);
  const chartmaker::tChart chart =
      chartmaker::ReadChart({Folder() + "/coast", Folder() + "/south", Folder() + "/north"});
  const tMercatorPoint strip(tLatLon::Degrees(50.0105, 0.02));
  const tMercatorPoint south(tLatLon::Degrees(50.009, 0.02));
  for (const char* name : {"Strip.nv2", "Strip.nav"}) {
    chartmaker::SaveChart(chart, Folder() + "/" + name);
    ASSERT_TRUE(InsertCard(name));
    Use(name);
    ASSERT_TRUE(Draw(south, 3));
    EXPECT_EQ(PixelAt(strip), PixelAt(south)) << name;
  }
}

TEST_F(HandChart, ShowsTheHarbourBesideAMagnifiedMap) {
  WriteCell("coast", 50000, -20, 40);
  WriteCell("harbour", 5000, 0, 10, PointFeature("WRECKS", 20, 1, R"(,"CATWRK":2,"VALSOU":2)"));
  const chartmaker::tChart chart =
      chartmaker::ReadChart({Folder() + "/coast", Folder() + "/harbour"});
  for (const char* name : {"Harbour.nv2", "Harbour.nav"}) {
    chartmaker::SaveChart(chart, Folder() + "/" + name);
    ASSERT_TRUE(InsertCard(name));
    Use(name);
    ASSERT_TRUE(Draw(tMercatorPoint(tLatLon::Degrees(49.9995, 0.02)), 1));
    EXPECT_EQ(flags, kOverZoomed);
    const tString wreck = Ask(tMercatorPoint(tLatLon::Degrees(50.001, 0.02))).name;
    EXPECT_EQ(wreck, name == std::string_view("Harbour.nv2") ? "Wreck\n6.56 Feet..."
                                                             : "! WRECK, DEPTH 2.0m");
  }
}

TEST_F(HandChart, TellsOfFoulGroundBeforeTheDepthsRoundIt) {
  WriteCell("foul", 10000, 0, 10,
            AreaFeature(R"("class":"OBSTRN","VALSOU":0.5)", 10, 2, 20, 8) +
                PointFeature("BOYLAT", 12, 5, R"(,"BOYSHP":2,"COLOUR":["3"])") +
                R"({"properties":{"class":"SOUNDG"},"geometry":{"type":"MultiPoint","coordinates":)"
                "[[0.018,50.005,3]]}}\n");
  chartmaker::SaveChart(chartmaker::ReadChart({Folder() + "/foul"}), Folder() + "/Foul.nv2");
  ASSERT_TRUE(InsertCard("Foul.nv2"));
  Use("Foul.nv2");
  const auto at = [&](double east) { return tMercatorPoint(tLatLon::Degrees(50.005, east)); };
  ASSERT_TRUE(Draw(at(0.016), 3));
  EXPECT_EQ(Ask(at(0.030)).name, "Depth area\n3.28 Feet - 13.12 Feet");
  EXPECT_EQ(Ask(at(0.015)).name, "Obstruction\n1.64 Feet...");
  EXPECT_EQ(Ask(at(0.018)).name, "Obstruction\n1.64 Feet...") << "on a sounding";
  EXPECT_EQ(Ask(at(0.012)).name, "Buoy, lateral...");
}

TEST_F(HandChart, TellsOfAWesterlyVariation) {
  WriteCell("compass", 10000, 0, 10, PointFeature("MAGVAR", 20, 5, R"(,"VALMAG":-14.32)"));
  chartmaker::SaveChart(chartmaker::ReadChart({Folder() + "/compass"}), Folder() + "/Compass.nv2");
  ASSERT_TRUE(InsertCard("Compass.nv2"));
  Use("Compass.nv2");
  const tMercatorPoint place(tLatLon::Degrees(50.005, 0.02));
  ASSERT_TRUE(Draw(place, 3));
  const auto details = VectorCharts().PointObjects(Ask(place).object);
  ASSERT_TRUE(details);
  EXPECT_EQ(details->groups.at(0).lines.at(0), "Magnetic Variation: -14.32");
}

TEST_F(HandChart, ShowsEveryWreckAlsoToWhoHidesTheAids) {
  std::string marks = PointFeature("BOYLAT", 20, 5, R"(,"BOYSHP":2,"COLOUR":["3"])");
  for (int i = 0; i < 150; ++i) marks += PointFeature("WRECKS", 10 + i * 0.13, 1);
  WriteCell("wrecks", 10000, 0, 10, marks);
  chartmaker::SaveChart(chartmaker::ReadChart({Folder() + "/wrecks"}), Folder() + "/Wrecks.nav");
  ASSERT_TRUE(InsertCard("Wrecks.nav"));
  Use("Wrecks.nav");
  for (const bool aids : {true, false}) {
    tDataStorageProxy()->SetLayerVisible(kChartLayerGroup, "Nav Aids", aids);
    ASSERT_TRUE(Draw(tMercatorPoint(tLatLon::Degrees(50.005, 0.02)), 4));
    for (const double east : {0.01, 0.02, 0.029})
      EXPECT_TRUE(Ask(tMercatorPoint(tLatLon::Degrees(50.001, east))).IsFound()) << east;
    EXPECT_EQ(Ask(tMercatorPoint(tLatLon::Degrees(50.005, 0.02))).IsFound(), aids);
  }
}

TEST_F(HandChart, OfTheDriveThatWasChosenIsShown) {
  const auto chosen = [](const char* name) { return ChartNameOf(FindChartFile(name)).ToUtf8(); };
  std::filesystem::create_directory(Folder() + "/Maps0");
  std::filesystem::copy(Folder() + "/Hand.nv2", Folder() + "/Maps0/Hand.nv2");
  VolumeManager().MediaCheck();
  EXPECT_EQ(chosen("B:\\Hand.nv2"), "B:\\Hand.nv2");
  EXPECT_EQ(chosen("A:\\Hand.nv2"), "A:\\Hand.nv2");
  EXPECT_EQ(chosen("Hand.nv2"), "A:\\Hand.nv2");
  EXPECT_EQ(chosen("B:\\Nv2.nav"), "A:\\Nv2.nav") << "the card has another place now";
  EXPECT_EQ(chosen("Gone.nv2"), "A:\\Hand.nv2");
  std::filesystem::remove_all(Folder() + "/Maps0");
  VolumeManager().MediaCheck();

  std::ofstream(Folder() + "/Backup.001") << std::string(1000, 'x');
  ASSERT_TRUE(InsertCard("Backup.001 Hand.nv2"));
  EXPECT_EQ(chosen(""), "A:\\Hand.nv2") << "the other one has only such a name";
}

TEST_F(HandChart, OfTheNewestEditionThatIsWholeIsShown) {
  ASSERT_TRUE(Shell(
      "mkdir 2025 2026 2027 && cp Hand.nv2 2025 && cp Hand.nv2 2026 && echo >>2026/Hand.nv2 &&"
      "head -c 1000 Hand.nv2 >2027/Hand.nv2 && for y in 202?; do touch -d $y-2-1 $y/*; done"));
  for (const char* folders : {"2025 2026 2027", "2027 2026 2025"}) {
    ASSERT_TRUE(InsertCard(std::string("-sm ") + folders));
    EXPECT_EQ(ChartFiles().size(), 1u) << folders;
    EXPECT_EQ(FindChartFile("A:\\Hand.nv2").size,
              std::filesystem::file_size(Folder() + "/2026/Hand.nv2"))
        << folders;
  }
}

TEST_F(HandChart, StepsThroughItsOwnRanges) {
  Use("Hand.nv2");
  const struct {
    double from;
    tChartZoomQuery::tStep step;
    double to, minimum = 0;
  } cases[] = {{5, tChartZoomQuery::Keep, 4},     {4, tChartZoomQuery::In, 2},
               {4, tChartZoomQuery::In, 4, 3},    {4, tChartZoomQuery::Out, 8},
               {8, tChartZoomQuery::Out, 0},      {500, tChartZoomQuery::In, 8},
               {500, tChartZoomQuery::In, 0, 200}};
  for (const auto& c : cases)
    EXPECT_NEAR(VectorCharts().Zoom({Unit(500, 500), c.from, c.minimum, c.step}).value_or(0), c.to,
                0.05)
        << &c - cases;
}

TEST(AidLabel, ChoosesAnIcon) {
  const struct {
    const char* text;
    int icon;
    bool isOnLand = false;
  } cases[] = {{"G 3", 12},       {"FL G", 21},     {"R", 17, true},     {"R FL R", 22, true},
               {"brb", 15},       {"YBY", 4},       {"2 [RW]", 3},       {"MO (A) W", 3},
               {"MO(", 17},       {"Q (3) Y", 23},  {"RACON", 18, true}, {"R TR", 19},
               {"LT MARKER", 20}, {"MB", 16},       {"TANK FL", 17},     {"", 17},
               {"W", 20},         {"G W", 20, true}};
  for (const auto& c : cases) EXPECT_EQ(IconOfAidLabel(c.text, c.isOnLand), c.icon) << c.text;
}

}  // namespace
