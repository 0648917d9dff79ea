#include "dialogs/nav/common/waypoint_info.h"

#include "dialogs/nav/map_dialogs.h"
#include "ui/toolkit/window_names.h"

void OpenWaypointInfo(tWindow& parent, const tPlaceInfo& info) {
  OpenDialog(parent, kWaypointInfoDialog, info);
}
