#pragma once

#include <cstdint>

/**
 * Nearest integer, halves away from zero, for every computed coordinate or pixel. A value that is
 * no number or needs more than 64 bits gives 0; of a smaller one the low bits are kept, without
 * saturation, as coordinates that run over the edge of the world rely on it.
 */
constexpr int64_t RoundToInt64(double value) {
  constexpr double kLimit = 0x1p63;
  if (!(value > -kLimit && value < kLimit)) return 0;
  return static_cast<int64_t>(value < 0 ? value - 0.5 : value + 0.5);
}

constexpr int32_t RoundToInt32(double value) { return static_cast<int32_t>(RoundToInt64(value)); }
constexpr int16_t RoundToInt16(double value) { return static_cast<int16_t>(RoundToInt64(value)); }

/** For products that are kept in single precision: the half is still added exactly. */
constexpr int32_t RoundFloatToInt32(float value) { return RoundToInt32(value); }
constexpr int16_t RoundFloatToInt16(float value) { return RoundToInt16(value); }

/** Cuts the decimals off; damage gives 0 as above. */
constexpr int32_t TruncateToInt32(double value) {
  constexpr double kLimit = 0x1p63;
  if (!(value > -kLimit && value < kLimit)) return 0;
  return static_cast<int32_t>(static_cast<int64_t>(value));
}
