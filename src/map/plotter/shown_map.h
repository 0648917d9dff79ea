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
