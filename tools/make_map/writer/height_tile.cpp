#include <array>
#include <bit>
#include <cmath>

#include "make_map/writer/bytes.h"
#include "make_map/writer/tile_coding.h"

namespace mapmaker {
namespace {

constexpr int kSeaLevel = 512;
using tHeights = std::span<const std::optional<int>>;

struct tBits {
  std::vector<uint8_t> bytes;
  int free = 0;

  void Add(bool bit) {
    if (free == 0) bytes.push_back(0), free = 8;
    bytes.back() |= bit << --free;
  }
};

/** Each row begins with the left neighbour of its first sample, against which that is shaded. */
std::vector<int> CodedGrid(int width, tHeights metres) {
  std::vector<int> grid;
  for (size_t i = 0; i < metres.size(); ++i) {
    const int sample = metres[i].value_or(0) + kSeaLevel;
    if (i % width == 0) grid.push_back(sample);
    grid.push_back(sample);
  }
  return grid;
}

std::vector<uint8_t> BitFields(const std::vector<int>& grid) {
  constexpr int kShift = 1;  // the least that the format allows
  const int bits = std::bit_width(static_cast<unsigned>(std::ranges::max(grid) >> kShift));
  tBits out{{static_cast<uint8_t>(bits), kShift}};
  for (int sample : grid) {
    for (int bit = bits - 1; bit >= 0; --bit) out.Add(sample >> kShift >> bit & 1);
  }
  return out.bytes;
}

/** Each sample as the difference to its left neighbour, the first of a row to the one below. */
std::vector<uint8_t> Differences(std::vector<int> grid, size_t columns) {
  const auto from = [&](size_t i) { return grid[i % columns == 0 ? i - columns : i - 1]; };
  int steepest = 0, shift = 0;
  for (size_t i = 1; i < grid.size(); ++i) {
    steepest = std::max(steepest, std::abs(grid[i] - from(i)));
  }
  while (steepest > (shift == 0 ? INT8_MAX : (INT8_MAX - 1) << shift)) ++shift;
  tBytes out;
  out.U8(shift).U16(grid[0] - kSeaLevel).U16(0).U8(0);
  for (size_t i = 1; i < grid.size(); ++i) {
    const int steps = static_cast<int>(std::lround(std::ldexp(grid[i] - from(i), -shift)));
    grid[i] = from(i) + (steps << shift);  // what the unit will have, so that errors do not add up
    out.U8(steps);
  }
  return out.All();
}

std::vector<uint8_t> WithLength(const tBytes& bytes) {
  return tBytes().U32(bytes.Size()).Append(bytes).All();
}

std::vector<uint8_t> Runs(const std::vector<uint8_t>& bytes) {
  constexpr size_t kPlainHead = 4;
  constexpr int kRunMark = 0x80;
  tBytes out;
  out.Append(std::span(bytes).first(kPlainHead));
  for (size_t i = kPlainHead; i < bytes.size();) {
    size_t more = 0;
    while (more < UINT8_MAX && i + more + 1 < bytes.size() && bytes[i + more + 1] == bytes[i]) {
      ++more;
    }
    out.U8(bytes[i++]);
    if (more > 2) out.U8(kRunMark).U8(more), i += more;
  }
  return WithLength(out);
}

/** The code of each byte, last bit first. The unit does not always join the two lightest nodes,
 *  and the codes have to be those of its tree. */
std::array<std::vector<bool>, 256> HuffmanCodes(const std::array<int, 256>& weights) {
  struct tNode {
    int weight;
    std::vector<int> leaves;
  };
  std::array<std::vector<bool>, 256> codes;
  std::vector<tNode> nodes;
  for (int byte = 0; byte < 256; ++byte) nodes.push_back({weights[byte], {byte}});
  while (nodes.size() > 1) {
    size_t zero = 0, one = 1;
    for (size_t i = 2; i < nodes.size(); ++i) {
      if (nodes[i].weight < nodes[one].weight) {
        one = i;
      } else if (nodes[i].weight < nodes[zero].weight) {
        zero = i;
      }
    }
    tNode joined{nodes[zero].weight + nodes[one].weight, {}};
    for (size_t child : {zero, one}) {
      for (int leaf : nodes[child].leaves) {
        codes[leaf].push_back(child == one);
        joined.leaves.push_back(leaf);
      }
    }
    nodes[std::min(zero, one)] = joined;
    std::swap(nodes[std::max(zero, one)], nodes.back());
    nodes.pop_back();
  }
  return codes;
}

void CodeByHuffman(const std::vector<uint8_t>& bytes, tTileRecord& tile) {
  std::array<int, 256> weights;
  weights.fill(1);
  for (uint8_t byte : bytes) ++weights[byte];
  const auto codes = HuffmanCodes(weights);
  tBits bits;
  for (uint8_t byte : bytes) {
    for (auto bit = codes[byte].rbegin(); bit != codes[byte].rend(); ++bit) bits.Add(*bit);
  }
  tBytes table;
  for (int weight : weights) table.U32(weight);
  tile.weights = table.All();
  tile.data = bits.bytes;
}

std::vector<uint8_t> Mask(tHeights metres) {
  constexpr int kKnown = 0x80;
  constexpr size_t kShortest = 6;
  if (std::ranges::count(metres, std::optional<int>()) == 0) return {};
  tBytes out;
  out.U8(0);
  for (size_t i = 0; i < metres.size();) {
    const bool known = metres[i].has_value();
    int run = 0;
    for (; run < INT8_MAX && i < metres.size() && metres[i].has_value() == known; ++i) ++run;
    out.U8(run | (known ? kKnown : 0));
  }
  while (out.Size() < kShortest) out.U8(kKnown);
  return WithLength(out);
}

}  // namespace

tTileRecord HeightTile(int width, int height, tHeights metres, tTileCoding coding) {
  const std::vector<int> grid = CodedGrid(width, metres);
  tTileRecord tile{.coding = coding,
                   .width = width,
                   .height = height,
                   .lowestMetres = std::ranges::min(grid) - kSeaLevel,
                   .highestMetres = std::ranges::max(grid) - kSeaLevel,
                   .mask = Mask(metres)};
  if (coding == tTileCoding::BitFields) {
    tile.data = BitFields(grid);
  } else {
    CodeByHuffman(Runs(Differences(grid, width + 1)), tile);
  }
  return tile;
}

}  // namespace mapmaker
