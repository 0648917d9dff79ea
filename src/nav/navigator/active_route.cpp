#include "nav/navigator/active_route.h"

#include <algorithm>
#include <vector>

#include "core/geo/great_circle.h"
#include "core/geo/nav_calculator.h"
#include "core/lengths.h"
#include "kernel/start.h"
#include "nav/navigation/navigation.h"
#include "nav/navigator/nearest_leg.h"
#include "nav/present.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/last_position.h"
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

/** Another leg has nothing behind it yet. Who is off his course stays so until it shows him on it. */
void Aim(tNavDestination& way, const tLatLon& to) {
  if (way.legTo == to) return;
  way.legTo = to;
  way.progress = {.raised = {.offCourse = way.progress.raised.offCourse}};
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
  Aim(next, tLatLon(target->position));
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

/** The next point of the route that lies anywhere else: a mark that was passed at a distance would
 *  never be passed again, since there is no way from it to itself. */
int NextPoint(const tNavDestination& now) {
  constexpr double kSamePlace = 20 / kMetresPerNauticalMile;
  for (int index = now.legIndex + 1;; ++index) {
    const auto point = PointOf(now.routeId, index);
    if (!point) return kNoItem;
    const tLatLon place(point->position);
    const tLatLon& here = now.legTo;
    if (GreatCircleDistanceNm(here.lat, here.lon, place.lat, place.lon) > kSamePlace) return index;
  }
}

/** Beyond the end of the leg, as the boat is steered: along a great circle. */
bool IsPassed(const tNavDestination& leg, const tLatLon& boat) {
  tNavCalculator way;
  way.position = boat;
  way.SetLeg(leg.legFrom, leg.legTo);
  way.Update();
  return way.alongTrack < 0;
}

std::optional<tNavDestination> FirstLeg(const tRouteStart& start, const tStartPlace& from) {
  int point = start.point;
  bool legFromStart = start.legFromStart;
  if (start.findNearest) {
    point = NearestLeg(PlacesOf(start.route), tMercatorPoint(from.position));
    legFromStart = point == 0;
  }
  auto leg = LegTo({.legFrom = from.position,
                    .routeId = start.route,
                    .legFromStart = legFromStart,
                    .isStartOpen = !from.isKnown,
                    .beganNearest = start.findNearest},
                   point, false);
  if (!leg) return leg;
  while (start.findNearest && IsPassed(*leg, from.position)) {
    const int next = NextPoint(*leg);
    if (next == kNoItem) {
      leg->legFromStart = true;  // back to the end, beyond which she lies
      leg->legFrom = from.position;
      break;
    }
    // The nearest is sought on the straight lines of the map, far off which ocean legs lead.
    leg = LegTo(*leg, next, true);
  }
  leg->progress = {.isSettingOut = NextPoint(*leg) != kNoItem};
  return leg;
}

tNavDestination Ended(tNavDestination way) {
  way.isActive = false;
  way.finalName.Clear();
  return way;
}

tNavDestination LegOrEnd(const tNavDestination& now, int index, bool fromPreviousPoint) {
  const auto next = LegTo(now, index, fromPreviousPoint);
  return next ? *next : Ended(now);
}

/** The same go-to, as the store has its waypoint now. A mark that is put right by up to a tenth of a mile
 *  keeps the line there, and what that keeps clear of, while it lies ahead. A vessel that calls again
 *  drifts. */
tNavDestination GoToAnew(tNavDestination way) {
  const auto target = tDataStorageProxy()->GetWaypoint(way.targetWaypoint);
  if (!target) return Ended(way);
  const tLatLon place(target->position);
  const bool isPutRight = !target->IsCall() && RhumbDistanceNm(way.legTo, place) <= 0.1;
  const bool hasMoved = place != way.legTo;
  Aim(way, place);
  // A simulated boat on the real one is shown elsewhere.
  const tGpsFix& boat = way.boat == tSailedBy::RealBoat ? Present().lastFix : Present().nav.fix;
  const bool isBehind = boat.valid && IsPassed(way, boat.Position());
  way.isStartOpen |= hasMoved && (!isPutRight || isBehind);
  way.name = target->name;
  way.symbol = target->symbol;
  return way;
}

/** Back to the mark before, when the boat has come from there or has been at this one. */
tNavDestination Reversed(const tNavDestination& way) {
  const int last = tDataStorageProxy()->GetRoutePointCount(way.routeId) - 1;
  const bool isBack = !way.legFromStart || way.progress.hasArrived || way.progress.raised.passed;
  return LegOrEnd(way, std::min(last - way.legIndex + (isBack ? 1 : 0), last), isBack);
}

/** Whoever drags his anchor or is off his course still is, and hears of it again. */
void HearAgain(tNavDestination& way) {
  way.progress.raised.anchor = way.progress.raised.offCourse = false;
}

/** A start takes points without a waypoint out of a route, and a power cut may have come between a
 *  route and its leg: the point is where the leg leads, and else the one that has taken its place. */
tNavDestination LegAnew(const tNavDestination& way) {
  const auto isThere = [&](int index) {
    const auto point = PointOf(way.routeId, index);
    return point && tLatLon(point->position) == way.legTo;
  };
  if (isThere(way.legIndex)) return way;
  for (int away = 1; away <= tRouteList::kPointLimit; ++away) {
    for (const int index : {way.legIndex - away, way.legIndex + away}) {
      if (isThere(index)) return LegOrEnd(way, index, false);
    }
  }
  return LegOrEnd(way, way.legIndex, false);
}

/** After power-on. */
tNavDestination Resumed(tNavDestination way) {
  if (!way.isActive) return way;
  if (way.isRoute) way = LegAnew(way);
  if (!way.isActive || TestMode() == tTestMode::Test) return Ended(way);
  const bool isWaypointGone =
      way.GoesTo(way.targetWaypoint) && !tDataStorageProxy()->GetWaypoint(way.targetWaypoint);
  if (isWaypointGone) {
    // The place is still there. The number will be given to another waypoint.
    way.isGoto = false;
    way.targetKind = tTargetKind::Position;
  }
  HearAgain(way);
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
  toMark = {};
  if (atOnce) Navigation().SetLegSequencing(!now.isAnchor && !IsManOverboard());
  Navigation().SetLeg(now.legFrom, now.legTo, atOnce);
  Save();
}

void tActiveRoute::Choose(const tNavDestination& next) {
  seen.reset();
  const tSailedBy boat = now.boat;
  now = next;
  now.boat = boat;
  if (!HasLeftAnchor()) {
    waiting = next;
    waiting.isStartOpen = true;
  }
  Begin(now, true);
}

/** The points first: a way without them leads nowhere, or to a wrong mark. */
void tActiveRoute::Save() {
  const tDataStorageProxy store;
  if (FollowsRoute()) store->SaveRoute(now.routeId);
  if (HasWaiting()) {
    kNavDestination.Save(waiting, kWaitingWay);
    kNavDestination.Commit(kWaitingWay);
  }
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

bool tActiveRoute::GoToWaypoint(int waypoint, const tStartPlace& from, bool isManOverboard) {
  const auto target = tDataStorageProxy()->GetWaypoint(waypoint);
  if (!target) return false;
  tNavDestination place{.isGoto = true,
                        .legTo = tLatLon(target->position),
                        .name = target->name,
                        .symbol = target->symbol,
                        .targetWaypoint = waypoint,
                        .isManOverboard = isManOverboard};
  if (isManOverboard) place.progress.raised = {true, true, true, true};
  GoToPlace(place, from);
  return true;
}

void tActiveRoute::GoToPlace(tNavDestination place, const tStartPlace& from) {
  place.isActive = true;
  place.isStartOpen = !from.isKnown;
  place.legFrom = from.position;
  if (place.isAnchor) place.legTo = from.position;
  Choose(place);
  Remember(now.legTo, now.name);
}

void tActiveRoute::Stop() {
  now = Ended(now);
  if (!HasLeftAnchor()) waiting = Ended(waiting);
  Save();
  Navigation().StopLeg();
}

// ---- along a route

bool tActiveRoute::StartRoute(const tRouteStart& start, const tStartPlace& from) {
  const auto leg = FirstLeg(start, from);
  if (!leg) return false;
  Choose(*leg);
  Remember(now.finalTo, now.finalName);
  return true;
}

bool tActiveRoute::AdvanceLeg() {
  const auto next =
      FollowsRoute() ? LegTo(now, NextPoint(now), true) : std::optional<tNavDestination>();
  next ? Begin(*next, false) : Navigation().SetLegSequencing(false);
  return next.has_value();
}

bool tActiveRoute::TurnBack() {
  const bool isAtEnd = FollowsRoute() && now.legIndex > 0 && NextPoint(now) == kNoItem;
  if (!isAtEnd) return false;
  const tDataStorageProxy store;
  store->SetRouteReversed(now.routeId, !store->GetRouteReversed(now.routeId));
  OnRouteReversed(now.routeId);
  return true;
}

bool tActiveRoute::ComeBack(const tLatLon& here) {
  if (FollowsRoute() && NextPoint(now) != kNoItem) return false;
  tNavDestination next = FollowsRoute() ? LegTo(now, now.legIndex, true).value_or(now) : now;
  if (next.BeganAtBoat() || IsPassed(next, here)) {
    next.legFrom = here;
    next.legFromStart = next.beganNearest = next.isRoute;  // as if she began it here
  }
  if (next.legFrom == now.legFrom) return false;
  Begin(next, false);
  return true;
}

// ---- the boat

/** A single fix may be wrong, also when it is told again. */
void tActiveRoute::tDistances::Add(double distance) {
  if (distance == last) return;
  nearest = std::min(nearest, std::max(distance, last));
  last = distance;
}

/** The same way again from here. */
void tActiveRoute::BeginAnew(const tLatLon& here) {
  seen.reset();
  tNavDestination next = now;
  next.isStartOpen = false;
  if (next.beganNearest || !next.BeganAtBoat()) {
    const auto leg = FirstLeg({.route = next.routeId, .findNearest = true}, here);
    if (leg) next = *leg;
    next.boat = now.boat;
  } else {
    next.legFrom = here;
    if (next.isAnchor) next.legTo = here;
  }
  Begin(next, now.isStartOpen);  // who steers a boat that is put elsewhere goes on to
}

bool tActiveRoute::HasRoundedMark(const tLatLon& boat) const {
  constexpr double kWellBehind = 3;  // times as far as at the nearest
  const double distance = RhumbDistanceNm(boat, now.legTo);
  if (!FollowsRoute() || distance < kWellBehind * toMark.nearest) return false;
  const auto next = PointOf(now.routeId, NextPoint(now));
  return next && IsOnNextLeg(tMercatorPoint(now.legFrom), tMercatorPoint(now.legTo), next->position,
                             tMercatorPoint(boat));
}

/** Further on than her next mark she can only be when she has not been seen, or pots beside the way out
 *  would lie on the way home. From a berth she turns first, and then takes some time to come to a leg. */
bool tActiveRoute::FindLegAhead(const tGpsFix& fix) {
  constexpr double kUnderWay = 0.9;  // a boat that waits for a lock has any course
  constexpr double kTurn = 30 / kMetresPerNauticalMile;
  const tLatLon here = fix.Position();
  if (!seen) {
    cameUnseen.reset();
  } else if (fix.utc - seen->utc >= 60 && RhumbDistanceNm(here, seen->Position()) > kNearWayNm) {
    cameUnseen = here;
  }
  seen = fix;
  if (!FollowsRoute() || !cameUnseen || fix.speedKnots < kUnderWay) return false;
  if (RhumbDistanceNm(here, *cameUnseen) <= kTurn) return false;

  auto ahead = PlacesOf(now.routeId);
  ahead.erase(ahead.begin(), ahead.begin() + now.legIndex);
  ahead.insert(ahead.begin(), tMercatorPoint(now.legFrom));
  const auto goneBy = LegsGoneBy(ahead, tMercatorPoint(here), fix.course);
  if (goneBy) cameUnseen.reset();
  const auto leg = goneBy > 0 ? LegTo(now, now.legIndex + *goneBy, true) : std::nullopt;
  if (leg) Begin(*leg, false);
  return leg.has_value();
}

bool tActiveRoute::OnPosition(const tGpsFix& fix, bool isPut) {
  using enum tSailedBy;
  const tSailedBy boat = fix.IsOnlyShown() ? ShownBoat : fix.simulated ? SimulatedBoat : RealBoat;
  const bool isRealAgain = boat == RealBoat && HasWaiting();
  if (isRealAgain) {
    now = waiting;
    HearAgain(now);
    now.isActive ? Begin(now, true) : Stop();
  } else if (boat != now.boat) {
    if (!HasWaiting()) waiting = now;
    now.boat = boat;
    toMark = {};
    Save();
  }
  const bool beginsAnew = now.isActive && (now.isStartOpen || (isPut && !now.isAnchor));
  if (beginsAnew) BeginAnew(fix.Position());
  const bool isFurtherOn = boat != ShownBoat && FindLegAhead(fix);
  toMark.Add(RhumbDistanceNm(fix.Position(), now.legTo));
  return isFurtherOn || isRealAgain || beginsAnew;
}

void tActiveRoute::SetProgress(const tLegProgress& progress) {
  if (progress == now.progress) return;
  now.progress = progress;
  Save();
}

// ---- after power-on

void tActiveRoute::Restore() {
  seen.emplace().SetPosition(kLastPosition.Load().position);
  now = kNavDestination.Load();
  if (HasWaiting()) {
    waiting = kNavDestination.LoadStored(kWaitingWay).value_or(now);
    waiting.boat = tSailedBy::RealBoat;
    if (now.boat == tSailedBy::ShownBoat) now = waiting;
  }
  waiting = Resumed(waiting);
  now = Resumed(now);
  now.isActive ? Begin(now, true) : Save();
}

// ---- the user's data

int tActiveRoute::PreviousPointIndex() const {
  return now.isActive && !now.BeganAtBoat() ? now.legIndex - 1 : kNoItem;
}

/** The leg is set again only when one of its ends has moved: names, and the rest of a route, are
 *  nothing that the boat steers by. */
bool tActiveRoute::Change(const tChange& change) {
  const bool wasActive = now.isActive;
  if (HasWaiting() && waiting.isActive) {
    waiting = change(waiting);
  } else if (!wasActive) {
    return false;
  }
  const tNavDestination next = wasActive ? change(now) : now;
  if (!next.isActive || (next.legFrom == now.legFrom && next.legTo == now.legTo)) {
    now = next;
    Save();
  } else {
    Begin(next, true);
    if (now.isGoto) Remember(now.legTo, now.name);
  }
  const bool hasStopped = wasActive && !now.isActive;
  if (hasStopped) Navigation().StopLeg();
  return hasStopped;
}

bool tActiveRoute::OnAnchorWeighed() {
  return Change([](const tNavDestination& way) { return way.isAnchor ? Ended(way) : way; });
}

bool tActiveRoute::OnWaypointChanged(int waypoint) {
  return Change([=](const tNavDestination& way) {
    if (way.isRoute) return LegOrEnd(way, way.legIndex, false);
    return way.GoesTo(waypoint) ? GoToAnew(way) : way;
  });
}

bool tActiveRoute::OnWaypointDeleted(int waypoint) {
  const tDataStorageProxy store;
  bool hasStopped =
      Change([=](const tNavDestination& way) { return way.GoesTo(waypoint) ? Ended(way) : way; });
  const int route = now.routeId;
  if (!now.Follows(route) && !(HasWaiting() && waiting.Follows(route))) return hasStopped;
  for (int i = store->GetRoutePointCount(route) - 1; i >= 0; --i) {
    if (store->GetRoutePoint(route, i) != waypoint) continue;
    store->DeleteRoutePoint(route, i);
    hasStopped |= OnRoutePointDeleted(route, i);
  }
  return hasStopped;
}

bool tActiveRoute::OnAllWaypointsDeleted() {
  return Change([](const tNavDestination& way) {
    return way.isRoute || way.GoesTo(way.targetWaypoint) ? Ended(way) : way;
  });
}

bool tActiveRoute::OnRouteReversed(int route) {
  return Change(
      [=](const tNavDestination& way) { return way.Follows(route) ? Reversed(way) : way; });
}

/** A point that is put into the leg under way leads round something: it comes first. With one beyond the last mark
 *  nobody comes back to that any more: whether it lies ahead tells the line between the marks. */
bool tActiveRoute::OnRoutePointInserted(int route, int index) {
  return Change([=](const tNavDestination& way) {
    if (!way.Follows(route)) return way;
    const bool cameBack = index > way.legIndex && way.progress.raised.passed && way.beganNearest;
    return LegOrEnd(way, way.legIndex + (index < way.legIndex ? 1 : 0), cameBack);
  });
}

/** The leg under way goes on from where it began, whatever lay there. */
bool tActiveRoute::OnRoutePointDeleted(int route, int index) {
  return Change([=](tNavDestination way) {
    if (!way.Follows(route)) return way;
    if (index == way.legIndex - 1) way.legFromStart = true;
    return LegOrEnd(way, way.legIndex - (index < way.legIndex ? 1 : 0), false);
  });
}

bool tActiveRoute::OnRouteDeleted(int route) {
  return Change([=](const tNavDestination& way) { return way.Follows(route) ? Ended(way) : way; });
}

bool tActiveRoute::OnAllRoutesDeleted() {
  return Change([](const tNavDestination& way) { return way.isRoute ? Ended(way) : way; });
}
