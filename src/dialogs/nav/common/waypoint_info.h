#pragma once

#include <optional>

#include "dialogs/nav/common/category_choice.h"
#include "userdata/settings/recent_destinations.h"

/** What "Waypoint Information" is to tell of: the first of these three that is given. */
struct tPlaceInfo {
  int waypoint = kNoItem;
  /** A point or an exit of the maps (map/database/info_record.h). */
  tSharedHandle object = {};
  /** A name and a position that neither the store nor a map knows. */
  std::optional<tRecentFind> place = {};

  /** It comes from the recent finds, and "Remove" takes it out of those. */
  bool isRecent = false;
  tCategoryChoice choice = {};
  /** Going there closes the dialogs that led here, and the menus. */
  bool closeCallers = true;
};

/**     OpenWaypointInfo(*this, {.object = row.object, .choice = choice}); */
void OpenWaypointInfo(tWindow& parent, const tPlaceInfo& info);
