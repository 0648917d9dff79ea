#include "core/geo/view_warp.h"

#include <algorithm>
#include <bit>

#include "core/geo/rgb555_surface.h"
#include "core/geo/view_transform.h"
#include "core/kernel_lock.h"

namespace {

/** Positions in the flat picture count in 1/1024 of a pixel. */
constexpr int32_t kFractionBits = 10;

/** A pixel with room between its colours, so that up to 16 of them are added in one go. */
constexpr uint32_t Spread(uint32_t pixel) {
  return (pixel & 0x1F) | (pixel & 0x3E0) << 5 | (pixel & 0x7C00) << 10;
}
/** The sum of 2^log2Count spread pixels as one pixel again. */
constexpr uint16_t Mean(uint32_t sum, int log2Count) {
  sum >>= log2Count;
  return static_cast<uint16_t>((sum & 0x1F) | (sum >> 5 & 0x3E0) | (sum >> 10 & 0x7C00));
}

/** The flat picture as seen from its origin. Beyond its edges the last pixel goes on. */
class tFlatPicture {
 public:
  tFlatPicture(const tRgb555Surface& surface, const tScreenPoint& origin)
      : picture(surface), corner(origin) {}

  bool IsBelow(int32_t row) const { return row + corner.y >= picture.height; }
  int32_t LastRow() const { return picture.height - 1 - corner.y; }

  const uint16_t* Row(int32_t row) const {
    return picture.Row(std::clamp(row + corner.y, 0, picture.height - 1));
  }
  int32_t Column(int32_t column) const {
    return std::clamp(column + corner.x, 0, picture.width - 1);
  }

 private:
  const tRgb555Surface& picture;
  tScreenPoint corner;
};

/** One row of the tilted picture and where its pixels lie in the flat one. */
struct tWarpedRow {
  const tFlatPicture& flat;
  /** Row of the flat picture, and quarters of a row that it lies higher. */
  int32_t row;
  int32_t quartersUp;
  /** Flat pixels for a tilted one, in 1/1024. */
  int32_t ratio;
  int32_t halfWidth;

  int32_t Across(int32_t k) const { return (k - halfWidth) * ratio; }
  int32_t Column(int32_t k) const { return flat.Column(halfWidth + (Across(k) >> kFractionBits)); }

  void CopyNearest(uint16_t* target, int32_t first, int32_t last) const {
    const uint16_t* source = flat.Row(row);
    for (int32_t k = first; k < last; ++k) target[k] = source[Column(k)];
  }

  /** Far away, where `rows` rows of the flat picture make one: the mean of some of them. */
  void CopyMean(uint16_t* target, int32_t first, int32_t last, int32_t rows) const {
    int32_t step = 1;
    for (; rows > 16; rows /= 2) step *= 2;
    const int log2Count = std::bit_width(static_cast<uint32_t>(rows)) - 1;
    const uint16_t* sources[16];
    const int32_t count = 1 << log2Count;
    for (int32_t i = 0; i < count; ++i) sources[i] = flat.Row(row + i * step);
    for (int32_t k = first; k < last; ++k) {
      const int32_t column = Column(k);
      uint32_t sum = 0;
      for (int32_t i = 0; i < count; ++i) sum += Spread(sources[i][column]);
      target[k] = Mean(sum, log2Count);
    }
  }

  /** Near by, where a flat pixel covers several: blends it with its neighbours in quarters. */
  void CopyBlended(uint16_t* target, int32_t first, int32_t last) const {
    const uint16_t* here = flat.Row(row);
    const uint16_t* above = flat.Row(row - 1);
    for (int32_t k = first; k < last; ++k) {
      const uint32_t quarters = (Across(k) & ((1 << kFractionBits) - 1)) >> (kFractionBits - 2);
      const int32_t left = Column(k);
      const int32_t right = flat.Column(halfWidth + (Across(k) >> kFractionBits) + 1);
      const uint32_t lower = (4 - quarters) * Spread(here[left]) + quarters * Spread(here[right]);
      const uint32_t upper = (4 - quarters) * Spread(above[left]) + quarters * Spread(above[right]);
      target[k] = Mean((4 - quartersUp) * lower + quartersUp * upper, 4);
    }
  }
};

}  // namespace

void tViewTransform::WarpPerspective(const tRgb555Surface& source, const tScreenPoint& sourceOrigin,
                                     const tRgb555Surface& target, const tScreenPoint& targetOrigin,
                                     bool smooth) const {
  const int32_t height = perspectiveSize.y;
  const int32_t first = std::max(0, -targetOrigin.x);
  const int32_t last = std::min<int32_t>(perspectiveSize.x, target.width - targetOrigin.x);
  if (first >= last || source.width <= 0 || source.height <= 0) return;

  const tFlatPicture flat(source, sourceOrigin);
  int32_t previousRow = 0;
  bool isSky = false;
  for (int32_t up = 0; up < height; ++up) {
    KernelSafePoint();
    const int32_t ratio = (EyeDistance() << kFractionBits) / (height - up);
    const int32_t ahead = up * ratio;
    const int32_t row = height - (ahead >> kFractionBits) - kFlatRowsBelow;
    isSky = isSky || row + sourceOrigin.y <= 1;
    const bool isBelow = !isSky && flat.IsBelow(row);
    const int32_t rows = up == 0 ? 0 : previousRow - row;
    previousRow = isBelow ? flat.LastRow() : row;

    const int32_t targetRow = targetOrigin.y + height - 1 - up;
    if (targetRow < 0 || targetRow >= target.height) continue;
    uint16_t* pixels = target.Row(targetRow) + targetOrigin.x;
    if (isSky || isBelow) {
      std::fill(pixels + first, pixels + last, isSky ? kSkyPixel : kBeyondTheMapPixel);
      continue;
    }
    const int32_t quartersUp = (ahead & ((1 << kFractionBits) - 1)) >> (kFractionBits - 2);
    const tWarpedRow warped{flat, row, quartersUp, ratio, perspectiveSize.x >> 1};
    if (!smooth) {
      warped.CopyNearest(pixels, first, last);
    } else if (rows >= 3) {
      warped.CopyMean(pixels, first, last, rows);
    } else {
      warped.CopyBlended(pixels, first, last);
    }
  }
}
