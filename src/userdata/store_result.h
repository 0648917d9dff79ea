#pragma once

/** What a call answers that changes the user's data. Anything but kStored means that nothing has
 *  changed. */
enum tStoreResult : int {
  kStored = 0,
  kStorageFull = 2,  // the user must delete something first
  kRefused = 3,      // no number is left for a new item, or there is no such item or position
  kRouteFull = 4,
  kStorageFailed = 5,  // the PC's disk gives errors
};

/** The number of no waypoint, route, trail or window. Records keep it as 0xFFFF. */
constexpr int kNoItem = -1;
