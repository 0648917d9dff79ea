#include "userdata/trail_packing.h"

#include <algorithm>
#include <array>
#include <bit>

#include "core/little_endian.h"
#include "userdata/adaptive_bits.h"

namespace {

/** Packs or unpacks a trail's numbers. A boat goes on as it went: what is kept is how far each
 * point lies from where the two before it lead, mostly a few metres. */
template <class tBits>
class tTrailCoder {
 public:
  explicit tTrailCoder(tBits& bits) : bits(bits) {}

  /** With a packer it reads its arguments, with an unpacker it sets them. */
  void Point(tMercatorPoint& point, bool& connected) {
    Flag(connectedLikelihood, connected);
    const std::uint32_t y = Next(0), x = Next(1);
    std::uint32_t offY = point.y - y, offX = point.x - x;
    Number(offY, 0);
    Number(offX, 1);
    const tMercatorPoint before = last;
    last = {static_cast<std::int32_t>(y + offY), static_cast<std::int32_t>(x + offX)};
    step = {last.y - std::uint32_t(before.y), last.x - std::uint32_t(before.x)};
    point = last;
  }

 private:
  static constexpr int kWidths = 33;  // a number has 0 to 32 bits

  std::uint32_t Next(int axis) const { return (axis ? last.x : last.y) + step[axis]; }

  void Flag(tBitLikelihood& likelihood, bool& value) {
    if constexpr (requires { bits.Take(likelihood); }) {
      value = bits.Take(likelihood);
    } else {
      bits.Put(likelihood, value);
    }
  }
  void Even(std::uint32_t& value, int count) {
    if constexpr (requires { bits.TakeEven(count); }) {
      value = bits.TakeEven(count);
    } else {
      bits.PutEven(value, count);
    }
  }

  /** A signed number: its width, which is much like that of its neighbour, its sign, its bits. */
  void Number(std::uint32_t& number, int axis) {
    bool negative = number >> 31;
    std::uint32_t size = negative ? -number : number;
    const int width = Width(std::bit_width(size), axis);
    if (width == 0) {
      number = 0;
      return;
    }
    Flag(sign[axis], negative);
    // The highest bit is a 1, the next one is worth a guess.
    std::uint32_t value = 1;
    if (width > 1) {
      bool second = size >> (width - 2) & 1;
      Flag(secondBit[width], second);
      value = value << 1 | second;
    }
    if (width > 2) {
      const int rest = width - 2;
      std::uint32_t low = size & ((1U << rest) - 1);
      Even(low, rest);
      value = value << rest | low;
    }
    number = negative ? -value : value;
  }

  int Width(int width, int axis) {
    auto& tree = widths[axis][neighbour];
    int node = 1;
    for (int bit = 5; bit >= 0; --bit) {
      bool value = width >> bit & 1;
      Flag(tree[node], value);
      node = node << 1 | value;
    }
    return neighbour = std::min(node - 64, kWidths - 1);
  }

  tBits& bits;
  tMercatorPoint last;
  std::array<std::uint32_t, 2> step{};
  int neighbour = 0;

  tBitLikelihood connectedLikelihood;
  std::array<tBitLikelihood, 2> sign;
  std::array<tBitLikelihood, kWidths> secondBit;
  std::array<std::array<std::array<tBitLikelihood, 64>, kWidths>, 2> widths;
};

constexpr int kHead = 4;           // the number of points
constexpr int kLongestPoint = 12;  // bytes that one more point may take

}  // namespace

tPackedTrail PackTrail(const tTrailPoints& track, int first, int maxPoints, int maxBytes) {
  tPackedTrail packed;
  const int end = first + std::min(maxPoints, track.Count() - first);
  tBitPacker bits;
  tTrailCoder coder(bits);
  for (int i = first; i < end && kHead + bits.Size() + kLongestPoint <= maxBytes; ++i) {
    tMercatorPoint point = track.points[i];
    bool connected = track.connected[i];
    coder.Point(point, connected);
    ++packed.points;
  }
  const tByteArray body = bits.Finish();
  packed.bytes.resize(kHead + body.size());
  StoreLittle(packed.bytes.data(), packed.points);
  std::ranges::copy(body, packed.bytes.begin() + kHead);
  return packed;
}

bool UnpackTrail(std::span<const std::uint8_t> bytes, tTrailPoints& track, int maxPoints) {
  if (bytes.size() < kHead) return false;
  const int before = track.Count();
  const auto count = LoadLittle<std::int32_t>(bytes.data());
  if (count < 0 || count > maxPoints - before) return false;

  track.points.reserve(before + count);
  track.connected.reserve(before + count);
  tBitUnpacker bits(bytes.subspan(kHead));
  tTrailCoder coder(bits);
  for (int i = 0; i < count && !bits.RanOut(); ++i) {
    tMercatorPoint point;
    bool connected = false;
    coder.Point(point, connected);
    track.Append(point, connected);
  }
  if (!bits.RanOut()) return true;
  track.points.resize(before);
  track.connected.resize(before);
  return false;
}
