// links: bench_maps
#include "fuzz/fuzz.h"
#include "map/database/at5/raster_tile.h"
#include "map/database/bench_maps/map_bench.h"
#include "map/database/bench_maps/village.h"
#include "map/database/database_proxy.h"
#include "map/database/poi_overlays.h"
#include "map/database/search/object_search.h"
#include "tides/current_predictor.h"
#include "tides/tide_predictor.h"

using namespace map_bench;

namespace {

struct tInput : tAT5Reader {
  explicit tInput(std::span<const std::uint8_t> bytes) {
    const tRefArray<std::uint8_t> block(static_cast<int>(bytes.size()));
    std::ranges::copy(bytes, block.Get());
    OpenStretch(block, static_cast<int>(bytes.size()));
  }
};

double Predict(const tRef<tAT5InfoRecord>& info) {
  if (const auto* station = dynamic_cast<const tStationInfo*>(info.Get())) {
    if (const auto tide = station->source->ReadTidePredictor(2000)) tide->GetTideAt(0);
    if (const auto current = station->source->ReadCurrentPredictor(2000)) current->GetCurrentAt(0);
  }
  return kWholeWorldNm;
}

}  // namespace

/** The sound map beside it is still drawn. */
bool FuzzMapFile(std::span<const std::uint8_t> bytes) {
  constexpr int kFarEast = 5'000'000;
  static const std::string sound = [] {
    tTestMap map = village::Square("sound", {-100, kFarEast - 100, 100, kFarEast + 100}, kRed);
    // A damaged rectangle may rightly claim any place: nothing replaces this map, or lies over it.
    map.sections[0].detail = 1;
    map.definitions[0].layer = 2000;
    map.priority = -1;
    return map.Bytes();
  }();
  Reset();
  PutFile("damaged.at5", {bytes.begin(), bytes.end()});
  PutFile("sound.at5", sound);
  Rescan();
  for (const tViewTransform& view : {ViewOf({}, 1, 20), ViewOf({500, 1000}, 4)}) {
    const tPicture picture(view);
    for (const tMercatorPoint cursor : {tMercatorPoint{200, 0}, {100, 0}, {500, 1500}})
      picture.Ask(cursor);
  }
  SearchAllRings({.onResult = Predict});
  FindNearestLine({}, 240'000);
  tDatabaseProxy().CountNameMatches("Things", "", false, "B*");
  return tPicture(ViewOf({0, kFarEast}, 1)).Count(kRed) > 0;
}

/** A damaged offset of one block has it lie over others. */
tTestMap TownOfManyBlocks() {
  constexpr int kSide = 20, kMetres = 40;
  std::vector<tTestBlock> blocks;
  for (int y = 0; y < kSide; ++y) {
    for (int x = 0; x < kSide; ++x) {
      const int west = (x - kSide / 2) * kMetres, south = (y - kSide / 2) * kMetres;
      const tBytes ring = village::Ring(west, south, west + kMetres / 2, south + kMetres / 2);
      blocks.push_back({{village::kPond, tBytes().Text("").Packed(1).Add(ring)}});
    }
  }
  constexpr int kHalf = kSide * kMetres / 2;
  const tMercatorRect place{-kHalf, -kHalf, kHalf, kHalf};
  tTestMap town = village::Map();
  town.sections = {{place, GridOf(place, kSide, blocks)}};
  return town;
}
FUZZ(FuzzMapFile, {village::Map(10).Bytes(), village::Map(6).Bytes(), village::Map(3).Bytes(),
                   TownOfManyBlocks().Bytes()})

bool FuzzMapTile(std::span<const std::uint8_t> bytes) {
  tInput in(bytes);
  tAT5RasterTile tile;
  ReadObject(in, tile);
  DecodeRasterTile(tile);
  return !tile.samples || tile.samples.Size() == tile.width * tile.height;
}
FUZZ(FuzzMapTile, {tBytes()
                       .Head(0, 0x180A)
                       .U32(15)
                       .U16(2, 2)
                       .U32(5)
                       .U8(4, 1, 1, 2, 3)
                       .U32(10, 6)
                       .U8(0, 0x81, 1, 1, 1, 1),
                   tBytes()
                       .Head(0, 0xC0A)
                       .U32(0xF0)
                       .U16(3, 3)
                       .U32(1024)
                       .Add(std::string(1024, 1))
                       .U32(90)
                       .Add(std::string(90, 'Z'))})

bool HasPointsOnEarth(std::span<const std::uint8_t> bytes, auto read) {
  tInput in(bytes);
  bool isOnEarth = true;
  read(in, [&](const tPoiRecord& point) {
    return isOnEarth = std::abs(point.position.x) <= kMercatorMaxX + 1;
  });
  return isOnEarth;
}

bool FuzzPointList(std::span<const std::uint8_t> bytes) {
  return HasPointsOnEarth(bytes, ReadPoiCsv);
}
FUZZ(FuzzPointList, {"-0.1275,51.5072,\"GATSO 30\",,12,Anchor,A1\r\n1e1,-3,x\n",
                     "name,latitude,x,longitude,altitude\nPier,41.5,,-71.3,2"})

bool FuzzPointBoxes(std::span<const std::uint8_t> bytes) {
  return HasPointsOnEarth(bytes, ReadPoiBoxes);
}
FUZZ(FuzzPointBoxes, {tBytes()
                          .U8(1)
                          .U32(57, 9, 9, 0, 0)
                          .U8(2)
                          .U32(16, 1, 1)
                          .Add("ab")
                          .U8(0)
                          .U8(1)
                          .U32(21, 9, 9, 4, 0)})
