#pragma once

#include <cstdint>

/** Cosine and sine of whole degrees, any number of turns, with 65536 as one. */
int32_t CosDeg16(int32_t degrees);
int32_t SinDeg16(int32_t degrees);

/** The angle of (x, y) from the x axis in eighths of a degree, above -1440 and up to 1440. */
int32_t Atan2Eighths(int32_t y, int32_t x);
/** The same in whole degrees, rounded down. */
int32_t Atan2Deg(int32_t y, int32_t x);

/** Rounded square root. */
int32_t ISqrt(uint32_t value);
/** Rounded length of (a, b), or the largest number when one of them needs more than 16 bits. */
int32_t IHypot(int32_t a, int32_t b);
