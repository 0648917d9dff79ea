#include <gtest/gtest.h>

#include "hand_chart.h"
#include "map/chart_engine/catalogue/catalogue.h"
#include "map/chart_engine/legacy/paint_tile.h"
#include "map/chart_engine/legacy/tile.h"
#include "map/chart_engine/query/object_query.h"
#include "map/chart_engine/surface/lettering.h"
#include "map/chart_engine/symbols/paints.h"

using namespace chart;
using namespace hand_chart;

namespace {

bool SameIn(const tSurface& a, const tSurface& b, tPoint middle, int reach) {
  for (int y = -reach; y <= reach; ++y) {
    for (int x = -reach; x <= reach; ++x) {
      if (a.At(middle + tPoint{x, y}) != b.At(middle + tPoint{x, y})) return false;
    }
  }
  return true;
}

std::string Words(const std::vector<tFeatureInfo>& features) {
  std::string words;
  for (const tFeatureInfo& feature : features) {
    words.append("|").append(feature.name);
    for (const tInfoLine& line : feature.lines)
      words.append(" ").append(InfoOf(line.attribute).acronym).append("=").append(line.text);
  }
  return words;
}

TEST(Nv2Chart, DrawsEachFeatureAtItsPlace) {
  const auto file = Open(Nv2(), tFormat::Nv2);
  ASSERT_TRUE(file);
  tSheet sheet(*file);
  PaintMap(sheet.painting);
  const std::pair<tPoint, tColour> pixels[] = {
      {{50, 50}, kMiddling}, {{599, 900}, kMiddling}, {{600, 900}, kWhite},
      {{100, 100}, kLand},   {{200, 200}, kMiddling}, {{707, 99}, kGrey},
      {{708, 149}, kGrey},   {{728, 150}, kGrey},     {{718, 180}, kGrey}};
  for (const auto& [at, colour] : pixels)
    EXPECT_EQ(sheet.surface.At(at), colour) << at.x << ' ' << at.y;

  tSurface expected(tSheet::kSize, kMiddling);
  DrawSounding(expected, {400, 200}, {3, 4}, kBlack);
  DrawSymbol(expected, {500, 500}, kNearCanBuoy + kPaintRed);
  DrawSymbol(expected, {500, 500}, kLightsFlareRed);
  EXPECT_TRUE(SameIn(sheet.surface, expected, {400, 200}, 40));
  EXPECT_TRUE(SameIn(sheet.surface, expected, {500, 500}, 70));
}

TEST(Nv2Chart, TurnsMagnifiesAndThinsOut) {
  const auto file = Open(Nv2(), tFormat::Nv2);
  tSheet turned(*file, 12, {2048, 2048}, 90);
  PaintMap(turned.painting);
  EXPECT_EQ(turned.surface.At({1024 - 150, 250}), kLand);

  tSheet close(*file, 2, {400, 400});
  PaintMap(close.painting);
  EXPECT_EQ(close.surface.At({1000, 1000}), kLand);
  EXPECT_EQ(close.surface.At({511, 1000}), kMiddling);

  tSheet far(*file, 13);
  PaintMap(far.painting);
  EXPECT_TRUE(SameIn(far.surface, tSurface(tSheet::kSize, kMiddling), {456, 356}, 20));
}

TEST(Nv2Chart, LeavesOutASoundingThatTheNextMapWouldCut) {
  const auto file = Open(Nv2(), tFormat::Nv2);
  for (const int edge : {407, 430}) {
    const tMap next = *tMap::Make({{4 * edge, 0}, {4096, 4096}}, {1024 - edge, 1024}, 0);
    tSheet sheet(*file);
    const tLens above({next, 12, {}, {}}, sheet.lens.Viewport());
    sheet.painting.above = {&above, 1};
    PaintMap(sheet.painting);
    EXPECT_EQ(SameIn(sheet.surface, tSurface(tSheet::kSize, kMiddling), {400, 200}, 6),
              edge == 407);
  }
}

TEST(Nv2Chart, SaysWhatIsAtTheCursor) {
  const auto file = Open(Nv2(), tFormat::Nv2);
  tSheet sheet(*file);
  const std::string water = "|Depth area DRVAL1=2.00 Meters DRVAL2=5.00 Meters";
  const std::string buoy =
      "|Buoy, lateral BOYSHP=Can (cylindrical) COLOUR=Red OBJNAM=R 4|Light COLOUR=Red";
  const std::pair<tQuery, std::string> cases[] = {
      {{.metres = {2036, 1964}}, buoy + water},
      {{.metres = {2040, 2000}}, water},
      {{.metres = {2000, 2000}, .areas = false, .withoutValueToo = true},
       buoy + " HEIGHT=Data not available"},
      {{.metres = {600, 600}}, water + "|Land area"},
      {{.metres = {800, 800}, .depthUnit = tUnit::Feet},
       "|Depth area DRVAL1=6.56 Feet DRVAL2=16.40 Feet"},
      {{.metres = {4 * 712, 4 * 130}}, "|Depth contour"},
      {{.metres = {4 * 713, 4 * 130}}, ""},
      {{.metres = {1600, 800}, .areas = false}, "|Sounding VALSOU=3.40 Meters"},
  };
  for (const auto& [query, words] : cases)
    EXPECT_EQ(Words(QueryObjects(*file, sheet.lens, query)), words);
}

TEST(Nv2Chart, IsRefusedWhenItsHeadIsDamaged) {
  const std::pair<size_t, tBytes> damages[] = {
      {5, {0}},                                      // signature
      {165, {'x'}},                                  // title, under the checksum
      {130, {0, 0}},                                 // length of what is checked
      {2066, tBytes().Record(0, {0x12, 8, 0, 0})},   // a link to itself
      {2066, {0x84, 0x80, 0xFA, 0xFF, 0xFF, 0xFF}},  // a length that leads back
  };
  for (const auto& [at, bytes] : damages) {
    tBytes file = Nv2();
    file.Patch(at, bytes);
    EXPECT_FALSE(Open(file, tFormat::Nv2)) << at;
  }
}

TEST(Nv2Chart, DoesNotPassOffWhatItLostAsDeepWater) {
  constexpr size_t kFirstEdge = 2266, kFirstFeature = kFirstEdge + 25;
  const std::pair<size_t, tBytes> damages[] = {
      {0, {}},
      {kFirstEdge + 22, {200}},                               // the shallows do not close
      {kFirstFeature, {0x98, 0x80, 0xFF, 0xFF, 0xFF, 0x7F}},  // their record has no end
  };
  for (const auto& [at, bytes] : damages) {
    tBytes damaged = Nv2();
    damaged.Patch(at, bytes);
    const auto file = Open(damaged, tFormat::Nv2);
    tSheet sheet(*file);
    PaintMap(sheet.painting);
    EXPECT_EQ(std::ranges::count(sheet.surface.Row(900), kGrey) > 20, !bytes.empty()) << at;
  }
}

TEST(ChartBytes, NeverPassOffWhatWasNotReadAndKeepWhatWas) {
  struct tCard : tMemorySource {
    using tMemorySource::tMemorySource;
    bool Read(uint32_t position, std::span<uint8_t> out) override {
      return isIn && tMemorySource::Read(position, out);
    }
    bool isIn = true;
  };
  std::vector<uint8_t> file(3'000'000);
  for (size_t i = 0; i < file.size(); ++i) file[i] = i % 251;
  auto source = std::make_unique<tCard>(file);
  tCard& card = *source;
  tChartBytes bytes(std::move(source));
  bytes.SetBase(1);

  tCursor first(bytes, 0);
  first.U8();
  std::vector<uint8_t> all(bytes.Size());
  tCursor(bytes, 0).Read(all);
  EXPECT_TRUE(std::ranges::equal(all, std::span(file).subspan(1)));

  card.isIn = false;
  EXPECT_EQ(first.U8(), 2);
  EXPECT_EQ(first.Seek(4094).U32(), 0u);
  EXPECT_FALSE(first.Seek(bytes.Size() - 1));
  EXPECT_EQ(tCursor(bytes, bytes.Size() - 1).U8(), file.back());
}

TEST(LegacyChart, FloodsTheLandAndNotTheSea) {
  const auto file = Open(Legacy(), tFormat::Legacy);
  ASSERT_TRUE(file);
  for (int rotation = 0; rotation < 360; rotation += 7) {
    // The island lies across the edge of the surface at most angles.
    tSheet sheet(*file, 12, {600 + 4 * 490, 600}, rotation);
    PaintTileWater(sheet.painting, kTileWater);
    PaintTileLand(sheet.painting);
    EXPECT_EQ(sheet.surface.At(sheet.lens.FromUnits({150, 150})), kTileLand) << rotation;
    EXPECT_EQ(sheet.surface.At({512, 512}), kTileWater) << rotation;
  }
}

TEST(LegacyChart, FloodsNothingFromACoastThatBreaksOff) {
  tBytes bytes = Legacy();
  bytes[20 + 70 + 20] = 0;  // the end of the block
  const auto file = Open(bytes, tFormat::Legacy);
  tSheet sheet(*file);
  PaintTileLand(sheet.painting);
  EXPECT_EQ(sheet.surface.At({150, 150}), kWhite);
}

TEST(LegacyChart, HasLabelsForEachLevel) {
  const auto file = Open(Legacy(), tFormat::Legacy);
  tSheet sheet(*file), far(*file, 13);
  sheet.options.depthUnit = tUnit::Feet;
  sheet.options.texts = false;  // which hides the names alone
  PaintTileTexts(sheet.painting);
  tSurface expected(tSheet::kSize);
  DrawSounding(expected, {400, 200}, {41}, kBlack);
  EXPECT_TRUE(SameIn(sheet.surface, expected, {400, 200}, 40));

  tTile tile(file->Bytes(), far.lens, far.pace);
  EXPECT_TRUE(tile.Labels(tTile::kTexts).empty());
  const auto aids = tile.Labels(tTile::kAids);
  ASSERT_EQ(aids.size(), 1u);
  EXPECT_EQ(aids[0].text, "R 4");
  EXPECT_EQ(aids[0].at, (tPoint{506, 506}));
  EXPECT_EQ(aids[0].offset, (tPoint{4, -4}));
}

TEST(ObjectTables, HoldPortsAndStations) {
  using enum tObjectTables::tStations;
  for (const auto& file : {Open(Nv2(), tFormat::Nv2), Open(Legacy(), tFormat::Legacy)}) {
    const tObjectTables* tables = file->Tables();
    ASSERT_TRUE(tables);
    const auto found = tables->ObjectsIn({{0, 0}, {2999, 4000}});
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].name, "HAVEN");
    EXPECT_EQ(found[0].symbolPlace, (tPoint{1040, 960}));
    EXPECT_EQ(tables->ObjectsIn({{2000, 0}, {-5, 4000}}).at(0).kind, tObjectKind::TideStation);
    EXPECT_EQ(tables->Objects({.rank = tObjectFilter::tRank::WithMaster}).at(0).name, "QUAY");

    const auto services = tables->Services(1);
    ASSERT_EQ(services.size(), 1u);
    EXPECT_EQ(services[0].name, "Fuel");
    ASSERT_EQ(services[0].members.size(), 2u);
    EXPECT_EQ(services[0].members[0].name, "Petrol");

    EXPECT_FALSE(tables->FindStation(1, Tides));
    EXPECT_FALSE(tables->FindStation(2, Currents));
    const auto station = tables->Station(Tides, tables->FindStation(2, Tides).value()).value();
    EXPECT_EQ(station.method, 0x80);
    EXPECT_EQ(PackedFloat(station.data, 0), 1.5);
    EXPECT_FALSE(PackedFloat(station.data, 1));
    EXPECT_EQ(tables->Block(0), (std::vector<uint8_t>{7, 8}));
    EXPECT_FALSE(tables->Block(1));
  }
}

}  // namespace
