#include "map/database/at5/tile_cache.h"
#include "map/database/map_test.h"

namespace {

using tTile = tAT5RasterTile;

/** With all weights alike but one. */
struct tHuffmanCode {
  explicit tHuffmanCode(int commonest) {
    std::vector<std::pair<int, std::vector<int>>> open;
    for (int i = 0; i < 256; ++i) {
      open.push_back({i == commonest ? 1000 : 1, {i}});
      weights.U32(open.back().first);
    }
    for (; open.size() > 1; open.pop_back()) {
      std::size_t a = 0, b = 1;
      for (std::size_t j = 2; j < open.size(); ++j) {
        if (open[j].first < open[b].first)
          b = j;
        else if (open[j].first < open[a].first)
          a = j;
      }
      auto both = open[a];
      both.first += open[b].first;
      for (const int symbol : open[a].second) codes[symbol].insert(0, "0");
      for (const int symbol : open[b].second)
        codes[symbol].insert(0, "1"), both.second.push_back(symbol);
      open[std::min(a, b)] = both;
      std::swap(open[std::max(a, b)], open.back());
    }
  }
  tBytes Encode(const tBytes& steps) const {
    std::string bits;
    const tBytes counted = tBytes().U32(steps.size()).Add(steps);
    for (const unsigned char byte : counted) bits += codes[byte];
    tBytes bytes;
    for (bits += "0000000"; bits.size() >= 8; bits.erase(0, 8))
      bytes.U8(std::stoi(bits.substr(0, 8), nullptr, 2));
    return bytes;
  }

  tBytes weights;
  std::string codes[256];
};

tBytes TileOf(int coding, int width, int height, const tBytes& data, const tBytes& weights = {},
              const tBytes& mask = {}) {
  tBytes tile;
  tile.Head(0, 0x1C0A).U32(coding).U16(width, height);
  for (const tBytes& part : {weights, data, mask}) tile.U32(part.size()).Add(part);
  return tile;
}

std::vector<int> Decoded(const tBytes& bytes) {
  tReaderOf in(bytes);
  tTile tile;
  ReadObject(in, tile);
  DecodeRasterTile(tile);
  return {tile.samples.Get(), tile.samples.Get() + tile.samples.Size()};
}

}  // namespace

TEST(RasterTile, BitFieldsGiveHeightsWithTheirSlopes) {
  EXPECT_THAT(Decoded(TileOf(15, 3, 1, tBytes().U8(8, 0, 10, 12, 12, 11))),
              ElementsAre(0x800C, 12, 0x400B));
  EXPECT_THAT(Decoded(TileOf(15, 1, 2, tBytes().U8(4, 1, 0xA5, 0x33))), ElementsAre(0x400A, 6));
}

TEST(RasterTile, EachHuffmanTileIsDecodedByItsOwnWeightsOrTheLastOnes) {
  const tBytes steps = tBytes().U8(1).U16(100).U8(0, 0, 0, 5, 0x80, 2, -1, 0, 0x80, 2);
  const tBytes mask = tBytes().U32(6).U8(0, 0x84, 0x01, 0x80, 0x80, 0x80);
  for (const auto& [commonest, hasWeights] : {std::pair(0, true), {200, true}, {200, false}}) {
    const tHuffmanCode code(commonest);
    EXPECT_THAT(
        Decoded(TileOf(0xF0, 3, 2, code.Encode(steps), hasWeights ? code.weights : tBytes(), mask)),
        ElementsAre(0x8000 + 622, 0x8000 + 632, 0x8000 + 642, 610, 0xC000 + 610, 610));
  }
}

TEST(RasterTile, TheLargestIsDecodedAndBrokenOnesAreNot) {
  const tBytes whole = tBytes().U8(8, 1).Add(std::string(513 * 512, 7));
  EXPECT_EQ(Decoded(TileOf(15, 512, 512, whole)), std::vector(512 * 512, 14));
  const tHuffmanCode code(0);
  for (const tBytes& broken :
       {TileOf(15, 513, 1, whole), TileOf(15, 0, 0, whole),
        TileOf(15, 4, 4, tBytes().U8(8, 0, 1, 2)),
        TileOf(0xF0, 4, 4, code.Encode(tBytes().U8(0, 0, 0, 0, 0, 1, 0x80)), code.weights)}) {
    EXPECT_THAT(Decoded(broken), ElementsAre());
  }
}

TEST(TileCache, TheOldestGoesUnlessThePictureHasUsedIt) {
  tAT5TileCache cache;
  const auto get = [&](int map, bool decode) {
    tReaderOf in(tBytes().U32(4).U8(8, 0, 1, 1));
    tTile pattern;
    pattern.mask = pattern.kReadOnce | 0x800;
    pattern.coding = tTile::kBitFields, pattern.width = pattern.height = 1;
    return static_cast<bool>(cache.GetTile(map, in, pattern, decode).samples);
  };
  for (int map = 0; map < cache.kTiles; ++map) get(map, true);
  cache.BeginPicture();
  EXPECT_TRUE(get(0, false));
  get(cache.kTiles, true);
  EXPECT_TRUE(get(0, false));
  EXPECT_FALSE(get(1, false));
  EXPECT_TRUE(get(2, false));
}
