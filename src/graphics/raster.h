#pragma once

#include <algorithm>
#include <cstring>
#include <cwchar>

#include "graphics/pixel.h"
#include "graphics/rect.h"

/** Writes n equal pixels. */
inline void FillPixels(tPixel* to, int n, tPixel colour) {
  if (n < 16) {
    while (n-- > 0) *to++ = colour;
    return;
  }
  // The C library fills whole words with the widest stores that the machine has.
  static_assert(sizeof(wchar_t) == 2 * sizeof(tPixel));
  if (reinterpret_cast<std::uintptr_t>(to) % sizeof(wchar_t)) {
    *to++ = colour;
    --n;
  }
  std::wmemset(reinterpret_cast<wchar_t*>(to), colour << 16 | colour, n / 2);
  if (n % 2) to[n - 1] = colour;
}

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
    tPixel* row = At(in.left, in.top);
    if (in.Width() == stride) {
      FillPixels(row, in.Width() * in.Height(), colour);
      return;
    }
    for (int y = in.top; y <= in.bottom; ++y, row += stride) FillPixels(row, in.Width(), colour);
  }
};
