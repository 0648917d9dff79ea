#pragma once

#include "core/text/language.h"
#include "core/text/string.h"

/** What a place of an entry field can hold; the keys step through it. */
enum class tCharacterSet {
  Digits,
  BlankDigits,
  Text,
  AmPm,
  NorthSouth,
  WestEast,
  CelsiusFahrenheit,
  GridLetters,  // without I, as the military grid counts
  GridBands,
  GridColumns,
  GridRows,
  UpDown,
  RightLeft,
  Sign,
  MoreDigits,
  BlankStar,
};

tString TextEntryCharacters(tLanguage language, tCharacterSet set);
