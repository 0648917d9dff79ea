#include "graphics/stroke.h"

#include <cmath>
#include <cstdlib>

namespace {

/** The raster seen along the line: `along` and `across` are the two steps in memory. */
struct tTrack {
  tPixel* pixels;
  std::ptrdiff_t along;
  std::ptrdiff_t across;
  int first, last;  // clip along the line
  int low, high;    // clip across it
};

constexpr int kFraction = 30;
constexpr int kInkShift = 5;  // 32 steps of ink a pixel

void DrawLevel(const tRaster& raster, bool level, int at, int from, int to, int width,
               tPixel colour) {
  const int first = at - (width - 1) / 2;
  raster.Fill(
      level ? tRect{from, first, to, first + width - 1} : tRect{first, from, first + width - 1, to},
      colour);
}

/** One step of the line: a short run across it, its ends covered in part. */
inline void DrawAcross(const tTrack& track, tPixel* column, int top, int bottom, tPixel colour) {
  const int firstRow = top >> kInkShift;
  const int lastRow = (bottom - 1) >> kInkShift;
  const auto put = [&](int row, int ink) {
    if (row < track.low || row > track.high) return;
    tPixel& to = column[row * track.across];
    to = ink >= 32 ? colour : Blend(to, colour, ink);
  };
  if (firstRow == lastRow) {
    put(firstRow, bottom - top);
    return;
  }
  put(firstRow, 32 - (top & 31));
  for (int row = firstRow + 1; row < lastRow; ++row) put(row, 32);
  put(lastRow, ((bottom - 1) & 31) + 1);
}

}  // namespace

void DrawStroke(const tRaster& raster, int x1, int y1, int x2, int y2, const tStroke& stroke) {
  if (raster.clip.IsEmpty()) return;
  const std::int64_t dx = static_cast<std::int64_t>(x2) - x1;
  const std::int64_t dy = static_cast<std::int64_t>(y2) - y1;
  const bool flat = std::abs(dx) >= std::abs(dy);
  std::int64_t length = flat ? dx : dy;
  const std::int64_t rise = flat ? dy : dx;

  if (rise == 0 && !stroke.pattern) {
    const int from = flat ? x1 : y1;
    const int to = flat ? x2 : y2;
    DrawLevel(raster, flat, flat ? y1 : x1, std::min(from, to), std::max(from, to), stroke.width,
              stroke.colour);
    return;
  }

  const tRect& clip = raster.clip;
  const tTrack track =
      flat ? tTrack{raster.pixels, 1, raster.stride, clip.left, clip.right, clip.top, clip.bottom}
           : tTrack{raster.pixels, raster.stride, 1, clip.top, clip.bottom, clip.left, clip.right};
  // Always walked upwards, so that a line and its reverse cover the same pixels.
  std::int64_t start = flat ? x1 : y1;
  std::int64_t side = flat ? y1 : x1;
  const bool reversed = length < 0;
  if (reversed) {
    start += length;
    side += rise;
    length = -length;
  }
  const std::int64_t slope = length ? ((reversed ? -rise : rise) << kFraction) / length : 0;
  const double lean = static_cast<double>(slope) / (1 << kFraction);
  const int thickness = static_cast<int>(32 * stroke.width * std::sqrt(1 + lean * lean) + 0.5);
  // The middle of a pixel for odd widths, the border between two for even ones: level parts are
  // sharp.
  const int middle = (stroke.width % 2 ? 16 : 32) - thickness / 2;

  const std::int64_t from = std::max<std::int64_t>(start, track.first);
  const std::int64_t to = std::min<std::int64_t>(start + length, track.last);
  std::int64_t at = (side << kFraction) + slope * (from - start);
  for (std::int64_t i = from; i <= to; ++i, at += slope) {
    const std::int64_t across = at >> (kFraction - kInkShift);
    if (across < (track.low - 512LL) * 32 || across > (track.high + 512LL) * 32) continue;
    tPixel colour = stroke.colour;
    if (stroke.pattern) {
      const auto& p = *stroke.pattern;
      const std::int64_t step = p.phase + (reversed ? start + length - i : i - start);
      if (!(p.bits >> (step % p.length) & 1)) {
        colour = stroke.gap;
        if (colour == kTransparentPixel) continue;
      }
    }
    const int top = static_cast<int>(across) + middle;
    DrawAcross(track, track.pixels + i * track.along, top, top + thickness, colour);
  }
  if (stroke.pattern) {
    stroke.pattern->phase =
        static_cast<int>((stroke.pattern->phase + length) % stroke.pattern->length);
  }
}
