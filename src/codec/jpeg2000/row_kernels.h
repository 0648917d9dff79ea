#pragma once

#include <cstdint>

/** The loops over whole rows, for each kind of sample: 16- or 32-bit integers for the reversible
 *  transform, floats for the irreversible one. Rows may start anywhere in memory. */

template <class T>
constexpr uint32_t kLiftingSteps = 2;
template <>
inline constexpr uint32_t kLiftingSteps<float> = 4;

/** What the irreversible transform leaves to the quantisation: low-pass samples are to be scaled by
 *  it, high-pass ones by its inverse. */
constexpr float kLiftingGain = 1.230174105f;

/** The lifting step number `step`, from 1 on, of one row between its neighbours. */
template <class T>
void Lift(uint32_t step, T* row, const T* before, const T* after, uint32_t count);

/** Undoes one horizontal transform. `low` and `high` are the halves of the row; `high` has room for
 *  one sample before and after. `startsHigh` tells which of them the first sample comes from.
 *  `scratch` holds 2 * (count + 8) samples. */
template <class T>
void Merge(T* to, uint32_t count, bool startsHigh, const T* low, T* high, T* scratch);

/** A transform of one sample has nothing to lift, but a high one is stored doubled. */
template <class T>
void Halve(T* row, uint32_t count);

/** A stripe of four rows, stored column by column, becomes rows that are `stride` apart. */
void UntangleStripe(uint32_t* to, const uint32_t* from, uint32_t width, uint32_t stride);

/** The coefficients of decoded values; `scale` is for floats only. */
template <class T>
void Dequantise(T* to, const uint32_t* from, uint32_t count, float scale);

/** From luminance and two differences to red, green and blue. */
template <class T>
void UndoComponentTransform(const T* const (&from)[3], T* const (&to)[3], uint32_t count);

struct tJ2kRange {
  uint8_t depth;
  bool isSigned;
};

/** Shifts and clamps samples into the range of their component. */
template <class T, class tOut>
void Finish(tOut* to, const T* from, uint32_t count, tJ2kRange range);
