#pragma once

#include <any>
#include <functional>

#include "ui/toolkit/window.h"
#include "userdata/store_result.h"

/** Opens a dialog about something, as a child of a window. The dialog finds what it is about in its
 *  order; when a menu has opened it, there is nothing:
 *
 *      OpenDialog(*this, kEditTrailDialog, tTrailToShow{id});
 *      if (const auto* trail = std::any_cast<tTrailToShow>(&order.subject)) ... */
void OpenDialog(tWindow& parent, const tWindowKey& key, std::any subject);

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
  /** From a map that another screen has borrowed: the dialog opens in its choosing form. */
  bool isForChoosing = false;
};

/** kEditTrailDialog */
struct tTrailToShow {
  int trail = kNoItem;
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
