#pragma once

#include <algorithm>
#include <cstring>

#include "graphics/pixel.h"
#include "graphics/rect.h"

/** Writes n equal pixels. */
inline void FillPixels(tPixel* to, int n, tPixel colour) {
  constexpr int kAtOnce = 8;
  if (n < kAtOnce) {
    while (n-- > 0) *to++ = colour;
    return;
  }
  // The last store overlaps the one before, which spares a loop over what is left.
  const std::uint64_t four = colour * std::uint64_t{0x0001000100010001};
  const std::uint64_t eight[] = {four, four};
  for (int i = 0; i < n - kAtOnce; i += kAtOnce) std::memcpy(to + i, eight, sizeof eight);
  std::memcpy(to + n - kAtOnce, eight, sizeof eight);
}

/** The same for the rows of a rectangle, with the widest stores that the machine has. */
void FillRows(tPixel* first, std::ptrdiff_t stride, int width, int height, tPixel colour);
/** Copies the rows of a rectangle; source and target do not overlap. */
void CopyRows(tPixel* to, std::ptrdiff_t toStride, const tPixel* from, std::ptrdiff_t fromStride,
              int width, int height);

/** `ink` thirty-seconds of the colour over the ground. A ground that is a mark and no colour takes
 *  the colour whole or not at all. */
inline tPixel Blend(tPixel ground, tPixel colour, unsigned ink) {
  if (IsMark(ground) || IsMark(colour)) return ink >= 16 ? colour : ground;
  // Green moves to the upper half so that all three channels are worked on at once.
  constexpr std::uint32_t kSpread = 0x03E07C1F;
  const std::uint32_t below = (ground | static_cast<std::uint32_t>(ground) << 16) & kSpread;
  const std::uint32_t above = (colour | static_cast<std::uint32_t>(colour) << 16) & kSpread;
  const std::uint32_t mixed = (below * (32 - ink) + above * ink) >> 5 & kSpread;
  const auto pixel = static_cast<tPixel>(mixed | mixed >> 16);
  return IsMark(pixel) ? static_cast<tPixel>(pixel + (1 << 5)) : pixel;
}

/** Pixels within a clip rectangle that never leaves them: the one place where drawing writes. */
struct tRaster {
  tPixel* pixels = nullptr;
  std::ptrdiff_t stride = 0;
  tRect clip;

  tPixel* At(int x, int y) const { return pixels + y * stride + x; }

  void Set(int x, int y, tPixel colour) const {
    if (clip.Contains(x, y)) *At(x, y) = colour;
  }
  void Mix(int x, int y, tPixel colour, unsigned ink) const {
    if (ink && clip.Contains(x, y)) *At(x, y) = Blend(*At(x, y), colour, ink);
  }
  /** Both ends included; nothing when x2 < x1. */
  void Row(int y, int x1, int x2, tPixel colour) const {
    if (y < clip.top || y > clip.bottom) return;
    x1 = std::max(x1, clip.left);
    x2 = std::min(x2, clip.right);
    if (x1 <= x2) FillPixels(At(x1, y), x2 - x1 + 1, colour);
  }
  /** The same with `ink` thirty-seconds of the colour. */
  void MixRow(int y, int x1, int x2, tPixel colour, unsigned ink) const {
    if (ink >= 32) return Row(y, x1, x2, colour);
    if (y < clip.top || y > clip.bottom) return;
    x1 = std::max(x1, clip.left);
    x2 = std::min(x2, clip.right);
    tPixel* to = At(x1, y);
    for (int x = x1; x <= x2; ++x, ++to) *to = Blend(*to, colour, ink);
  }
  void Column(int x, int y1, int y2, tPixel colour) const {
    if (x < clip.left || x > clip.right) return;
    y1 = std::max(y1, clip.top);
    y2 = std::min(y2, clip.bottom);
    tPixel* to = At(x, y1);
    for (int y = y1; y <= y2; ++y, to += stride) *to = colour;
  }
  void Fill(const tRect& box, tPixel colour) const {
    const tRect in = box.And(clip);
    if (in.IsEmpty()) return;
    FillRows(At(in.left, in.top), stride, in.Width(), in.Height(), colour);
  }
};
