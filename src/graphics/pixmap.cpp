#include "graphics/pixmap.h"

#include "core/kernel_lock.h"
#include "graphics/raster.h"

namespace {

constexpr int kLongestSide = 16384;

bool IsPictureSize(tSize size) {
  return !size.IsEmpty() && size.width <= kLongestSide && size.height <= kLongestSide;
}

}  // namespace

tPixmap::tPixmap(tSize size) {
  if (!IsPictureSize(size) || !block.Allocate(size.width * size.height)) return;
  pixels = block.Get();
  width = static_cast<std::int16_t>(size.width);
  height = static_cast<std::int16_t>(size.height);
  stride = size.width;
}

tPixmap::tPixmap(const tPixel* pixels, tSize size)
    : pixels(const_cast<tPixel*>(pixels)),
      width(static_cast<std::int16_t>(size.width)),
      height(static_cast<std::int16_t>(size.height)),
      stride(size.width) {}

void tPixmap::Fill(tPixel pixel) const {
  for (int y = 0; y < height; ++y) {
    FillPixels(Row(y), width, pixel);
    KernelSafePoint();
  }
}

tBitmap::tBitmap(tSize size) {
  if (!IsPictureSize(size) || !pixels.Allocate(size.width * size.height)) return;
  width = static_cast<std::int16_t>(size.width);
  height = static_cast<std::int16_t>(size.height);
}
