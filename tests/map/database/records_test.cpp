#include "map/database/map_test.h"
#include "map/database/render/elevation_colour.h"
#include "map/database/render/line_pen.h"
#include "map/database/render/point_labels.h"
#include "map/database/search/house_numbers.h"
#include "map/database/search/segment_distance.h"

TEST(MapReader, BelievesNoCountThatTheBytesCouldNotHold) {
  tReaderOf in(tBytes().Packed(1 << 27).U32(1, 2));
  EXPECT_EQ(in.Count(1), 0);
  EXPECT_FALSE(in.IsGood());
  in.SeekTo(4);
  EXPECT_EQ(in.Point(), tMercatorPoint(2, 1));
  EXPECT_TRUE(in.IsGood() && in.AtEnd());
  in.Byte();
  EXPECT_FALSE(in.IsGood());
}

TEST(MapReader, LeavesTheBytesOfAnOverlongText) {
  tReaderOf in(tBytes().U8(0xFF).U16(20000).Add(std::string(20000, 'x')));
  EXPECT_EQ(in.Text(), "");
  EXPECT_EQ(in.Position(), 3);
}

TEST(MapRecords, VerticesCarryValuesAnglesPrioritiesAndAddresses) {
  tBytes bytes;
  bytes.Head(0x2F, 0x10).U16(10).Packed(3);
  bytes.U32(5, 7).Scale(2.5).U8(-30, 9).U8(0x3F, 1).Packed(1, 2, 3, -4);
  bytes.Step(-200, 1).Packed(256).U8(45, 8).U8(0x41).Packed(6, 7);
  bytes.Step(1, 1).Packed(0).U8(0, 7);  // no instruction follows the last
  tReaderOf in(bytes);
  tAT5VertexBlock block;
  block.ReadBlock(in);
  block.ReadBlock(in);
  EXPECT_TRUE(in.IsGood() && in.AtEnd());
  EXPECT_EQ(block.Advance(block.Start(), 1), tMercatorPoint(80, -1950));
  EXPECT_THAT(block.values, ElementsAre(2.5, 3.5, 3.5));
  EXPECT_THAT(block.angles, ElementsAre(-30, 45, 0));
  EXPECT_THAT(block.priorities, ElementsAre(9, 8, 7));
  ASSERT_EQ(block.addresses.size(), 2u);
  EXPECT_THAT(block.addresses[0].values, ElementsAre(1, 2, 3, -4));
  EXPECT_EQ(block.addresses[1].vertex, 1);
}

TEST(MapRecords, APointHasWhatItsMaskNamesAndTheRestFromItsTemplate) {
  tBytes bytes;
  bytes.Head(0x29502, 0x3).Text("Fuel").Packed(5);
  bytes.Packed(5).Text("").Text("Kelby").Packed(31, 2, 1, 2, 8, 9).U8('N').Packed(4, 0, 3);
  bytes.Packed(1, 7, 2, 1, 2).U32(1).Text("555");
  tReaderOf in(bytes);
  tAT5PointFeature point;
  ReadObject(in, point);
  EXPECT_EQ(point.symbol, 5);
  ReadObject(in, point);
  EXPECT_TRUE(in.IsGood() && in.AtEnd());
  EXPECT_EQ(point.symbol, 0x8005);
  EXPECT_EQ(point.name, "Fuel");
  EXPECT_EQ(BuildPointLabel(point, -1), "Mile 31");
  ASSERT_EQ(point.exit.services.size(), 1u);
  EXPECT_THAT(point.exit.services[0].nameIds, ElementsAre(8, 9));
  EXPECT_EQ(point.exit.services[0].symbol, 0x8003);
  EXPECT_THAT(point.otherNameIds, ElementsAre(1, 2));
  EXPECT_TRUE(point.isNameTranslated);
  EXPECT_EQ(point.phoneText, "555");
}

TEST(MapRecords, APieceOfAStreetKnowsItsLocalitiesFromVersion8) {
  const struct {
    int version;
    tBytes bytes;
    int left, right;
  } cases[] = {{7, tBytes().Packed(1, 99, 5), -1, -1},
               {8, tBytes().Packed(1, 99).U32(12), 12, -1},
               {8, tBytes().Packed(1, 99).U32(-1, 12, 24), 12, 24}};
  for (const auto& c : cases) {
    tReaderOf in(c.bytes, c.version);
    const tAT5NameReference piece = ReadNameReference(in);
    EXPECT_TRUE(in.IsGood() && in.AtEnd());
    EXPECT_EQ(std::tuple(piece.offset, piece.leftLocality, piece.rightLocality),
              std::tuple(99, c.left, c.right));
  }
}

TEST(MapStyles, ABandHasItsUpperScaleAndOneLookForEachSubLevel) {
  tAT5Styles<tAT5LineStyleAttributes> styles;
  for (const auto [lower, subLevel] : {std::array{10, 0}, {10, 1}, {2, 255}}) {
    auto& style = styles.emplace_back();
    style.upperScale = 100, style.lowerScale = float(lower),
    style.subLevel = std::uint8_t(subLevel);
  }
  styles.push_back(styles[0]);
  styles.back().lowerScale = 0;
  const struct {
    float scale;
    int subLevel, chosen;
  } cases[] = {{100, 0, 0}, {101, 0, -1}, {50, 1, 1}, {50, 255, 0},
               {10, 0, 2},  {2, 0, 3},    {2, 1, -1}};
  for (const auto& c : cases) {
    EXPECT_EQ(styles.ChooseBand(c.scale, c.subLevel),
              c.chosen < 0 ? nullptr : &styles[c.chosen].look)
        << c.scale;
  }
}

