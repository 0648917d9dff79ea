#pragma once

#include "core/text/number_text.h"

/** A distance in miles or kilometres, with four digits: "1.25", "416.3". Only where it is longer than
 *  they can say, it gets a fifth: "16507". */
inline tString FormatDistance(double shown) {
  const bool needsFifth = shown >= 9999.5;
  return FormatDoubleFitted(shown, needsFifth ? 5 : 4, needsFifth ? 0 : 2);
}
