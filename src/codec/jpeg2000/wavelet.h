#pragma once

#include "codec/jpeg2000/block_decoder.h"
#include "codec/jpeg2000/row_kernels.h"

/** Hands out the rows of one band. Its code-blocks are decoded when their first row is asked for,
 *  one row of blocks at a time, and only those that the window touches. */
template <class T>
class tJ2kBandReader {
 public:
  tJ2kBandReader(tJ2kMemory& memory, const tJ2kTile& tile, const tJ2kResolution& resolution,
                 const tJ2kBand& band, const tJ2kComponentCoding& coding, const tJ2kRect& window,
                 float gain);

  /** The next row of the window; there is room for one sample before and after it. */
  T* NextRow(tJ2kBlockDecoder& blocks);

 private:
  void ReadStrip(tJ2kBlockDecoder& blocks);

  const tJ2kTile* tile;
  const tJ2kBand* band;
  const tJ2kComponentCoding* coding;
  uint8_t xcb, ycb;
  tJ2kRect window;
  float scale;
  tJ2kVector<T> strip;
  uint32_t stride = 0;
  uint32_t stripStart = 0, stripEnd = 0;
  uint32_t y;
};

/** Rebuilds one tile-component row by row from its bands. Only a few rows of each level are in
 *  memory at a time, so the work stays in the processor's cache. */
template <class T>
class tJ2kWavelet {
 public:
  /** `window` is the wanted part, on the grid of the kept resolution. */
  tJ2kWavelet(tJ2kMemory& memory, const tJ2kTile& tile, uint32_t component, const tJ2kRect& window);

  /** The next row of the window. It holds until the next call but one. */
  const T* NextRow(tJ2kBlockDecoder& blocks) {
    return Row(static_cast<uint32_t>(levels.size()), blocks);
  }

 private:
  static constexpr uint32_t kSteps = kLiftingSteps<T>;
  static constexpr uint32_t kRows = kSteps + 2;

  struct tLevel {
    explicit tLevel(tJ2kMemory& memory) : bands(&memory), rows(&memory) {}

    tJ2kRect area;    // what is transformed: the wanted part and what lies around it
    tJ2kRect wanted;  // of it
    tJ2kVector<tJ2kBandReader<T>> bands;
    tJ2kVector<T> rows;
    uint32_t stride = 0;
    uint32_t read = 0;  // rows taken in, and beyond the last one, steps made
    uint32_t out = 0;   // next row to hand out

    T* At(uint32_t row) { return rows.data() + (row % kRows) * stride; }
  };

  const T* Row(uint32_t resolution, tJ2kBlockDecoder& blocks);
  void Advance(uint32_t resolution, tJ2kBlockDecoder& blocks);

  tJ2kVector<tJ2kBandReader<T>> lowest;
  tJ2kVector<tLevel> levels;  // from the lowest resolution up
  tJ2kVector<T> scratch;
};
