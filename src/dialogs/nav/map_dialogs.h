#pragma once

#include <any>
#include <functional>

#include "ui/toolkit/window.h"
#include "ui/toolkit/window_order.h"
#include "userdata/store_result.h"

/** Opens a dialog about something, as a child of a window. The dialog finds what it is about in its
 *  order; when a menu has opened it, there is nothing:
 *
 *      OpenDialog(*this, kEditTrailDialog, tTrailToShow{id});
 *      const int id = SubjectOf<tTrailToShow>(order).trail; */
void OpenDialog(tWindow& parent, const tWindowKey& key, std::any subject);

/** One as it is made when the order has none of this type. */
template <class T>
T SubjectOf(const tWindowOrder& order) {
  const T* subject = std::any_cast<T>(&order.subject);
  return subject ? *subject : T();
}

/** kSymbolPickerDialog */
struct tSymbolChoice {
  int first = 0;
  /** Called under the parent's lock; not when the user leaves without one. */
  std::function<void(int symbol)> onChosen;
};

/** kWaypointInfoDialog: a stored waypoint, else an object of the map. */
struct tPlaceToShow {
  int waypoint = kNoItem;
  tSharedHandle object;
  /** From a map that another screen has borrowed: nothing in the dialog leads away from it. */
  bool isForChoosing = false;
};

/** kEditTrailDialog */
struct tTrailToShow {
  int trail = kNoItem;  // for a new one
  /** Gets its number once it is stored. */
  std::function<void(int trail)> onStored = {};
};

/** kExitInfoDialog: the `details` of a tExitSummary (map/plotter/cursor_search.h). */
struct tExitToShow {
  tSharedHandle details;
};

/** kPortInfoDialog, kObjectInfoDialog, kTideStationDialog and kCurrentStationDialog. The subject of
 *  kRadarTargetDialog is a tRadarTargetLabel (radar/radar_target.h). */
struct tObjectToShow {
  tSharedHandle object;
};
