#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

/** The steps that turn the bytes of a tile of heights into its samples. None reads or writes outside
 *  its spans; those that answer false found too few bytes. */

class tTileHuffmanTree {
 public:
  /** 256 int32, one for each byte value. Without that many the tree stays as it is. */
  void UseWeights(std::span<const std::uint8_t> weights);
  /** The part of `out` that was filled: nothing without a tree. */
  std::span<std::uint8_t> Decode(std::span<const std::uint8_t> in,
                                 std::span<std::uint8_t> out) const;

 private:
  static constexpr int kSymbols = 256;
  static constexpr int kRoot = 2 * kSymbols - 2;

  std::vector<std::uint8_t> builtFrom;
  /** Nodes below kSymbols are the leaves, and have no row here. */
  std::array<std::array<std::uint16_t, 2>, kSymbols - 1> children = {};
};

/** Shift, first height and two unused bytes stand before the steps from sample to sample. */
constexpr int kTileStepsHead = 5;

bool ExpandTileRuns(std::span<const std::uint8_t> in, std::span<std::uint8_t> out);
/** `steps` has its head and a byte for each sample. */
void PredictTileSamples(std::span<const std::uint8_t> steps, int columns,
                        std::span<std::uint16_t> grid);
bool UnpackTileBits(std::span<const std::uint8_t> in, std::span<std::uint16_t> grid);
/** The grid has a column more than the samples. */
void MarkTileSlopes(std::span<const std::uint16_t> grid, int width,
                    std::span<std::uint16_t> samples);
void ApplyTileMask(std::span<const std::uint8_t> runs, std::span<std::uint16_t> samples);
