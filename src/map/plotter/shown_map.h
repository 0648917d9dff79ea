#pragma once

#include "core/geo/mercator.h"

/** Which map the user works with. The map pages say so when they are drawn and when the cursor comes
 *  and goes; menus ask. */
struct tShownMap {
  int window = 0;  // 0 or 1
  bool cursorShown = false;
  tMercatorPoint cursor = {};
};

/** For any task. */
tShownMap ShownMap();
void SetShownMap(const tShownMap& map);
/** The cursor goes with its page; nothing happens when another map is the one. */
void LeaveShownMap(int window);

/** A system event for that map alone: the user wants to know more of what lies under its cursor. */
constexpr int kSelectedItemEvent = 60;
