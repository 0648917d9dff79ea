#include "map/database/at5/raster_tile.h"

#include <algorithm>
#include <cstring>
#include <mutex>

#include "codec/jpeg2000/jpeg2000_tile_decoder.h"
#include "kernel/mutex.h"
#include "map/database/at5/height_coding.h"

namespace {

using tTile = tAT5RasterTile;

/** A length out of range leaves its bytes unread. */
tTile::tBytes ReadCounted(tAT5Reader& in, std::uint32_t shortest, std::uint32_t tooLong) {
  const std::uint32_t length = in.UInt32();
  if (length < shortest || length >= tooLong) return {};
  tTile::tBytes bytes{in.Bytes(static_cast<std::int32_t>(length))};
  if (bytes.block) bytes.length = static_cast<std::int32_t>(length);
  return bytes;
}

/** What decoding needs besides the tile. Kept from the first tile on. */
class tTileDecoder {
 public:
  bool Decode(const tTile& tile, std::span<std::uint16_t> samples);

 private:
  /** Heights are coded with a column more, for the slope of the first. */
  static constexpr int kWorkSamples = (tTile::kLargestSide + 1) * tTile::kLargestSide + 64;

  bool DecodeHuffman(const tTile& tile, std::span<std::uint16_t> grid);

  tMutex mutex;
  tRefArray<std::uint16_t> work;
  tTileHuffmanTree tree;
};

bool tTileDecoder::Decode(const tTile& tile, std::span<std::uint16_t> samples) {
  const std::lock_guard lock(mutex);
  if (!work && !work.Allocate(kWorkSamples)) return false;
  const std::span grid(work.Get(), samples.size() + tile.height);
  switch (tile.coding) {
    case tTile::kJpeg2000: {
      tJpeg2000TileDecoder* decoder = tJpeg2000TileDecoder::GetInstance();
      if (!decoder) return false;
      // The rows before a fault are better than none.
      decoder->DecodeTile(tile.data.block.Get(), tile.data.length, tile.width, work.Get());
      std::copy_n(work.Get(), samples.size(), samples.begin());
      return true;
    }
    case tTile::kBitFields:
      if (!UnpackTileBits(tile.data.Span(), grid)) return false;
      break;
    case tTile::kHuffman:
      if (!DecodeHuffman(tile, grid)) return false;
      break;
    default:  // not coded
      if (tile.data.Span().size() < samples.size_bytes()) return false;
      std::memcpy(samples.data(), tile.data.block.Get(), samples.size_bytes());
      return true;
  }
  MarkTileSlopes(grid, tile.width, samples);
  ApplyTileMask(tile.noDataRuns.Span(), samples);
  return true;
}

bool tTileDecoder::DecodeHuffman(const tTile& tile, std::span<std::uint16_t> grid) {
  tree.UseWeights(tile.weights.Span());
  const auto runs = tree.Decode(tile.data.Span(), {reinterpret_cast<std::uint8_t*>(work.Get()),
                                                   kWorkSamples * sizeof(std::uint16_t)});
  const int length = kTileStepsHead + static_cast<int>(grid.size());
  const tRefArray<std::uint8_t> block(length);
  const std::span steps(block.Get(), block ? length : 0);
  if (!block || !ExpandTileRuns(runs, steps)) return false;
  PredictTileSamples(steps, tile.width + 1, grid);
  return true;
}

}  // namespace

void tAT5RasterTile::Read(tAT5Reader& in, std::uint32_t flags) {
  if (flags & 0x4) kind = in.UInt32();
  if (flags & 0x2) coding = static_cast<std::uint8_t>(in.UInt32());
  if (flags & 0x1) in.UInt32();
  if (flags & 0x8) width = in.Int16(), height = in.Int16();
  if (flags & 0x10) in.UInt32();
  if (flags & 0x20) in.UInt32();
  if (flags & 0x40) lowest = in.Int32();
  if (flags & 0x80) highest = in.Int32();
  if (flags & 0x100) in.Int32();
  if (flags & 0x200) in.Int32();
  if (flags & 0x400) {
    if (tBytes own = ReadCounted(in, 1, 0x10000); own.block) weights = std::move(own);
  }
  if (flags & 0x800) data = ReadCounted(in, 1, 0x80000), noDataRuns = {};
  if (flags & 0x1000) noDataRuns = ReadCounted(in, 10, 0x80000);
}

void DecodeRasterTile(tAT5RasterTile& tile) {
  static tTileDecoder& decoder = *new tTileDecoder;
  const auto isSide = [](int n) { return n > 0 && n <= tTile::kLargestSide; };
  tile.samples = {};
  if (isSide(tile.width) && isSide(tile.height) && tile.data.block) {
    const int count = tile.width * tile.height;
    const tRefArray<std::uint16_t> samples(count);
    if (samples && decoder.Decode(tile, {samples.Get(), std::size_t(count)}))
      tile.samples = samples;
  }
  tile.weights = tile.data = tile.noDataRuns = {};
}
