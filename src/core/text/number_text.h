#pragma once

#include <cstdint>

#include "core/text/string.h"

/** Numbers as the screen shows them. Rounding is half away from zero; the decimal separator is the
 *  current language's. */

tString IntText(std::int64_t v);
/** "-1,234,567" */
tString GroupedText(std::int64_t v);
/** Exactly `width` characters: "-0042". A number that is wider keeps its first ones. */
tString PaddedIntText(std::int64_t v, int width, tUnit fill = '0');
/** At most 9 decimals. What is too small for them keeps its sign: "-0.00". */
tString DecimalText(double x, int decimals);
/** A height above or below something: the same, but 0 has no sign. */
tString LevelText(double x, int decimals);

/** Right-aligned in the width, the fill before the sign; wider numbers keep their first characters.
 *  */
tString FormatIntString(std::int32_t v, int width, tUnit fill = ' ');
/** As above; with decimals the separator gets one more place. */
tString FormatDoubleString(double x, int width, int decimals, tUnit fill = ' ');
/** At most `digits` digits, with as many of the decimals as find room: three digits show 5.68, 56.8
 *  and 568, and 999 for all that is more. 0 has no sign. */
tString FormatDoubleFitted(double x, int digits, int decimals);
/** Three digits and a unit: the texts given for megabytes, kilobytes and bytes. */
tString FormatByteSize(std::int64_t size, const tString& megabytes, const tString& kilobytes,
                       const tString& bytes);

/** A number that the user typed, with '.' for the decimal separator of his language, so that
 *  ToDouble and the position parser read it. */
tString WithDecimalPoint(tString typed);
