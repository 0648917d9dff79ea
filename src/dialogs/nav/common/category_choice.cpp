#include "dialogs/nav/common/category_choice.h"

#include "dialogs/nav/common/boxes.h"
#include "dialogs/nav/map_dialogs.h"
#include "map/database/road_names.h"
#include "nav/gps/gps.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/nav_destination.h"
#include "userdata/user_symbols.h"

namespace {

tStoreResult StoreMapObject(tChosenPlace& place) {
  tWaypoint waypoint;
  waypoint.position = place.position;
  waypoint.name = InOneLine(ShownName(place.name));
  waypoint.time = GPS().Utc();
  waypoint.symbol = kMapObjectSymbol;
  waypoint.kind = tWaypointKind::MapObject;
  const tStoreResult result = tDataStorageProxy()->AddWaypoint(waypoint, place.waypoint);
  if (result == kStored) System().PostEvent(kUserDataEvent);
  return result;
}

}  // namespace

void OpenPlacePicker(const tCategoryChoice& choice, bool projectionAllowed) {
  OpenDialog(*choice.requester, kFindCategoryDialog, tPickerRequest{choice, projectionAllowed});
}

void AnswerChoice(tWindow& screen, const tCategoryChoice& choice, tChosenPlace place) {
  for (tWindow* window = &screen;
       window && choice.requester != window && window->Key().kind == kDialogWindow;
       window = window->Parent().Get()) {
    window->Close();
  }
  if (choice.onChooseWaypoint) {
    const tStoreResult result = place.waypoint == kNoItem ? StoreMapObject(place) : kStored;
    if (!CheckStored(screen, result, tStoredItem::Waypoint)) return;
    choice.onChooseWaypoint(place.waypoint);
  }
  if (choice.onChoosePlace) choice.onChoosePlace(place);
}
