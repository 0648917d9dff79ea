#include "codec/jpeg2000/row_kernels.h"

#include <algorithm>
#include <type_traits>

namespace {

// Integers of damaged pictures may overflow; they wrap, at the width of the samples.
template <class T>
T Wrapped(T value, auto change) {
  return static_cast<T>(value + change);
}
int32_t Wrapped(int32_t value, int32_t change) {
  return static_cast<int32_t>(static_cast<uint32_t>(value) + static_cast<uint32_t>(change));
}

constexpr float kLifting[] = {0, 0.443506852f, 0.882911075f, -0.052980118f, -1.586134342f};

template <uint32_t step, class T>
T Lifted(T value, T before, T after) {
  if constexpr (std::is_same_v<T, float>) {
    return value - kLifting[step] * (before + after);
  } else if constexpr (step == 1) {
    const T sum = Wrapped(Wrapped(before, after), T{2});
    return Wrapped(value, static_cast<T>(-(sum >> 2)));
  } else {
    const T sum = Wrapped(before, after);
    return Wrapped(value, static_cast<T>(sum >> 1));
  }
}

template <uint32_t step, class T>
void LiftInto(T* __restrict to, const T* row, const T* before, const T* after, uint32_t count) {
  for (uint32_t i = 0; i < count; ++i) to[i] = Lifted<step>(row[i], before[i], after[i]);
}

template <uint32_t step, class T>
void LiftInPlace(T* __restrict row, const T* __restrict before, const T* __restrict after,
                 uint32_t count) {
  for (uint32_t i = 0; i < count; ++i) row[i] = Lifted<step>(row[i], before[i], after[i]);
}

template <class T>
void Interleave(T* __restrict to, const T* __restrict first, const T* __restrict second,
                uint32_t count) {
  for (uint32_t i = 0; i < count / 2; ++i) {
    to[2 * i] = first[i];
    to[2 * i + 1] = second[i];
  }
  if (count & 1) to[count - 1] = first[count / 2];
}

/** Beyond its ends a row goes on as in a mirror, which for one half of its samples means that the
 *  outermost one comes again. */
template <class T>
void Extend(T* row, uint32_t count) {
  row[-1] = row[0];
  row[count] = row[count - 1];
}

}  // namespace

template <class T>
void Lift(uint32_t step, T* row, const T* before, const T* after, uint32_t count) {
  switch (step) {
    case 1:
      return LiftInPlace<1>(row, before, after, count);
    case 2:
      return LiftInPlace<2>(row, before, after, count);
    case 3:
      return LiftInPlace<3>(row, before, after, count);
    default:
      return LiftInPlace<4>(row, before, after, count);
  }
}

template <class T>
void Halve(T* row, uint32_t count) {
  for (uint32_t i = 0; i < count; ++i) row[i] = static_cast<T>(row[i] / 2);
}

template <class T>
void Merge(T* to, uint32_t count, bool startsHigh, const T* low, T* high, T* scratch) {
  const uint32_t odd = startsHigh;
  const uint32_t lows = (count + 1 - odd) / 2, highs = (count + odd) / 2;
  if (count == 1) {
    to[0] = odd ? high[0] : low[0];
    if (odd) Halve(to, 1);
    return;
  }
  // The neighbours of a sample in the other half.
  T* even = scratch + 4;
  T* uneven = scratch + 4 + count + 8;
  Extend(high, highs);
  LiftInto<1>(even, low, high - 1 + odd, high + odd, lows);
  Extend(even, lows);
  LiftInto<2>(uneven, high, even - odd, even + 1 - odd, highs);
  if constexpr (kLiftingSteps<T> == 4) {
    Extend(uneven, highs);
    LiftInPlace<3>(even, uneven - 1 + odd, uneven + odd, lows);
    Extend(even, lows);
    LiftInPlace<4>(uneven, even - odd, even + 1 - odd, highs);
  }
  Interleave(to, odd ? uneven : even, odd ? even : uneven, count);
}

