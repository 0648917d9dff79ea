#pragma once

#include <span>

#include "map/database/at5/record.h"

/** A picture or a grid of heights that fills its block, first row in the south. Copies share the
 *  bytes. */
struct tAT5RasterTile : tAT5Record {
  enum tKind : std::uint32_t { kHeights = 0, kPicture = 1 };
  enum tCoding : std::uint8_t { kJpeg2000 = 0, kBitFields = 15, kHuffman = 0xF0 };
  /** All fields that it takes to decode it, and no others. */
  static constexpr std::uint32_t kBulk = 0x1C00;
  static constexpr int kLargestSide = 512;

  /** A sample of heights: metres + kSeaLevel, and how it lies to its western neighbour. */
  static constexpr int kSeaLevel = 512;
  static constexpr std::uint16_t kHeightBits = 0x3FFF, kLower = 0x4000, kHigher = 0x8000,
                                 kNoData = kLower | kHigher;

  struct tBytes {
    tRefArray<std::uint8_t> block;
    std::int32_t length = 0;
    std::span<const std::uint8_t> Span() const { return {block.Get(), std::size_t(length)}; }
  };

  std::uint32_t kind = kHeights;
  std::uint8_t coding = kJpeg2000;
  std::int16_t width = 0, height = 0;
  /** Metres. */
  std::int32_t lowest = 0, highest = 0;
  tBytes weights, data, noDataRuns;
  /** Heights, or RGB565. Null until it is decoded. */
  tRefArray<std::uint16_t> samples;

  void Read(tAT5Reader& in, std::uint32_t flags);
};

/** Gives the tile its samples in place of its coded bytes; none when it is damaged, too large, or
 *  memory is short. For any task: they take turns. */
void DecodeRasterTile(tAT5RasterTile& tile);
