#include "core/text/name_entry.h"

#include "core/text/collation.h"

namespace {

constexpr tUnit kLowestUnit(0, 0x00);
constexpr tUnit kHighestUnit(0, 0x01);

/** The next letter up or down that the list tells from this one: where accents do not count, an
 *  accented form would find the same name again and the letter could never be left. */
tUnit NextLetter(bool up, tUnit letter, bool folded) {
  const int weight = CollationWeight(letter, folded);
  do {
    letter = up ? NextCollationUnit(letter) : PrevCollationUnit(letter);
  } while (CollationWeight(letter, folded) == weight);
  return letter;
}

}  // namespace

tNameNeighbours FindNearestName(const tString& prefix, const tNameList& list, bool wrap) {
  int lower = -1;
  int upper = list.count;
  while (upper - lower > 1) {
    const int middle = (lower + upper) / 2;
    const bool before = list.nameAt(middle).ComparePrefix(prefix, prefix.Length(), list.folded) < 0;
    (before ? lower : upper) = middle;
  }
  if (wrap && lower < 0) lower = list.count - 1;
  if (wrap && upper >= list.count) upper = 0;

  const auto nameAt = [&](int i) { return i >= 0 && i < list.count ? list.nameAt(i) : tString(); };
  const auto isPrefix = [&](int i, const tString& name) {
    return i >= 0 && i < list.count && name.Length() == prefix.Length() &&
           name.ComparePrefix(prefix, prefix.Length(), list.folded) == 0;
  };
  tNameNeighbours near = {lower, upper, nameAt(lower), nameAt(upper)};
  if (isPrefix(near.lower, near.lowerName)) {
    near.upper = near.lower;
    near.upperName = near.lowerName;
  } else if (isPrefix(near.upper, near.upperName)) {
    near.lower = near.upper;
    near.lowerName = near.upperName;
  }
  return near;
}

int SpinNameCharacter(bool up, const tString& text, int cursor, const tNameList& list,
                      int current) {
  tString prefix = text.Mid(0, cursor);
  if (prefix.Length() == cursor) prefix += kLowestUnit;

  /** Longer than the cursor, and the same as the prefix in its first n letters. */
  const auto follows = [&](const tString& name, int n) {
    return name.Length() > cursor && name.ComparePrefix(prefix, n, list.folded) == 0;
  };
  const auto search = [&](tUnit letter) {
    prefix[cursor] = letter;
    return FindNearestName(prefix, list, true);
  };

  tNameNeighbours near = search(NextLetter(up, prefix[cursor], list.folded));
  if (!follows(near.upperName, cursor + 1)) {
    if (up) {
      if (!follows(near.upperName, cursor)) near = search(kLowestUnit);
    } else {
      if (!follows(near.lowerName, cursor)) near = search(kHighestUnit);
      // The first of the names that share the lower neighbour's letter.
      if (near.lowerName.Length() > cursor) {
        near = FindNearestName(near.lowerName.Mid(0, cursor), list, true);
      }
    }
  }
  return follows(near.upperName, cursor) ? near.upper : current;
}
