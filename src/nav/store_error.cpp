#include "nav/store_error.h"

#include "core/text/translate.h"

tString StoreErrorText(tStoreResult result, tStoredItem item) {
  constexpr const char* kLimitReached[] = {
      "No more waypoints are allowed. You must delete an existing waypoint or route before another "
      "can be added.",
      "No more routes are allowed. You must delete an existing route before another can be added.",
      "No more trails are allowed. You must delete an existing trail before another can be added.",
  };
  if (result == kStorageFull) {
    return Tr(
        "Out of data storage space. Delete waypoints, routes, icons, or trails to free storage.");
  }
  if (result == kStorageFailed) {
    return Tr("The data could not be stored. Please try again.");
  }
  if (result == kRouteFull) {
    return Tr(
        "This route is full. You must remove a waypoint from the route before another can be "
        "added.");
  }
  return Tr(kLimitReached[static_cast<int>(item)]);
}
