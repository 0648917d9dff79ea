#include "radar/link/scanner_image.h"

#include <algorithm>
#include <numeric>

#include "core/geo/integer_maths.h"
#include "core/trace.h"

namespace {

constexpr int kRadius = tScannerImage::kRadius;
enum { kTopRight, kBottomRight, kBottomLeft, kTopLeft, kQuadrants };

/** Pixels inside the circle in each row of a quarter, from the rim to the middle. The module's own
 *  numbers: no formula gives exactly these. */
constexpr std::uint8_t kRowLengths[kRadius] = {
    16,  27,  35,  41,  47,  52,  56,  60,  64,  67,  71,  74,  77,  80,  83,  85,  88,  90,  93,
    95,  98,  100, 102, 104, 106, 108, 110, 112, 114, 116, 118, 119, 121, 123, 124, 126, 128, 129,
    131, 132, 134, 135, 137, 138, 140, 141, 142, 144, 145, 146, 148, 149, 150, 152, 153, 154, 155,
    156, 158, 159, 160, 161, 162, 163, 164, 165, 166, 167, 168, 169, 170, 171, 172, 173, 174, 175,
    176, 177, 178, 179, 180, 181, 182, 182, 183, 184, 185, 186, 187, 187, 188, 189, 190, 190, 191,
    192, 193, 193, 194, 195, 196, 196, 197, 198, 198, 199, 200, 200, 201, 202, 202, 203, 204, 204,
    205, 205, 206, 207, 207, 208, 208, 209, 210, 210, 211, 211, 212, 212, 213, 213, 214, 214, 215,
    215, 216, 216, 217, 217, 218, 218, 219, 219, 220, 220, 220, 221, 221, 222, 222, 222, 223, 223,
    224, 224, 224, 225, 225, 226, 226, 226, 227, 227, 227, 228, 228, 228, 229, 229, 229, 230, 230,
    230, 230, 231, 231, 231, 232, 232, 232, 232, 233, 233, 233, 233, 234, 234, 234, 234, 235, 235,
    235, 235, 235, 236, 236, 236, 236, 236, 236, 237, 237, 237, 237, 237, 237, 238, 238, 238, 238,
    238, 238, 238, 238, 239, 239, 239, 239, 239, 239, 239, 239, 239, 239, 239, 240, 240, 240, 240,
    240, 240, 240, 240, 240, 240, 240, 240, 240, 240, 240, 240,
};
static_assert(std::accumulate(kRowLengths, std::end(kRowLengths), 0) == 45306, "as in a frame");

}  // namespace

void tScannerImage::Count(int quadrant) {
  ++frames;
  if (quadrant != expected) {
    DbgPrintf("Quad %d Dropped", quadrant);
    DbgPrintf("Quads %d of %d Dropped", ++dropped, frames);
  }
  expected = (quadrant + 1) % kQuadrants;
}

// A frame's rows are the picture's columns, from right to left. Its pixels have two bits, inverted,
// and the first of four lies lowest in their byte. A module takes them from the top of each byte
// when it leaves out the corners, so its columns count backwards within every four.
void tScannerImage::Decode(scanner::tBytes frame, bool masked) {
  const int quadrant = frame[scanner::kQuadrantAt];
  if (frame[scanner::kPackingAt] != scanner::kQuadrantPacking) return;
  if (quadrant >= kQuadrants) return DbgPrintf("Bad radar image header");
  Count(quadrant);

  const bool isRight = quadrant == kTopRight || quadrant == kBottomRight;
  const bool isTop = quadrant == kTopRight || quadrant == kTopLeft;
  const scanner::tBytes payload = frame.subspan(scanner::kFrameHeader);
  std::size_t taken = 0;
  const auto nextEcho = [&] {
    const std::uint8_t four = ~payload[taken / 4];
    return static_cast<std::uint8_t>((four << 2 * (taken++ % 4)) & 0xC0);
  };

  for (int row = 0; row < kRadius; ++row) {
    const int length = masked ? kRowLengths[isRight ? row : kRadius - 1 - row] : kRadius;
    const int first = isTop ? kRadius - length : 0;
    std::uint8_t* top =
        &pixels[(isTop ? 0 : kRadius * kSide) + (isRight ? kSide : kRadius) - 1 - row];
    for (int column = 0; column < kRadius; ++column) {
      top[(column ^ 3) * kSide] = column >= first && column < first + length ? nextEcho() : 0;
    }
  }
  isWhole = quadrant == kTopLeft;
}

void tScannerImage::Clear() {
  std::ranges::fill(pixels, 0);
  isWhole = false;
}

tByteArray tScannerImage::Spoke(int degrees, int offsetX, int offsetY) const {
  constexpr int kOne = 65536;
  const int middleX = kRadius + kRadius * offsetX / 100;
  const int middleY = kRadius + kRadius * offsetY / 100;
  const int across = CosDeg16(degrees), down = SinDeg16(degrees);
  tByteArray samples(kRadius);
  for (int r = 0; r < kRadius; ++r) {
    const int x = middleX + r * across / kOne, y = middleY + r * down / kOne;
    if (std::min(x, y) < 0 || std::max(x, y) >= kSide) break;
    samples[r] = pixels[y * kSide + x];
  }
  return samples;
}
