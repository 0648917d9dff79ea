#include "nav/navigator/active_route.h"

#include <vector>

#include "core/geo/great_circle.h"
#include "kernel/start.h"
#include "nav/navigation/navigation.h"
#include "nav/navigator/nearest_leg.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/recent_destinations.h"

namespace {

std::optional<tWaypoint> PointOf(int route, int index) {
  const tDataStorageProxy store;
  const int waypoint = store->GetRoutePoint(route, index);
  return waypoint == kNoItem ? std::nullopt : store->GetWaypoint(waypoint);
}

std::vector<tMercatorPoint> PlacesOf(int route) {
  std::vector<tMercatorPoint> places;
  const int count = tDataStorageProxy()->GetRoutePointCount(route);
  for (int i = 0; i < count; ++i)
    places.push_back(PointOf(route, i).value_or(tWaypoint()).position);
  return places;
}

/** Another leg of the same route, or the same as the store has it now. */
std::optional<tNavDestination> LegTo(const tNavDestination& now, int index,
                                     bool fromPreviousPoint) {
  const tDataStorageProxy store;
  const auto target = PointOf(now.routeId, index);
  if (!target) return std::nullopt;

  tNavDestination next = now;
  next.isActive = next.isRoute = true;
  next.isAnchor = next.isGoto = false;
  next.legIndex = index;
  next.legFromStart = index == 0 || (now.legFromStart && !fromPreviousPoint);
  const auto previous = next.legFromStart ? std::nullopt : PointOf(now.routeId, index - 1);
  if (previous) next.legFrom = tLatLon(previous->position);
  next.legTo = tLatLon(target->position);
  next.name = target->name.IsEmpty() ? store->GetRouteName(now.routeId) : target->name;
  next.symbol = target->symbol;
  next.targetKind = tTargetKind::Waypoint;
  next.targetWaypoint = store->GetRoutePoint(now.routeId, index);

  if (const auto last = PointOf(now.routeId, store->GetRoutePointCount(now.routeId) - 1)) {
    next.finalTo = tLatLon(last->position);
    next.finalName = last->name;
    next.finalSymbol = last->symbol;
  }
  return next;
}

/** The same go-to, as the store has its waypoint now. */
std::optional<tNavDestination> GoToAnew(tNavDestination way) {
  const auto target = tDataStorageProxy()->GetWaypoint(way.targetWaypoint);
  if (!target) return std::nullopt;
  way.legTo = tLatLon(target->position);
  way.name = target->name;
  way.symbol = target->symbol;
  return way;
}

void Remember(const tLatLon& place, const tString& name) {
  tRecentDestinations recent = kRecentDestinations.Load();
  recent.Add({name, tMercatorPoint(place)});
  kRecentDestinations.Save(recent);
}

}  // namespace

// ---- where to

/** A simulated boat sails there by itself, but neither away from the anchor nor to somebody in the
 *  water. */
void tActiveRoute::Begin(const tNavDestination& next, bool atOnce) {
  now = next;
  if (atOnce) Navigation().SetLegSequencing(!now.isAnchor && !IsManOverboard());
  Navigation().SetLeg(now.legFrom, now.legTo, atOnce);
  Save();
}

void tActiveRoute::Save() {
  kNavDestination.Save(now);
  kNavDestination.Commit();
  remaining = 0;
  if (!FollowsRoute()) return;
  const auto places = PlacesOf(now.routeId);
  for (std::size_t i = static_cast<std::size_t>(now.legIndex) + 1; i < places.size(); ++i) {
    const tLatLon from(places[i - 1]), to(places[i]);
    remaining += GreatCircleDistanceNm(from.lat, from.lon, to.lat, to.lon);
  }
}

bool tActiveRoute::GoToWaypoint(int waypoint, const tLatLon& from, bool isManOverboard) {
  const auto target = tDataStorageProxy()->GetWaypoint(waypoint);
  if (!target) return false;
  GoToPlace({.isGoto = true,
             .legTo = tLatLon(target->position),
             .name = target->name,
             .symbol = target->symbol,
             .targetWaypoint = waypoint,
             .isManOverboard = isManOverboard},
            from);
  return true;
}

void tActiveRoute::GoToPlace(tNavDestination place, const tLatLon& from) {
  place.isActive = true;
  place.legFrom = from;
  if (place.isAnchor) place.legTo = from;
  Begin(place, true);
  Remember(now.legTo, now.name);
}

void tActiveRoute::Stop() {
  now.isActive = false;
  now.finalName.Clear();
  Save();
  Navigation().StopLeg();
}

// ---- along a route

bool tActiveRoute::SetLeg(int index, bool fromPreviousPoint, bool atOnce) {
  const auto next = LegTo(now, index, fromPreviousPoint);
  if (next) Begin(*next, atOnce);
  return next.has_value();
}

bool tActiveRoute::StartRoute(const tRouteStart& start, const tLatLon& from) {
  int point = start.point;
  bool legFromStart = start.legFromStart;
  if (start.findNearest) {
    point = NearestLeg(PlacesOf(start.route), tMercatorPoint(from));
    legFromStart = point == 0;
  }
  const tNavDestination before = now;
  now = {.legFrom = from, .routeId = start.route, .legFromStart = legFromStart};
  if (!SetLeg(point, false, true)) {
    now = before;
    return false;
  }
  foundNearest = start.findNearest;
  Remember(now.finalTo, now.finalName);
  return true;
}

