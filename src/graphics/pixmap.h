#pragma once

#include "core/ref.h"
#include "graphics/pixel.h"
#include "graphics/rect.h"

/** A picture of screen pixels, top row first. Copies share the pixels. Whoever writes them directly
 *  keeps inside `width` x `height`; no lock of a canvas covers it. */
struct tPixmap : tOnDeviceHeap {
  tPixel* pixels = nullptr;
  std::int16_t width = 0;
  std::int16_t height = 0;
  std::int32_t stride = 0;  // pixels from one row to the next

  tPixmap() = default;
  /** Pixels start undefined. Empty when the heap is full or a side is not 1 to 16,384. */
  explicit tPixmap(tSize size);
  /** Pixels that lie elsewhere and outlive the picture, without gaps between rows. */
  tPixmap(const tPixel* pixels, tSize size);

  explicit operator bool() const { return pixels != nullptr; }
  tSize Size() const { return {width, height}; }
  tPixel* Row(int y) const { return pixels + static_cast<std::ptrdiff_t>(y) * stride; }
  void Fill(tPixel pixel) const;

 private:
  tRefArray<tPixel> block;
};

/** A picture of palette indexes; 255 is transparent. Copies share the pixels. */
struct tBitmap : tOnDeviceHeap {
  tRefArray<std::uint8_t> pixels;
  std::int16_t width = 0;
  std::int16_t height = 0;

  tBitmap() = default;
  /** As for a pixmap. */
  explicit tBitmap(tSize size);

  explicit operator bool() const { return static_cast<bool>(pixels); }
  tSize GetSize() const { return {width, height}; }
  std::uint8_t* Row(int y) const { return pixels.Get() + static_cast<std::ptrdiff_t>(y) * width; }
};
