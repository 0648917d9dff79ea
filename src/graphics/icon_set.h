#pragma once

#include <memory>
#include <vector>

#include "graphics/shown_picture.h"

struct tIcon {
  tShownPicture picture;
  tScreenPoint hotSpot;
};

/** Icons by number, and aliases (10000 and up) that lead to some of them. */
struct tIconSet {
  static constexpr int kFirstAlias = 10000;
  static constexpr int kNoIcon = 20000;
  static constexpr int kSets = 100;

  /** Mostly empty: numbers have wide gaps. */
  std::vector<std::unique_ptr<tIcon>> icons;
  std::vector<int> aliases;

  /** Null when there is no such icon. Not to be kept: the icon may be replaced. */
  tIcon* Find(int number);

  /** Null for a set out of range. The built-in icons are there from the first call on. */
  static tIconSet* Of(int set);
};
