#include <gtest/gtest.h>

#include "map/chart_engine/catalogue/catalogue.h"
#include "map/chart_engine/drawing/styles.h"
#include "map/chart_engine/symbols/paints.h"
#include "map/chart_engine/symbols/point_symbol.h"
#include "map/chart_engine/util/calendar.h"
#include "map/chart_engine/util/depth.h"
#include "map/chart_engine/util/texts.h"

using namespace chart;
using enum tClass;

namespace {

constexpr tSymbolStyle kNear{}, kFar{.near = false}, kUs{.shapes = false}, kUsFar{false, false};

constexpr int Post(tPaint paint) { return kNearBeacon + (paint - kPaintRed); }

TEST(AidSymbol, FollowsShapeAndColours) {
  const struct {
    tAid aid;
    tSymbolStyle style;
    int symbol = 0;
  } cases[] = {
      {{CardinalBuoy, "BY", 1, 0, 1}, kFar, kFarConicalBuoy + kNorth},
      {{CardinalBuoy, "BYB"}, kNear, kNearPillarBuoy + kEast},
      {{CardinalBuoy, "BYB", 4, 0, 1}, kNear, kNearPillarBuoy + kNorth},
      {{CardinalBuoy, "BYB", 1, 0, 1}, kNear, kNearPillarBuoy + kEast},
      {{CardinalBuoy, "YBYG", 3, 0, 4}, kNear, kNearSphericalBuoy + kWest},
      {{CardinalBuoy, "YBYG", 1, 0, 4}, kNear, kNearPillarBuoy},
      {{LateralBuoy, "B", 2}, kFar, kFarCanBuoy + kPaintBlack},
      {{LateralBuoy, "RG", 6}, kNear, kNearBarrelBuoy},
      {{LateralBuoy, "RGR", 5}, kNear, kNearSparBuoy + kRedGreenRed},
      {{LateralBuoy, "RG"}, kUsFar, kNearCategoryBuoy + 8},
      {{InstallationBuoy, "?", 2}, kNear, kNearInstallationSuperBuoy + 3},
      {{InstallationBuoy, "G", 6}, kNear, kNearInstallationBarrelBuoy + 1},
      {{SafeWaterBuoy, "WR", 3}, kNear, kNearSphericalBuoy + kSafeWater},
      {{SpecialBuoy, "", 8}, kNear, kNearSparBuoy},
      {{SpecialBuoy, "W"}, kNear, kNearSparBuoy},
      {{CardinalBeacon, "BYB", 0, 5, 1}, kNear, Post(kNorth)},
      {{CardinalBeacon, "BYB", 0, 1, 1}, kNear, Post(kEast)},
      {{SpecialBeacon, "", 0, 3}, kFar, kFarBeaconTower},
      {{LateralBeacon, "GR"}, kNear, Post(kGreenRed)},
      {{LateralBeacon, "GW", 0, 0, 0, 1}, kUs, Post(kPaintBlack)},
      {{CardinalBuoy, "YB"}, kUs, kNearPillarBuoy + kSouth},
      {{CardinalBeacon, "BY"}, kUs, Post(kNorth)},
      {{LateralBeacon, "RG", 0, 0, 0, 2}, kUsFar, kNearRedTriangle},
      {{LateralBeacon, "", 0, 0, 0, 1}, kUsFar, Post(kPaintBlack)},
      {{Topmark, "G", 0, 0, 0, 0, 5}, kFar, kFarTopmarkGreenCylinder},
      {{Topmark, "", 0, 0, 0, 0, 1}, kUs},
      {{RadarStation, "", 0, 0, 0, 0, 0, 3}, kUs, kGeneralPlace},
  };
  for (const auto& c : cases)
    EXPECT_EQ(AidSymbol(c.aid, c.style).value_or(tSymbol{}), c.symbol) << &c - cases;
  EXPECT_EQ(LightSymbol({Light, "R"}, 0, true, kUs), kLightsLightedBuoyRed);
  EXPECT_EQ(LightSymbol({Light, "G"}, 0, false, kNear), kLightsLightGreen);
}

/** A feature that stores some attributes, which must be named in the order of its class. */
struct tStoredFeature {
  tStoredFeature(const char* acronym, std::initializer_list<const char*> names,
                 const std::vector<uint8_t>& block)
      : bytes(std::make_unique<tMemorySource>(block)) {
    feature.objectClass = FindClass(acronym).value();
    feature.attributeBytes = block.size();
    const tClassInfo& info = InfoOf(feature.objectClass);
    uint64_t stored = 0;
    for (const char* name : names)
      stored |= 1ull << (63 - (std::ranges::find(info.attributes, FindAttribute(name)) -
                               info.attributes.begin()));
    layer.category = static_cast<int>(info.group) * 4;
    layer.stored = {{feature.objectClass, stored}};
    attributes.Use(layer, feature);
  }
  tChartBytes bytes;
  tLayer layer;
  tFeature feature;
  tAttributes attributes{bytes};
};

TEST(PointSymbol, FollowsTheAttributes) {
  struct {
    tStoredFeature stored;
    tSymbolStyle style;
    tSymbol symbol;
  } cases[] = {
      {{"LNDMRK", {"CATLMK"}, {1, 1}}, kFar, kNearCairn},
      {{"LNDMRK", {"CATLMK", "FUNCTN"}, {1, 7, 1, 33}}, kNear, kGeneralMast},
      {{"LNDMRK", {"CATLMK", "FUNCTN"}, {1, 20, 1, 26}}, kNear, kGeneralMosque},
      {{"RDOCAL", {"ORIENT", "TRAFIC"}, {0xCA, 0x08, 3}},
       kNear,
       tSymbol(kTrafficCallingInOneWay + 1)},
      {{"RDOCAL", {"ORIENT", "TRAFIC"}, {0xCA, 0x08, 3}},
       {.rotation = 45},
       tSymbol(kTrafficCallingInOneWay + 15)},
      {{"RDOCAL", {"ORIENT", "TRAFIC"}, {0x20, 0x4E, 4}},
       kNear,
       tSymbol(kTrafficCallingInTwoWay + 1)},
      {{"RDOCAL", {"TRAFIC"}, {3}}, kNear, kTrafficCallingInPoint},
      {{"SLCONS", {"CATSLC"}, {4}}, kNear, kGeneralShorelineConstruction},
      {{"SLCONS", {"CATSLC"}, {12}}, kNear, kGeneralSlipway},
      {{"MORFAC", {"BOYSHP", "CATMOR", "COLOUR"}, {6, 7, 1, 4}},
       kFar,
       tSymbol(kFarInstallationBarrelBuoy + 1)},
      {{"MORFAC", {"BOYSHP", "CATMOR", "COLOUR"}, {6, 7, 1, 11}},
       kNear,
       tSymbol(kNearInstallationSuperBuoy + 3)},
      {{"WRECKS", {"CATWRK"}, {2}}, kFar, kDangersFarWreckDangerous},
      {{"WRECKS", {"CATWRK"}, {3}}, kNear, kDangersNearWreck},
      {{"WRECKS", {"CATWRK"}, {4}}, kNear, kDangersNearWreckDangerous},
      {{"WRECKS", {}, {}}, kNear, kDangersNearWreckDangerous},
      {{"UWTROC", {"WATLEV"}, {5}}, {.night = true}, kDangersNearRockAwashNight},
      {{"OBSTRN", {}, {}}, kFar, kDangersFarObstruction},
  };
  for (auto& [s, style, symbol] : cases)
    EXPECT_EQ(LookOfPoint(s.layer, s.feature.objectClass, s.attributes, tChartTexts(s.bytes), style)
                  .symbol,
              symbol)
        << InfoOf(s.feature.objectClass).acronym;
}

TEST(ChartAttributes, RepeatAPlacementAndStopAtDamage) {
  tStoredFeature name("annota", {"dspcnt", "sourid"},
                      {0x14, 0, 2, 3, 0xFE, 0xFF, 6, 0, 0, 0, 0, 1});
  name.feature.highestLevel = 2;
  const tPlacement first{.alignment = 4, .hidden = true, .size = 1, .offset = {3, -2}};
  EXPECT_EQ(name.attributes.Placements(),
            (std::vector{first, first, {.alignment = 6, .offset = {}}}));
  EXPECT_EQ(name.attributes.All().size(), 1u);
}

TEST(AreaStyle, ShadesByDepthAndHasAtMostFifteenFills) {
  using enum tOptions::tShading;
  const struct {
    std::optional<int32_t> least, greatest;
    tOptions::tShading shading;
    uint8_t colour;
  } cases[] = {{20, 50, FiveMetres, kMiddling}, {20, 50, TenMetres, kShallow},
               {50, 90, FiveMetres, kWhite},    {-5, 0, FiveMetres, kDrying},
               {{}, 90, FiveMetres, kShallow},  {0, 20, None, kWhite},
               {-5, 0, None, kDrying},          {22, {}, FiveMetres, kMiddling}};
  tStoredFeature water("DEPARE", {}, {});
  for (const auto& c : cases) {
    water.layer.leastTenths = c.least;
    water.layer.greatestTenths = c.greatest;
    const auto fills =
        AreaStyle(water.layer, DepthArea, water.attributes, {.shading = c.shading}).fills;
    EXPECT_EQ(fills.empty() ? +kWhite : fills[0].ink.colour, c.colour) << &c - cases;
  }
  std::vector<uint8_t> reserves(201, 4);
  reserves[0] = 200;
  tStoredFeature area("RESARE", {"CATREA"}, reserves);
  EXPECT_EQ(AreaStyle(area.layer, RestrictedArea, area.attributes, {}).fills.size(), 15u);
}

TEST(ChartOptions, HideNothingButWhatTheyName) {
  struct {
    bool tOptions::*option;
    std::vector<std::string_view> hidden;
  } const cases[] = {{&tOptions::coastline, {"COALNE"}},
                     {&tOptions::contours, {"DEPCNT"}},
                     {&tOptions::aids, {"BOYLAT", "LIGHTS"}},
                     {&tOptions::soundings, {"SOUNDG"}}};
  for (const auto& c : cases) {
    tOptions options;
    options.*c.option = false;
    for (const std::string_view acronym :
         {"COALNE", "DEPCNT", "BOYLAT", "LIGHTS", "SOUNDG", "WRECKS", "OBSTRN", "UWTROC", "SLCONS",
          "LNDARE", "RESARE", "CBLSUB"}) {
      const bool isHidden = std::ranges::count(c.hidden, acronym) != 0;
      EXPECT_EQ(IsShown(FindClass(acronym).value(), options), !isHidden) << acronym;
    }
  }
}

TEST(Sounding, IsNeverShownDeeperThanItIs) {
  using enum tUnit;
  EXPECT_EQ(SplitSounding(12.39, Metres, Metres), (tSounding{12, 3}));
  EXPECT_EQ(SplitSounding(35.9, Metres, Metres), (tSounding{35}));
  EXPECT_EQ(SplitSounding(-0.4, Metres, Feet), (tSounding{1, 4, true}));
  EXPECT_EQ(SplitSounding(-2.4, Metres, Fathoms), (tSounding{1, 2, true}));
  EXPECT_EQ(SplitSounding(8.9, Feet, Fathoms), (tSounding{1, 2}));
  EXPECT_EQ(ParseSounding(" -1.2", Metres), (tSounding{1, 2, true}));
  EXPECT_EQ(ParseSounding("10 FT", Metres), (tSounding{3}));
  EXPECT_EQ(ParseSounding("2 FMS", Feet), (tSounding{11, 9}));
  EXPECT_EQ(ParseSounding("11 FT", Fathoms), (tSounding{1, 5}));
  for (const char* text : {"12.5 M", "12 KM", "1.2.3", ".", "", "R 4"})
    EXPECT_FALSE(ParseSounding(text, Metres)) << text;
}

TEST(ChartUtilities, WriteNumbersAndDates) {
  EXPECT_EQ(FormatNumber(-1.5, 2, 6, '0'), "0-1.50");
  EXPECT_EQ(FormatNumber(9999.5, 0), "10000");
  EXPECT_EQ(FormatNumber(0.05, 2), "0.05");
  EXPECT_EQ(ParseStrictInt("-+12"), -12);
  EXPECT_EQ(ParseStrictInt("12a"), 0);
  EXPECT_EQ(DaysToDate(11016), (tDate{2000, 2, 29, 59}));
  EXPECT_EQ(DayOfYearToDate(2001, 400), (tDate{2001, 12, 31, 364}));
  EXPECT_FALSE(IsBadPackedDate(290200));
  EXPECT_TRUE(IsBadPackedDate(290201));
  EXPECT_TRUE(IsBadPackedTime(236000));
}

}  // namespace
