#pragma once

#include <functional>

#include "core/text/string.h"

/** A sorted list of names to choose from letter by letter. `nameAt` gives name number i; the order
 *  is that of tString::ComparePrefix with the same `folded`. */
struct tNameList {
  int count;
  std::function<tString(int)> nameAt;
  bool folded = false;
};

struct tNameNeighbours {
  int lower, upper;  // -1 and `count` beyond the ends
  tString lowerName, upperName;
};

/** The last name before the prefix and the first at or after it; both are the same where a name is
 *  the prefix itself. Wrapped, the list is a ring. */
tNameNeighbours FindNearestName(const tString& prefix, const tNameList& list, bool wrap);

/** Turns the letter at the cursor up or down to the next with which a name of the list goes on, and
 *  gives that name's number; `current` where there is none. */
int SpinNameCharacter(bool up, const tString& text, int cursor, const tNameList& list, int current);