TEST(MapStyles, LinesAreAsWideAsTheScaleMakesThem) {
  tViewTransform view;
  view.groundMetresPerPixel = 2;
  const struct {
    int scaling, width, inset, type;
    bool isPatterned;
    int pixels, code;
  } cases[] = {{0, 2, 0, 0, false, 2, kLine2},
               {0, 1000, 0, 0, false, 400, kLineWide},
               {1, 12, 0, 0, false, 7, kLineWide},
               {2, 12, 2, 0, true, 3, kLinePatterned3},
               {3, 8, 0, 0, false, 3, kLine3},
               {3, 2, 0, 0, false, 0, -1},
               {0, 6, 0, 0, true, 6, kLineWidePatterned},
               {0, 9, 0, 2, false, 9, kLineDotted3}};
  for (const auto& c : cases) {
    tAT5LineStyleAttributes style;
    style.scaling = std::uint8_t(c.scaling), style.width = std::uint16_t(c.width);
    style.inset = std::uint16_t(c.inset), style.type = std::uint8_t(c.type),
    style.isPatterned = c.isPatterned;
    const tLinePen pen(style, view);
    EXPECT_EQ(pen.Width(), c.pixels);
    EXPECT_TRUE(c.pixels == 0 || pen.Code() == c.code) << c.width;
  }
}

TEST(MapStyles, LabelsThatTurnWithTheViewStayUpright) {
  tAT5PointStyleAttributes style;
  style.placement = 1;
  style.given = style.kLabelOffset;
  style.labelOffset = {10, 0};
  const struct {
    int angle, rotation;
    bool turns;
    int drawn;
    tScreenPoint offset;
  } cases[] = {{135, 0, false, 135, {10, 0}},
               {135, 0, true, -45, {7, 7}},
               {0, 90, true, 90, {0, -10}},
               {-135, 0, true, 45, {7, -8}},
               {0, 180, true, 0, {10, 0}}};
  for (const auto& c : cases) {
    const tViewTransform view = ViewOf({}, 1, c.rotation);
    const tLabelQueueEntry label = tPointLabels(style, view).Label({}, 0, "A\rB", c.angle, c.turns);
    EXPECT_EQ(label.angle, c.drawn);
    EXPECT_EQ(label.offset, c.offset) << c.angle;
    EXPECT_EQ(label.text, "A\nB");
  }
}

TEST(MapStyles, TerrainRunsFromGreenToBrownAndSnow) {
  const struct {
    int height, step, slope;
    tRgb colour;
  } cases[] = {{500, 100, 0, {83, 113, 36}},
               {550, 100, 0, {145, 147, 61}},
               {800, 100, 0x4000, {70, 37, 7}},
               {501, 0, 0, {100, 52, 11}},
               {4001, 100, 0x8000, {255, 255, 255}}};
  for (const auto& c : cases)
    EXPECT_EQ(ElevationColour(c.height, 500, c.step, c.slope, 4000), PackRgb(c.colour));
}

TEST(HitTests, ASegmentIsMeasuredFromItsEdgeOrItsNearerEnd) {
  const struct {
    tPlanePoint from, to, probe;
    int width;
    std::int64_t squared;
  } cases[] = {{{0, 0}, {10, 0}, {5, 4}, 4, 4},
               {{0, 0}, {0, 10}, {1, 5}, 4, 0},
               {{0, 0}, {10, 0}, {13, 4}, 0, 25},
               {{3, 3}, {3, 3}, {6, 3}, 0, 9},
               {{-1 << 29, -1 << 28}, {1 << 29, 1 << 28}, {0, 2}, 0, 4}};
  for (const auto& c : cases)
    EXPECT_EQ(SegmentDistance(c.from, c.to, c.probe, c.width).squared, c.squared);
}

TEST(HitTests, OneRunOfHouseNumbersServesBothSides) {
  const struct {
    std::uint8_t kind;
    int span;
    std::array<std::int64_t, 4> ends;  // first and last on the left, then on the right
  } cases[] = {{4, 10, {102, 112, 103, 111}},  {4, -10, {102, 92, 101, 93}},
               {5, 11, {102, 112, 103, 113}},  {6, 10, {203, 211, 202, 212}},
               {7, -11, {201, 191, 202, 192}}, {9, 10, {}}};
  for (const auto& c : cases) {
    tAddressRange range{{90, 10}, {190, 10}};
    range.Step({0, c.kind, 1, {2, c.span}});
    const auto& [left, right] = range;
    EXPECT_EQ(
        (std::array{left.start, left.start + left.step, right.start, right.start + right.step}),
        c.ends)
        << int{c.kind};
  }
}

TEST(HitTests, HouseNumbersGoOnFromStretchToStretch) {
  tAT5VertexBlock road;
  road.scale = 1;
  road.points = {{0, 0}, {0, 100}, {0, 100}, {0, 100}};
  road.addresses = {{0, 4, 1, {100, 20}}, {1, 2, 1, {0, 0, 11, -30}}, {2, 0, 1, {}}};
  const struct {
    int vertex;
    tMercatorPoint at;
    std::optional<std::int64_t> number;
  } cases[] = {{1, {1, 50}, 110},  {1, {-1, 0}, 101},   {1, {1, 130}, 120},
               {2, {1, 150}, 120}, {2, {-1, 152}, 114}, {3, {1, 250}, std::nullopt}};
  for (const auto& c : cases)
    EXPECT_EQ(InterpolateHouseNumber(road, c.vertex, c.at), c.number) << c.at.x;
  road.scale = 0;
  EXPECT_FALSE(InterpolateHouseNumber(road, 1, {}));
}