void tActiveRoute::BeginAnew(const tLatLon& here) {
  if (FollowsRoute() && foundNearest) {
    StartRoute({.route = now.routeId, .findNearest = true}, here);
  } else if (now.isActive && (!now.isRoute || now.legFromStart)) {
    now.legFrom = here;
    if (now.isAnchor) now.legTo = here;
    Begin(now, true);
  }
}

bool tActiveRoute::AdvanceLeg() {
  if (FollowsRoute() && SetLeg(now.legIndex + 1, true, false)) return true;
  Navigation().SetLegSequencing(false);
  return false;
}

bool tActiveRoute::TurnBack() {
  const tDataStorageProxy store;
  const bool isAtEnd = FollowsRoute() && now.legIndex > 0 &&
                       now.legIndex == store->GetRoutePointCount(now.routeId) - 1;
  if (!isAtEnd) return false;
  store->SetRouteReversed(now.routeId, !store->GetRouteReversed(now.routeId));
  return SetLeg(1, true, true);
}

// ---- after power-on

void tActiveRoute::Restore() {
  now = kNavDestination.Load();
  if (!now.isActive) return;
  const bool isRouteGone = now.isRoute && !PointOf(now.routeId, now.legIndex);
  if (isRouteGone || TestMode() == tTestMode::Test) return Stop();
  const bool isWaypointGone =
      GoesTo(now.targetWaypoint) && !tDataStorageProxy()->GetWaypoint(now.targetWaypoint);
  if (isWaypointGone) {
    // The place is still there. The number will be given to another waypoint.
    now.isGoto = false;
    now.targetKind = tTargetKind::Position;
  }
  Begin(now, true);
}

// ---- the user's data

bool tActiveRoute::GoesTo(int waypoint) const {
  return now.isActive && now.isGoto && now.targetKind == tTargetKind::Waypoint &&
         now.targetWaypoint == waypoint;
}

bool tActiveRoute::IsManOverboard() const {
  return now.isManOverboard && GoesTo(now.targetWaypoint);
}

int tActiveRoute::PreviousPointIndex() const {
  return FollowsRoute() && !now.legFromStart ? now.legIndex - 1 : kNoItem;
}

bool tActiveRoute::StopIf(bool isGone) {
  if (isGone) Stop();
  return isGone;
}

bool tActiveRoute::SetLegOrStop(int index, bool fromPreviousPoint) {
  return StopIf(!SetLeg(index, fromPreviousPoint, true));
}

/** The leg is set again only when one of its ends has moved: names, and the rest of a route, are
 *  nothing that the boat steers by. */
bool tActiveRoute::OnWaypointChanged(int waypoint) {
  if (!FollowsRoute() && !GoesTo(waypoint)) return false;
  const auto next = FollowsRoute() ? LegTo(now, now.legIndex, false) : GoToAnew(now);
  if (!next) return StopIf(true);
  if (next->legFrom == now.legFrom && next->legTo == now.legTo) {
    now = *next;
    Save();
  } else {
    Begin(*next, true);
    if (now.isGoto) Remember(now.legTo, now.name);
  }
  return false;
}

bool tActiveRoute::OnWaypointDeleted(int waypoint) {
  if (!FollowsRoute()) return StopIf(GoesTo(waypoint));
  const tDataStorageProxy store;
  const int route = now.routeId;
  bool hasStopped = false;
  for (int i = store->GetRoutePointCount(route) - 1; i >= 0; --i) {
    if (store->GetRoutePoint(route, i) != waypoint) continue;
    store->DeleteRoutePoint(route, i);
    hasStopped |= OnRoutePointDeleted(route, i);
  }
  return hasStopped;
}

bool tActiveRoute::OnAllWaypointsDeleted() {
  return StopIf(now.isActive && (now.isGoto || now.isRoute));
}

bool tActiveRoute::OnRouteReversed(int route) {
  if (!Follows(route)) return false;
  const int count = tDataStorageProxy()->GetRoutePointCount(route);
  return now.legFromStart ? SetLegOrStop(count - now.legIndex - 1, false)
                          : SetLegOrStop(count - now.legIndex, true);
}

/** A point that is put into the leg under way leads round something: it comes first. */
bool tActiveRoute::OnRoutePointInserted(int route, int index) {
  return Follows(route) && SetLegOrStop(now.legIndex + (index < now.legIndex ? 1 : 0), false);
}

bool tActiveRoute::OnRoutePointDeleted(int route, int index) {
  if (!Follows(route)) return false;
  if (index == now.legIndex) return SetLegOrStop(index, true);
  return SetLegOrStop(now.legIndex - (index < now.legIndex ? 1 : 0), false);
}

bool tActiveRoute::OnRouteDeleted(int route) { return StopIf(Follows(route)); }

bool tActiveRoute::OnAllRoutesDeleted() { return StopIf(FollowsRoute()); }
