#include "dialogs/nav/routes/route_waypoints_screen.h"

#include <algorithm>

#include "core/text/translate.h"
#include "dialogs/nav/common/show_on_map.h"
#include "dialogs/nav/common/waypoint_info.h"
#include "nav/navigator/navigator.h"
#include "nav/route_points.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"

namespace {

using enum tControlKind;
enum { kDirectTo, kAddFromMap, kAdd, kRemove, kView, kTitle };

// clang-format off
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Edit Route Waypoints"},
    {PushButton, kDirectTo, {16, 32, 305, 33}, "Direct To Waypoint",
     "Begin navigating this route by navigating directly to this waypoint."},
    {PushButton, kAddFromMap, {16, 72, 305, 33}, "Add From Map",
     "Add waypoints to the route using the map."},
    {PushButton, kAdd, {16, 112, 305, 33}, "Add Waypoint",
     "Add a waypoint to the route at this location."},
    {PushButton, kRemove, {16, 152, 305, 33}, "Remove Waypoint",
     "Remove this waypoint from the route."},
    {PushButton, kView, {16, 192, 305, 33}, "View Waypoint", "View the data for this waypoint."},
};
// clang-format on

class tRouteWaypointsScreen : public tWindow {
 public:
  tRouteWaypointsScreen(tWindow& parent, int route, int index, const tSharedHandle& object)
      : tWindow(tRef<tWindow>(&parent), kRouteWaypointsDialog, tSize{337, 241}),
        route(route),
        index(index),
        place(route, index),
        object(object) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    const int count = store->GetRoutePointCount(route);
    for (const int id : {kAddFromMap, kAdd}) {
      Control(id).SetEnabled(count < store->GetRoutePointLimit());
    }
    for (const int id : {kDirectTo, kRemove, kView}) Control(id).SetEnabled(index < count);
  }

  void OnControlActivated(int id) override {
    Close();
    switch (id) {
      case kDirectTo:
        Navigator().FollowRoute({.route = route, .point = index, .legFromStart = true});
        return CloseDialogChain();
      case kAddFromMap:
        return AddFromMap();
      case kAdd:
        return OpenPlacePicker({.requester = tRef<tWindow>(this),
                                .label = Tr("Add To Route"),
                                .help = Tr("Adds the selected waypoint to the route."),
                                .onChooseWaypoint = [this](int waypoint) { Insert(waypoint); }});
      case kRemove:
        RemoveFromRoute(route, index);
        return Shell().NotifyDisplaySettingsChanged();
      case kView:
        return OpenWaypointInfo(
            *this,
            {.waypoint = object ? kNoItem : store->GetRoutePoint(route, index), .object = object});
    }
  }

 private:
  void AddFromMap() {
    tMapLoan loan{.mode = tMapMode::PlanRoute, .route = route, .insertPosition = index};
    const auto before = store->GetWaypoint(store->GetRoutePoint(route, std::max(index - 1, 0)));
    if (before) loan.cursor = before->position;
    BorrowMap(loan);
  }

  void Insert(int waypoint) {
    // On the way here the user may have deleted waypoints of this route.
    InsertIntoRoute(route, place.Index(), waypoint);
    Shell().NotifyDisplaySettingsChanged();
  }

  const tDataStorageProxy store = {};
  const int route, index;
  const tPlaceInRoute place;
  const tSharedHandle object;
};

}  // namespace

void OpenRouteWaypoints(tWindow& parent, int route, int index, const tSharedHandle& object) {
  OpenPopup<tRouteWaypointsScreen>(parent, route, index, object);
}
