#pragma once

#include <utility>

#include "core/byte_array.h"
#include "radar/link/protocol.h"

/** The picture as the scanner sends it: the bow up, row by row, with 0, 64, 128 or 192 for the
 *  strength of each pixel's echo. */
class tScannerImage {
 public:
  static constexpr int kSide = scanner::kImageSide;
  static constexpr int kRadius = kSide / 2;

  /** Puts the quarter of a whole frame in its place. */
  void Decode(scanner::tBytes frame, bool masked);
  void Clear();

  scanner::tBytes Pixels() const { return pixels; }
  /** Outwards from a point so many percent of the radius to the right of the middle and below it.
   *  Degrees run clockwise from the right. */
  tByteArray Spoke(int degrees, int offsetX = 0, int offsetY = 0) const;
  /** True once for each time that the last quarter has come. */
  bool TakeWhole() { return std::exchange(isWhole, false); }

 private:
  void Count(int quadrant);

  tByteArray pixels = tByteArray(kSide * kSide);
  bool isWhole = false;
  int frames = 0, dropped = 0, expected = 0;
};
