#pragma once

#include <bit>
#include <cmath>
#include <cstdint>
#include <vector>

#include "graphics/rect.h"

/** How much of each pixel a closed figure covers, for edges without stairs. Edges run between
 * points anywhere in the plane, pixel (x, y) being the square from x to x + 1; a figure's edges go
 * once around it, holes the other way round. */
class tInkMask {
 public:
  static constexpr int kFullInk = 32;

  void Begin(const tRect& region);
  void AddEdge(double x1, double y1, double x2, double y2);

  /** Calls run(y, from, to, ink), both ends included, for every run of pixels that are covered
   *  alike, and empties the mask. */
  template <class F>
  void TakeRuns(F run) {
    for (int row = firstRow; row <= lastRow; ++row) {
      float* areas = &area[static_cast<std::size_t>(row) * columns];
      std::uint64_t* marks = &touched[static_cast<std::size_t>(row) * wordsPerRow];
      float covered = 0;
      int from = 0;
      int ink = 0;
      const auto flush = [&](int to) {
        if (ink > 0 && to > from) {
          run(region.top + row, region.left + from, region.left + to - 1, ink);
        }
      };
      for (int word = 0; word < wordsPerRow; ++word) {
        for (std::uint64_t left = marks[word]; left; left &= left - 1) {
          const int column = word * 64 + std::countr_zero(left);
          covered += areas[column];
          areas[column] = 0;
          const int now =
              std::min(kFullInk, static_cast<int>(std::fabs(covered) * kFullInk + 0.5f));
          if (now == ink) continue;
          flush(std::min(column, region.Width()));
          from = column;
          ink = now;
        }
        marks[word] = 0;
      }
      flush(region.Width());
    }
    firstRow = region.Height();
    lastRow = -1;
  }

 private:
  void AddToRow(int row, double x1, double x2, double height);

  tRect region;
  int columns = 0;
  int wordsPerRow = 0;
  int firstRow = 0;
  int lastRow = -1;
  std::vector<float> area;  // what each pixel adds to the cover of itself and all to its right
  std::vector<std::uint64_t> touched;
};
