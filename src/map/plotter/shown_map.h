#pragma once

#include <atomic>

#include "core/geo/mercator.h"

/** Which map the user works with. The map pages say so when they are drawn and when the cursor comes
 *  and goes; menus ask. */
struct tShownMap {
  std::atomic<int> window{0};  // 0 or 1
  std::atomic<bool> cursorShown{false};
  std::atomic<tMercatorPoint> cursor{};
};
inline tShownMap gShownMap;

/** A system event for that map alone: the user wants to know more of what lies under its cursor. */
constexpr int kSelectedItemEvent = 60;
