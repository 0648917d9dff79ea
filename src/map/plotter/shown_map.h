#pragma once

#include <atomic>

/** Which map the user works with. The map pages say so when they are drawn and when the cursor comes
 *  and goes; menus ask. */
struct tShownMap {
  std::atomic<int> window{0};  // 0 or 1
  std::atomic<bool> cursorShown{false};
};
inline tShownMap gShownMap;
