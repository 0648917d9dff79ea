#include "pages/map/route_planning.h"

#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "map/database/road_names.h"
#include "map/plotter/point_drawing.h"
#include "nav/gps/gps.h"
#include "nav/route_points.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/user_symbols.h"

namespace {

tWaypoint NewRoutePoint(const tMapViewState& map, const tCursorTargets& targets) {
  if (targets.waypoint) return targets.waypoint->waypoint;
  // How exactly the user could aim at this range, in metres.
  const tString precision = IntText(RoundToInt32(map.range * 0.05));
  const auto& feature = targets.feature;

  tWaypoint point;
  point.time = GPS().Utc();
  point.kind = tWaypointKind::MapObject;
  if (targets.radarTarget) {
    point.position = targets.radarTarget->place;
    point.name = InOneLine(targets.radarTarget->label.name);
    point.symbol = static_cast<std::uint16_t>(targets.radarTarget->label.symbol);
  } else if (feature && feature->place && !feature->name.IsEmpty()) {
    point.position = *feature->place;
    point.name = InOneLine(feature->name);
    point.symbol = kMapObjectSymbol;
    if (feature->isCity) point.comment = precision;
  } else {
    constexpr double kCoarseRange = 5000;
    point.position = targets.trail ? targets.trail->nearest : map.cursor;
    point.symbol = kRoutePointSymbol;
    point.kind = tWaypointKind::RoutePoint;
    const bool isOnLine = feature && feature->kind == tMapObjectKind::Line;
    if (!targets.trail || (isOnLine && map.range > kCoarseRange)) point.comment = precision;
  }
  return point;
}

}  // namespace

tStoreResult AddRoutePointAtCursor(const tMapViewState& map, const tCursorTargets& targets) {
  const tDataStorageProxy store;
  if (store->GetRoutePointCount(map.route) >= store->GetRoutePointLimit()) return kRouteFull;
  const bool isUsers = targets.waypoint && targets.waypoint->waypoint.kind == tWaypointKind::User;
  int waypoint = isUsers ? targets.waypoint->id : kNoItem;
  const tStoreResult result =
      isUsers ? kStored : store->AddWaypoint(NewRoutePoint(map, targets), waypoint);
  return result == kStored ? InsertIntoRoute(map.route, map.insertPosition, waypoint) : result;
}

tRouteGap::tRouteGap(const tMapViewState& map)
    : place(std::in_place, map.route, map.insertPosition) {
  const tDataStorageProxy store;
  for (int i = 0; i < 2; ++i) {
    const auto waypoint =
        store->GetWaypoint(store->GetRoutePoint(map.route, map.insertPosition - 1 + i));
    if (!waypoint) continue;
    points[i] = tPoint{*waypoint, {}};
    if (waypoint->kind != tWaypointKind::MapObject) continue;
    points[i]->object = CursorSearch().FindMapObject(waypoint->position, waypoint->name);
  }
}

std::optional<tMercatorPoint> tRouteGap::Before() const {
  return points[0] ? std::optional(points[0]->waypoint.position) : std::nullopt;
}

void tRouteGap::DrawLegs(tCanvas& canvas, const tMapFrame& frame, const tMercatorPoint& via) const {
  canvas.SetLogicalColor(kSlotLine, kColourRouteLeg);
  for (const auto& point : points) {
    if (point) frame.DrawSegment(canvas, point->waypoint.position, via, kLine3);
  }
}

void tRouteGap::DrawPoints(tCanvas& canvas, const tMapFrame& frame, int window) const {
  const tWaypointMarker marker({}, frame.view);
  for (const auto& point : points) {
    if (!point) continue;
    if (point->object) {
      DrawMapObject(canvas, frame, window, point->object, false);
    } else if (const auto at = frame.ToScreen(point->waypoint.position)) {
      marker.Draw(canvas, *at, point->waypoint);
    }
  }
}
