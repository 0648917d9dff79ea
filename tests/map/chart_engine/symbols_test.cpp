#include <gtest/gtest.h>

#include "map/chart_engine/catalogue/catalogue.h"
#include "map/chart_engine/drawing/styles.h"
#include "map/chart_engine/symbols/aid.h"
#include "map/chart_engine/symbols/point_symbol.h"
#include "map/chart_engine/util/calendar.h"
#include "map/chart_engine/util/depth.h"
#include "map/chart_engine/util/texts.h"

using namespace chart;
using enum tClass;

namespace {

constexpr tSymbolStyle kNear{}, kFar{.near = false}, kUs{.shapes = false}, kUsFar{false, false};

TEST(AidSymbol, FollowsShapeAndColours) {
  const struct {
    tAid aid;
    tSymbolStyle style;
    int font, code;
  } cases[] = {
      {{CardinalBuoy, "BY", 1, 0, 1}, kFar, 27, 65},
      {{CardinalBuoy, "BYB"}, kNear, 20, 88},
      {{CardinalBuoy, "BYB", 4, 0, 1}, kNear, 20, 86},
      {{CardinalBuoy, "BYB", 1, 0, 1}, kNear, 20, 88},
      {{CardinalBuoy, "YBYG", 3, 0, 4}, kNear, 20, 106},
      {{CardinalBuoy, "YBYG", 1, 0, 4}, kNear, 20, 77},
      {{LateralBuoy, "Y", 2}, kFar, 27, 56},
      {{LateralBuoy, "RGR", 5}, kNear, 20, 118},
      {{LateralBuoy, "RG"}, kUsFar, 20, 149},
      {{InstallationBuoy, "?", 2}, kNear, 20, 138},
      {{InstallationBuoy, "G", 6}, kNear, 20, 32},
      {{SafeWaterBuoy, "WR", 3}, kNear, 20, 108},
      {{SpecialBuoy, "", 8}, kNear, 20, 111},
      {{SpecialBuoy, "W"}, kNear, 20, 111},
      {{CardinalBeacon, "BYB", 0, 5, 1}, kNear, 20, 9},
      {{CardinalBeacon, "BYB", 0, 1, 1}, kNear, 20, 11},
      {{SpecialBeacon, "", 0, 3}, kFar, 27, 19},
      {{LateralBeacon, "GR"}, kNear, 20, 16},
      {{LateralBeacon, "Y", 0, 0, 0, 1}, kUs, 0, 0},
      {{LateralBeacon, "RG", 0, 0, 0, 2}, kUsFar, 20, 21},
      {{LateralBeacon, "", 0, 0, 0, 1}, kUsFar, 20, 4},
      {{Topmark, "G", 0, 0, 0, 0, 5}, kFar, 27, 152},
      {{Topmark, "", 0, 0, 0, 0, 1}, kUs, 0, 0},
      {{RadarStation, "", 0, 0, 0, 0, 0, 3}, kUs, 22, 10},
  };
  for (const auto& c : cases)
    EXPECT_EQ(AidSymbol(c.aid, c.style).value_or(tSymbol(0, 0)), tSymbol(c.font, c.code))
        << &c - cases;
  EXPECT_EQ(LightSymbol({Light, "R"}, 0, true, kUs), tSymbol(24, 11));
  EXPECT_EQ(LightSymbol({Light, "G"}, 0, false, kNear), tSymbol(24, 7));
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
      {{"LNDMRK", {"CATLMK"}, {1, 1}}, kFar, {20, 152}},
      {{"LNDMRK", {"CATLMK", "FUNCTN"}, {1, 7, 1, 33}}, kNear, {22, 30}},
      {{"LNDMRK", {"CATLMK", "FUNCTN"}, {1, 20, 1, 26}}, kNear, {22, 28}},
      {{"RDOCAL", {"ORIENT", "TRAFIC"}, {0xCA, 0x08, 3}}, kNear, {26, 2}},
      {{"RDOCAL", {"ORIENT", "TRAFIC"}, {0x20, 0x4E, 4}}, kNear, {26, 17}},
      {{"MORFAC", {"BOYSHP", "CATMOR", "COLOUR"}, {6, 7, 1, 4}}, kFar, {27, 28}},
      {{"MORFAC", {"BOYSHP", "CATMOR", "COLOUR"}, {6, 7, 1, 11}}, kNear, {20, 138}},
      {{"WRECKS", {"CATWRK"}, {2}}, kFar, {23, 6}},
      {{"WRECKS", {"CATWRK"}, {3}}, kNear, {25, 6}},
      {{"WRECKS", {"CATWRK"}, {4}}, kNear, {25, 7}},
      {{"WRECKS", {}, {}}, kNear, {25, 7}},
      {{"UWTROC", {"WATLEV"}, {5}}, {.night = true}, {25, 11}},
      {{"OBSTRN", {}, {}}, kFar, {23, 0}},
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
               {{}, 90, FiveMetres, kShallow},  {0, 20, None, kWhite}};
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

TEST(Sounding, IsNeverShownDeeperThanItIs) {
  using enum tUnit;
  EXPECT_EQ(SplitSounding(12.39, Metres, Metres), (tSounding{12, 3}));
  EXPECT_EQ(SplitSounding(35.9, Metres, Metres), (tSounding{35}));
  EXPECT_EQ(SplitSounding(-0.4, Metres, Feet), (tSounding{1, 3, true}));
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
