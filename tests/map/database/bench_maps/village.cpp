#include "map/database/bench_maps/village.h"

namespace village {
namespace {

tBytes OneStyle(const tBytes& look) {
  return tBytes().Packed(1).Head(0xF, 0xF).Scale(50, 0).U8(0).Add(look);
}
tBytes LineLook(int width, int colour) { return tBytes().Head(0x12, 0x12).U16(width).U8(colour); }
tBytes Vertices(std::uint32_t mask = 0x1) { return tBytes().Head(mask, 0x10).U16(1); }

tTestDefinition Point(const std::string& name, std::uint32_t mask, int symbol) {
  const tBytes look = tBytes().Head(0x18A, 0x18A).U16(12).U8(0x41).U16(0, 8, symbol);
  return {name, 1, 500, tBytes().Head(mask, 0x14).Add(OneStyle(look)).Add(Vertices())};
}

tTestDefinition Road(const std::string& name, std::uint32_t mask, std::uint32_t vertexMask = 0x1) {
  tBytes pattern;
  pattern.Head(mask, 0x430 | (mask & 0x800)).Add(OneStyle(LineLook(3, kRoad)));
  pattern.Add(Vertices(vertexMask)).U16(1);
  if (mask & 0x800) pattern.Packed(1, kShield);
  return {name, 2, 300, pattern, "Roads", 7};
}

tBytes Shop(const std::string& name, int x, int y) {
  return tBytes().Text(name).U32(x, y).Packed(0, 0).Number(4015550123, 5).Packed(0, 7, 1);
}

/** One constituent, twice a day, of 3 feet about a datum of 4; the same table for many years. */
tBytes Tides() {
  const auto slot = [](tBytes bytes, std::size_t size) { return bytes.resize(size), bytes; };
  tBytes tides;
  tides.Packed(1).U8(1, 0, 0, 0, 0).U16(256, 0, 256, 0, 0);
  tides.Packed(1).Add(slot(tBytes().U16(1).U32(4 << 16).U16(1).Packed(1).U32(3 << 16, 0), 1001));
  tides.Packed(0, 0, 2);
  for (const int year : {2000, 2001}) {
    tides.Add(slot(tBytes().U16(year).U8(0).Packed(1).U32(1 << 16, 0), 1029));
  }
  return tides;
}

}  // namespace

tTestDefinition AreaDefinition(const std::string& name, int layer, int colour) {
  const tBytes look = tBytes().Head(0x3, 0x3).U8(colour).Add(LineLook(1, kShore));
  return {name, 3, layer, tBytes().Head(0x5, 0x6).Add(OneStyle(look)).Add(Vertices()), "Water"};
}

tBytes Ring(int west, int south, int east, int north) {
  return tBytes().Line({{west, south}, {west, north}, {east, north}, {east, south}, {west, south}});
}

tTestMap Square(const std::string& name, const tMercatorRect& place, int colour) {
  tTestMap map;
  map.name = name;
  map.definitions = {AreaDefinition(name, 100, colour)};
  const tBytes area =
      tBytes().Text(name).Packed(1).Add(Ring(place.x0, place.y0, place.x1, place.y1));
  map.sections = {{place, GridOf(place, 1, {{{0, area}}}), 1, 0}};
  return map;
}

tTestMap Map(int version) {
  const bool hasLinks = version >= 6;
  tTestMap map;
  map.version = version;
  map.symbols = {kSign, kShieldColour};
  map.strings = {"", "Market Sq", "I- 95"};
  map.streets = {"Main", "Ridge"};
  map.places = {{"Kelby", "Kent", "RI", "USA", "02840"}};
  map.definitions = {AreaDefinition("Ponds", 100, kWater),
                     Road("Streets", 0x62, 0x21),
                     Road("Tracks", 0x1),
                     Road("Highways", hasLinks ? 0x924 : 0x124),
                     Road("Contours", 0x28),
                     Point("Shields", 0, 1),
                     Point("Shops", 0xB1, 0),
                     Point("Exits", 0x150, 0),
                     Point("Tides", 0x2011, 0),
                     {"Hills", 6, 50, tBytes().Head(0x8C8, 0x6).U32(0, 15), "Terrain", 0, 0, 2},
                     {"", 4}};

  const tBytes pond = tBytes()
                          .Text("Mill Pond")
                          .Packed(2)
                          .Add(Ring(-300, -100, -100, 100))
                          .Add(Ring(-220, -20, -180, 20));
  tBytes street;
  street.Packed(1, 3)
      .U32(-300, 200)
      .U8(0x32)
      .Packed(1, 98, 2, 98)
      .Step(300, 0)
      .Step(300, 0)
      .Packed(0);
  const tBytes track =
      tBytes().Text("Old Track").Packed(4).U32(350, -200).U8(0x70, 0x88).Step(0, 194).U8(0xF0);
  const tBytes highway = tBytes().Packed(1, 2).Line({{-390, -280}, {390, -280}}).Packed(2);
  tBytes contours;
  for (const int x : {100, 200}) contours.U8(0).U16(x).Line({{x, -100}, {x, 0}, {x, 100}});
  const tBytes exit = tBytes().U32(0, -280).Packed(2).Text("12").Text("Kelby").Packed(31, 0, 0);
  const tBytes hill = tBytes().U16(1, 2).U32(48, 2000, 6).U8(8, 4, 35, 35, 157, 157);
  map.listedFeature = kShop;
  map.listed = {Shop("Baker", 0, 100), Shop("Bank", 20, 100), Shop("Butcher", 20000, 0)};

  const tMercatorRect place{-1000, -1000, 1000, 21000}, east{-1000, 10000, 1000, 21000};
  tTestBlock middle = {{kPond, pond},        {kStreet, street},
                       {kTrack, track},      {kHighway, highway},
                       {kContour, contours}, {kShop, tBytes(map.listed[0]).Add(map.listed[1])},
                       {kExit, exit}};
  if (version >= 7) middle.push_back({kTide, tBytes().Text("Kelby Pier").U32(0, -100).Packed(0)});
  const tTestBlock far = {{kGrid, GridOf(east, 2, {{}, {{kShop, map.listed[2]}}})}};
  const tMercatorRect hillPlace{0, 1000, 1000, 2000};
  map.sections = {{place, GridOf(place, 2, {middle, far})},
                  {hillPlace, GridOf(hillPlace, 1, {{{kHill, hill}}})},
                  {place, GridOf(place, 1, {{{kHighway, highway}}}), 2, 0, 1, 0}};
  map.tides = Tides();
  return map;
}

}  // namespace village
