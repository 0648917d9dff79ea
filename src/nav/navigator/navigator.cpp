#include "nav/navigator/navigator.h"

#include "nav/gps/gps.h"
#include "nav/gps/lent_boat.h"
#include "nav/map_search.h"
#include "nav/navigator/temporary_route.h"
#include "services/eventgen/event_generator.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "userdata/data_storage_proxy.h"

namespace {

constexpr int kPositionSymbol = 125;
constexpr int kAnchorSymbol = 126;
constexpr int kNoSymbol = 20000;

}  // namespace

tNavigator& Navigator() {
  static auto& navigator = *new tNavigator;
  return navigator;
}

// ---- where to

bool tNavigator::Begin(const std::function<bool(const tStartPlace&)>& setDestination) {
  {
    const auto guard = Guard();
    const tGpsFix& fix = Present().nav.fix;
    const bool isKnown = fix.valid && !IsBoatLent();
    if (!setDestination({fix.Position(), isKnown})) return false;
    EndAnchorWatch();
  }
  TellDestination();
  return true;
}

void tNavigator::SetAlarms(const tGpsAlarmSettings& settings) {
  tLegProgress progress = route.Destination().progress;
  alarms.Set(settings, progress.raised);
  route.SetProgress(progress);
}

void tNavigator::EndAnchorWatch() {
  Present().hasLeg = false;
  tGpsAlarmSettings settings = alarms.Settings();
  if (!settings.anchorOn || route.HasLeftAnchor()) return;
  settings.anchorOn = false;
  SetAlarms(settings);
  kGpsAlarmSettings.Save(settings);
  kGpsAlarmSettings.Commit();
}

void tNavigator::TellDestination() {
  MapSearch().MarkDestination();
  System().PostEvent(kMapContentEvent);
}

bool tNavigator::GoToWaypoint(int waypoint) {
  return Begin([&](auto& here) { return route.GoToWaypoint(waypoint, here, false); });
}

bool tNavigator::GoToManOverboard(int waypoint) {
  return Begin([&](auto& here) { return route.GoToWaypoint(waypoint, here, true); });
}

void tNavigator::GoToCursor(const tLatLon& cursor) { GoToPosition(cursor, "Cursor"); }

void tNavigator::GoToPosition(const tLatLon& position, const tString& name) {
  GoToPlace({.legTo = position,
             .name = name,
             .symbol = kPositionSymbol,
             .targetKind = tTargetKind::Position});
}

void tNavigator::GoToAnchor() {
  GoToPlace({.isAnchor = true,
             .name = "Anchor",
             .symbol = kAnchorSymbol,
             .targetKind = tTargetKind::Position,
             .progress = {.raised = {.offCourse = true, .arrival = true, .passed = true}}});
}

void tNavigator::GoToMapObject(const tLatLon& position, tString name) {
  for (const char lineEnd : {'\r', '\n'}) name.ReplaceUnit(lineEnd, ' ');
  GoToPlace({.isGoto = true,
             .legTo = position,
             .name = name,
             .symbol = kNoSymbol,
             .targetKind = tTargetKind::MapObject});
}

void tNavigator::GoToPlace(const tNavDestination& place) {
  Begin([&](auto& here) {
    route.GoToPlace(place, here);
    return true;
  });
}

bool tNavigator::FollowRoute(const tRouteStart& start) {
  return Begin([&](auto& here) { return route.StartRoute(start, here); });
}

void tNavigator::StopNavigation() {
  {
    const auto guard = Guard();
    route.Stop();
    EndAnchorWatch();
  }
  TellDestination();
}

tStoreResult tNavigator::AddToRoute(int waypoint, bool isLast) {
  auto guard = Guard();
  const tNavDestination& destination = route.Destination();
  if (!route.FollowsRoute()) {
    const auto made = MakeTemporaryRoute(destination, waypoint, isLast, GPS().Local());
    guard.unlock();
    if (made.result == kStored) FollowRoute({.route = made.route, .legFromStart = true});
    return made.result;
  }

  const tDataStorageProxy store;
  const int id = destination.routeId;
  const int index = isLast ? store->GetRoutePointCount(id) : destination.legIndex;
  tStoreResult result = store->InsertRoutePoint(id, index, waypoint);
  if (result == kStored) {
    result = store->SaveRoute(id);
    if (result != kStored) store->DeleteRoutePoint(id, index);
  }
  guard.unlock();
  if (result != kStored) return result;
  if (isLast) {
    OnRoutePointInserted(id, index);
  } else {
    FollowRoute({.route = id, .point = index, .legFromStart = true});
  }
  return kStored;
}

bool tNavigator::HasLeg() const {
  const auto guard = Guard();
  return route.Destination().isActive;
}

bool tNavigator::FollowsRoute() const {
  const auto guard = Guard();
  return route.FollowsRoute();
}

// ---- the user's data

template <class... Args>
void tNavigator::Change(bool (tActiveRoute::*what)(Args...), std::type_identity_t<Args>... args) {
  {
    const auto guard = Guard();
    if ((route.*what)(args...)) EndAnchorWatch();
  }
  TellDestination();
}

void tNavigator::OnWaypointChanged(int waypoint) {
  Change(&tActiveRoute::OnWaypointChanged, waypoint);
}
void tNavigator::OnWaypointDeleted(int waypoint) {
  Change(&tActiveRoute::OnWaypointDeleted, waypoint);
}
void tNavigator::OnAllWaypointsDeleted() { Change(&tActiveRoute::OnAllWaypointsDeleted); }
void tNavigator::OnRouteReversed(int id) { Change(&tActiveRoute::OnRouteReversed, id); }
void tNavigator::OnRoutePointInserted(int id, int index) {
  Change(&tActiveRoute::OnRoutePointInserted, id, index);
}
void tNavigator::OnRoutePointDeleted(int id, int index) {
  Change(&tActiveRoute::OnRoutePointDeleted, id, index);
}
void tNavigator::OnRouteDeleted(int id) { Change(&tActiveRoute::OnRouteDeleted, id); }
void tNavigator::OnAllRoutesDeleted() { Change(&tActiveRoute::OnAllRoutesDeleted); }
void tNavigator::OnAnchorWeighed() { Change(&tActiveRoute::OnAnchorWeighed); }

// ---- clocks

tUserTimers tNavigator::Timers() const {
  const auto guard = Guard();
  return timers;
}

void tNavigator::StartTrailReplay(int which) {
  GPS().LetMove(tBoatMover::Trail);
  const auto guard = Guard();
  replay.Begin(which);
}
