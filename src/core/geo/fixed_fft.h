#pragma once

#include <cstdint>
#include <span>

/**
 * Forward transform of 2^log2Size complex numbers in place, without scaling, in whole numbers.
 * -1 when there are more than 262144 or the spans are shorter than that; nothing is changed then.
 */
int FixedFft(std::span<int32_t> real, std::span<int32_t> imaginary, int log2Size);

/** Fades the values out towards both ends, as the transform wants them. */
void HannWindow(std::span<int32_t> values);
