#include "dialogs/nav/common/waypoint_info.h"

#include "dialogs/nav/map_dialogs.h"
#include "map/database/info_record.h"
#include "ui/toolkit/window_names.h"

void OpenWaypointInfo(tWindow& parent, const tPlaceInfo& info) {
  // The finds list stations among the places, but these have screens of their own.
  const auto object = GetObjectInfo(info.object);
  if (object && object->kind == tMapObjectKind::TideStation) {
    OpenDialog(parent, kTideStationDialog, tObjectToShow{info.object});
  } else if (object && object->kind == tMapObjectKind::CurrentStation) {
    OpenDialog(parent, kCurrentStationDialog, tObjectToShow{info.object});
  } else {
    OpenDialog(parent, kWaypointInfoDialog, info);
  }
}