void UntangleStripe(uint32_t* __restrict to, const uint32_t* __restrict from, uint32_t width,
                    uint32_t stride) {
  uint32_t* __restrict second = to + stride;
  uint32_t* __restrict third = second + stride;
  uint32_t* __restrict fourth = third + stride;
  for (uint32_t x = 0; x < width; ++x) {
    to[x] = from[4 * x];
    second[x] = from[4 * x + 1];
    third[x] = from[4 * x + 2];
    fourth[x] = from[4 * x + 3];
  }
}

template <class T>
void Dequantise(T* __restrict to, const uint32_t* __restrict from, uint32_t count, float scale) {
  for (uint32_t i = 0; i < count; ++i) {
    const auto sign = static_cast<int32_t>(from[i]) >> 31;
    const auto magnitude = static_cast<int32_t>(from[i] & 0x7FFFFFFF);
    if constexpr (std::is_same_v<T, float>) {
      to[i] = static_cast<float>((magnitude ^ sign) - sign) * scale;
    } else {
      to[i] = static_cast<T>(((magnitude >> 1) ^ sign) - sign);
    }
  }
}

template <class T>
void UndoComponentTransform(const T* const (&from)[3], T* const (&to)[3], uint32_t count) {
  const T* __restrict y = from[0];
  const T* __restrict cb = from[1];
  const T* __restrict cr = from[2];
  T* __restrict red = to[0];
  T* __restrict green = to[1];
  T* __restrict blue = to[2];
  for (uint32_t i = 0; i < count; ++i) {
    if constexpr (std::is_same_v<T, float>) {
      red[i] = y[i] + 1.402f * cr[i];
      green[i] = y[i] - 0.344136f * cb[i] - 0.714136f * cr[i];
      blue[i] = y[i] + 1.772f * cb[i];
    } else {
      const T sum = Wrapped(cb[i], cr[i]);
      const T g = Wrapped(y[i], static_cast<T>(-(sum >> 2)));
      red[i] = Wrapped(cr[i], g);
      green[i] = g;
      blue[i] = Wrapped(cb[i], g);
    }
  }
}

template <class T, class tOut>
void Finish(tOut* __restrict to, const T* __restrict from, uint32_t count, tJ2kRange range) {
  const uint32_t half = 1u << (range.depth - 1);
  const uint32_t shift = range.isSigned ? 0 : half;
  if constexpr (std::is_same_v<T, float>) {
    // Moved into the positive, where cutting off the fraction rounds down.
    const auto middle = static_cast<float>(half);
    const float highest = range.depth > 24 ? middle * 1.9999998f : 2 * middle - 1;
    for (uint32_t i = 0; i < count; ++i) {
      // In this order nothing that is not a number gets through.
      const float value = std::min(std::max(0.0f, from[i] + middle + 0.5f), highest + 0.5f);
      const auto whole = range.depth == 32 ? static_cast<uint32_t>(value)
                                           : static_cast<uint32_t>(static_cast<int32_t>(value));
      to[i] = static_cast<tOut>(whole - half + shift);
    }
  } else {
    const auto lowest = static_cast<int32_t>(0 - half), highest = static_cast<int32_t>(half - 1);
    for (uint32_t i = 0; i < count; ++i) {
      const int32_t value = std::min(std::max<int32_t>(from[i], lowest), highest);
      to[i] = static_cast<tOut>(static_cast<uint32_t>(value) + shift);
    }
  }
}

#define ROW_KERNELS(T)                                                                     \
  template void Lift<T>(uint32_t, T*, const T*, const T*, uint32_t);                       \
  template void Merge<T>(T*, uint32_t, bool, const T*, T*, T*);                            \
  template void Halve<T>(T*, uint32_t);                                                    \
  template void Dequantise<T>(T*, const uint32_t*, uint32_t, float);                       \
  template void UndoComponentTransform<T>(const T* const(&)[3], T* const(&)[3], uint32_t); \
  template void Finish<T, uint8_t>(uint8_t*, const T*, uint32_t, tJ2kRange);               \
  template void Finish<T, uint16_t>(uint16_t*, const T*, uint32_t, tJ2kRange);             \
  template void Finish<T, uint32_t>(uint32_t*, const T*, uint32_t, tJ2kRange);
ROW_KERNELS(int16_t)
ROW_KERNELS(int32_t)
ROW_KERNELS(float)
