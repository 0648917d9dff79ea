#pragma once

#include <bit>
#include <cstdint>
#include <vector>

#include "graphics/rect.h"

/** The inside of any number of closed contours by the even-odd rule. Edges may come in any order
 * and lie anywhere; areas that share an edge share no pixel and leave none out.
 *
 *  One bit for each pixel tells where a row goes in or out, so an edge costs one flipped bit a row
 *  and the fill reads each row once. */
class tParityMask {
 public:
  /** Empties the mask for a region. Memory is kept for the next time. */
  void Begin(const tRect& region);
  void AddEdge(int x1, int y1, int x2, int y2);

  /** Calls span(y, from, to), both ends included, for the inside row by row, and empties it. */
  template <class F>
  void TakeSpans(F span) {
    for (int y = firstRow; y <= lastRow; ++y) {
      std::uint64_t* row = &bits[static_cast<std::size_t>(y - region.top) * wordsPerRow];
      int start = region.left - 1;
      for (int word = 0; word < wordsPerRow; ++word) {
        for (std::uint64_t crossings = row[word]; crossings; crossings &= crossings - 1) {
          const int x = region.left + word * 64 + std::countr_zero(crossings);
          if (start < region.left) {
            start = x;
          } else {
            span(y, start, x - 1);
            start = region.left - 1;
          }
        }
        row[word] = 0;
      }
      if (start >= region.left) span(y, start, region.right);
    }
    firstRow = region.bottom + 1;
    lastRow = region.top - 1;
  }

 private:
  tRect region;
  int wordsPerRow = 0;
  int firstRow = 0;
  int lastRow = -1;
  std::vector<std::uint64_t> bits;
};
