#include "dialogs/nav/common/show_on_map.h"

#include <algorithm>

#include "map/database/database_proxy.h"
#include "map/plotter/plotter.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/map_modes.h"

namespace {

void OpenMap(tMapViewState map, const std::optional<tMercatorPoint>& cursor, double widestRange) {
  if (cursor) {
    map.cursor = *cursor;
    map.cursorActive = true;
  }
  if (map.cursorActive) map.centre = map.cursor;
  map.range = std::min(map.range, widestRange);
  kMapViewState.Save(map);
  tGroupManagerProxy().SelectModeGroup(tPages::FullMap);
}

/** The user is doing something with the cursor there, and has not gone on to another page. */
bool IsMapInUse() {
  const tMapMode mode = kMapViewState.Load().mode;
  return ShownGroup().Is(tPages::FullMap) && mode != tMapMode::Normal &&
         mode != tMapMode::FindWaypoint;
}

}  // namespace

bool IsMapBorrowed() { return TraitsOf(kMapViewState.Load().mode).IsBorrowed(); }

void BorrowMap(const tMapLoan& loan) {
  const tDataStorageProxy store;
  tMapViewState map = kMapViewState.Load();
  // A map that is lent already has the user's own view put by.
  if (!IsMapBorrowed()) {
    map.savedRange = map.range;
    map.savedCursorActive = map.cursorActive;
    map.savedCursor = map.cursor;
    map.savedCentre = map.centre;
    map.returnMode = store->GetCurrentMode();
    map.returnGroup = store->GetModeCurrentGroup(map.returnMode);
  }
  map.mode = loan.mode;
  map.route = loan.route;
  map.insertPosition = loan.insertPosition;
  map.range = std::max(map.range, loan.narrowestRange);
  OpenMap(map, loan.cursor, loan.widestRange);
  tGroupManagerProxy().SetPopupsInputEnabled(false);
}

void ShowOnMap(tWindow& screen, const tCategoryChoice& choice, const tMercatorPoint& place,
               const tSharedHandle& object, int waypoint) {
  if (IsMapInUse() && !choice.IsPicker()) {
    screen.CloseDialogChain();
    return MoveMapTo(place);
  }
  Plotter().SetRouteWaypoints(waypoint == kNoItem ? std::vector<int>() : std::vector{waypoint});
  tDatabaseProxy().SetRouteObjects(object ? std::vector{object} : std::vector<tSharedHandle>());
  BorrowMap({tMapMode::FindWaypoint, place, kCloseUpRange});
}

void MoveMapTo(const tMercatorPoint& place) { OpenMap(kMapViewState.Load(), place, kCloseUpRange); }

void ReturnFromMap() {
  const tMapViewState map = kMapViewState.Load();
  tGroupManagerProxy().SelectModeGroup(map.returnMode, map.returnGroup);
  tGroupManagerProxy().SetPopupsInputEnabled(true);
}
