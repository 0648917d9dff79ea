#include "core/geo/fixed_fft.h"

#include <cmath>
#include <utility>
#include <vector>

#include "core/geo/angle.h"
#include "core/geo/rounding.h"

namespace {

constexpr int kMaxLog2Size = 18;
constexpr int32_t kTurn = 1 << kMaxLog2Size;

/** One turn of a sine with 4096 as one. */
const std::vector<int32_t>& Sines() {
  static const std::vector<int32_t> table = [] {
    std::vector<int32_t> sines(kTurn);
    for (int32_t k = 0; k < kTurn; ++k)
      sines[k] = RoundToInt32(4096 * std::sin(k * kTwoPi / kTurn));
    return sines;
  }();
  return table;
}

int32_t Scaled(int64_t value, int32_t factor) { return static_cast<int32_t>(value * factor >> 12); }

void ReverseBits(std::span<int32_t> real, std::span<int32_t> imaginary, size_t size) {
  for (size_t i = 1, reversed = 0; i < size; ++i) {
    size_t bit = size / 2;
    for (; reversed & bit; bit /= 2) reversed ^= bit;
    reversed |= bit;
    if (i < reversed) {
      std::swap(real[i], real[reversed]);
      std::swap(imaginary[i], imaginary[reversed]);
    }
  }
}

}  // namespace

int FixedFft(std::span<int32_t> real, std::span<int32_t> imaginary, int log2Size) {
  if (log2Size < 0 || log2Size > kMaxLog2Size) return -1;
  const size_t size = size_t{1} << log2Size;
  if (real.size() < size || imaginary.size() < size) return -1;

  const std::vector<int32_t>& sines = Sines();
  ReverseBits(real, imaginary, size);
  for (size_t half = 1; half < size; half *= 2) {
    for (size_t i = 0; i < half; ++i) {
      const size_t angle = i * (kTurn / 2 / half);
      const int32_t sine = sines[angle], cosine = sines[angle + kTurn / 4];
      for (size_t r = i; r < size; r += 2 * half) {
        const size_t q = r + half;
        const int64_t re = real[q], im = imaginary[q];
        const int32_t turnedRe = Scaled(re, cosine) - Scaled(-im, sine);
        const int32_t turnedIm = Scaled(im, cosine) + Scaled(-re, sine);
        real[q] = real[r] - turnedRe;
        imaginary[q] = imaginary[r] - turnedIm;
        real[r] += turnedRe;
        imaginary[r] += turnedIm;
      }
    }
  }
  return 0;
}

void HannWindow(std::span<int32_t> values) {
  const size_t half = values.size() / 2;
  if (half == 0) return;
  const std::vector<int32_t>& sines = Sines();
  const size_t step = kTurn / values.size();
  for (size_t i = 0; i < half; ++i) {
    const int32_t factor = 2048 - (sines[kTurn / 4 + i * step] >> 1);
    int32_t& mirrored = values[2 * half - 1 - i];
    values[i] = Scaled(values[i], factor);
    mirrored = Scaled(mirrored, factor);
  }
}
