#include "map/database/at5/height_coding.h"

#include <algorithm>

#include "core/kernel_lock.h"
#include "core/little_endian.h"
#include "map/database/at5/raster_tile.h"

namespace {

/** What follows a length of 32 bits, as far as it is there. */
std::span<const std::uint8_t> Counted(std::span<const std::uint8_t> bytes) {
  if (bytes.size() < 4) return {};
  return bytes.subspan(
      4, std::min<std::size_t>(LoadLittle<std::uint32_t>(bytes.data()), bytes.size() - 4));
}

}  // namespace

void tTileHuffmanTree::UseWeights(std::span<const std::uint8_t> weights) {
  if (weights.size() < kSymbols * sizeof(std::int32_t)) return;
  if (std::ranges::equal(weights, builtFrom)) return;
  builtFrom.assign(weights.begin(), weights.end());

  struct tNode {
    std::uint16_t number;
    std::int32_t weight;
  };
  std::array<tNode, kSymbols> open;
  for (std::uint16_t i = 0; i < kSymbols; ++i) {
    open[i] = {i, LoadLittle<std::int32_t>(&weights[i * sizeof(std::int32_t)])};
  }
  for (int n = kSymbols; n > 1; --n) {
    // Not always the two lightest, but the two that the codes of the files were made with.
    int a = 0, b = 1;
    for (int j = 2; j < n; ++j) {
      if (open[j].weight < open[b].weight) {
        b = j;
      } else if (open[j].weight < open[a].weight) {
        a = j;
      }
    }
    const int row = kSymbols - n;
    children[row] = {open[a].number, open[b].number};
    open[std::min(a, b)] = {
        static_cast<std::uint16_t>(kSymbols + row),
        static_cast<std::int32_t>(std::int64_t{open[a].weight} + open[b].weight)};
    open[std::max(a, b)] = open[n - 1];
  }
}

std::span<std::uint8_t> tTileHuffmanTree::Decode(std::span<const std::uint8_t> in,
                                                 std::span<std::uint8_t> out) const {
  if (builtFrom.empty()) return {};
  std::size_t filled = 0;
  int node = kRoot;
  for (const std::uint8_t byte : in) {
    KernelSafePoint();
    for (int bit = 7; bit >= 0; --bit) {
      node = children[node - kSymbols][byte >> bit & 1];
      if (node >= kSymbols) continue;
      if (filled == out.size()) return out;
      out[filled++] = static_cast<std::uint8_t>(node);
      node = kRoot;
    }
  }
  return out.first(filled);
}

bool ExpandTileRuns(std::span<const std::uint8_t> in, std::span<std::uint8_t> out) {
  constexpr std::uint8_t kRun = 0x80;
  constexpr std::size_t kPlainHead = 4;
  in = Counted(in);
  std::size_t filled = 0;
  for (std::size_t i = 0; i < in.size() && filled < out.size(); ++i) {
    if (i < kPlainHead || in[i] != kRun) {
      out[filled++] = in[i];
    } else if (++i < in.size()) {
      const std::size_t count = std::min<std::size_t>(in[i], out.size() - filled);
      std::fill_n(out.begin() + filled, count, in[i - 2]);
      filled += count;
    }
  }
  return filled == out.size();
}

void PredictTileSamples(std::span<const std::uint8_t> steps, int columns,
                        std::span<std::uint16_t> grid) {
  const int shift = steps[0] & 31;
  const auto after = [&](std::uint16_t sample, std::size_t i) {
    const std::uint32_t step = static_cast<std::int8_t>(steps[kTileStepsHead + i]);
    return static_cast<std::uint16_t>(sample + (step << shift));
  };
  grid[0] = LoadLittle<std::uint16_t>(&steps[1]) + tAT5RasterTile::kSeaLevel;
  for (std::size_t row = 0; row < grid.size(); row += columns) {
    KernelSafePoint();
    if (row > 0) grid[row] = after(grid[row - columns], row);
    for (std::size_t i = row + 1; i < row + columns; ++i) grid[i] = after(grid[i - 1], i);
  }
}

bool UnpackTileBits(std::span<const std::uint8_t> in, std::span<std::uint16_t> grid) {
  if (in.size() < 2) return false;
  const int width = in[0], shift = in[1];
  if (width > 16 || shift > 16 || (in.size() - 2) * 8 < grid.size() * width) return false;
  const std::uint8_t* next = in.data() + 2;
  std::uint32_t bits = 0;
  int held = 0;
  for (std::uint16_t& sample : grid) {
    for (; held < width; held += 8) bits = bits << 8 | *next++;
    held -= width;
    sample = static_cast<std::uint16_t>((bits >> held & ((1u << width) - 1)) << shift);
  }
  return true;
}

void MarkTileSlopes(std::span<const std::uint16_t> grid, int width,
                    std::span<std::uint16_t> samples) {
  const std::uint16_t* from = grid.data();
  for (std::size_t row = 0; row < samples.size(); row += width, from += width + 1) {
    KernelSafePoint();
    for (int x = 0; x < width; ++x) {
      const auto west = static_cast<std::int16_t>(from[x]);
      const auto here = static_cast<std::int16_t>(from[x + 1]);
      samples[row + x] = from[x + 1] | (here > west ? tAT5RasterTile::kHigher : 0) |
                         (here < west ? tAT5RasterTile::kLower : 0);
    }
  }
}

void ApplyTileMask(std::span<const std::uint8_t> runs, std::span<std::uint16_t> samples) {
  constexpr std::uint8_t kHasData = 0x80;
  runs = Counted(runs);
  if (runs.empty()) return;
  for (const std::uint8_t run : runs.subspan(1)) {
    const std::size_t count = std::min<std::size_t>(run & ~kHasData, samples.size());
    if (!(run & kHasData)) {
      for (std::uint16_t& sample : samples.first(count)) sample |= tAT5RasterTile::kNoData;
    }
    samples = samples.subspan(count);
  }
}
