#pragma once

#include "codec/jpeg2000/memory.h"

/** Makes the rows of one tile-component smaller by averaging or larger by interpolation. */
class tJ2kScaler {
 public:
  using tSample = int64_t;

  /** One of the factors is 1. With `pickFirst` a smaller row holds samples as they were, for those
   *  that are numbers of a palette. */
  tJ2kScaler(tJ2kMemory& memory, uint32_t width, uint32_t height, uint32_t reduction,
             uint32_t enlargement, bool pickFirst)
      : width(width),
        rowsLeft(height),
        reduction(reduction),
        enlargement(enlargement),
        pickFirst(pickFirst),
        sums(&memory),
        before(&memory),
        scaled(&memory) {}

  /** Takes the next row; `deliver` gets each row that is ready, with its length. */
  template <class tDeliver>
  void Add(const tSample* row, tDeliver&& deliver) {
    --rowsLeft;
    if (reduction > 1) {
      Accumulate(row);
      if (rowsInSums == reduction || rowsLeft == 0) {
        Average();
        deliver(scaled.data(), scaled.size());
      }
      return;
    }
    if (!before.empty()) Between(before.data(), row, deliver);
    before.assign(row, row + width);
    // Nothing follows the last row, so it goes on alone.
    if (rowsLeft == 0) Between(row, row, deliver);
  }

 private:
  void Accumulate(const tSample* row);
  void Average();
  void Interpolate(const tSample* above, const tSample* below, uint32_t step);

  template <class tDeliver>
  void Between(const tSample* above, const tSample* below, tDeliver& deliver) {
    for (uint32_t step = 0; step < enlargement; ++step) {
      Interpolate(above, below, step);
      deliver(scaled.data(), scaled.size());
    }
  }

  uint32_t width;
  uint32_t rowsLeft;
  uint32_t reduction, enlargement;
  bool pickFirst;
  uint32_t rowsInSums = 0;
  tJ2kVector<tSample> sums, before, scaled;
};
