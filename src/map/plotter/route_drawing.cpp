#include "map/plotter/route_drawing.h"

#include "core/geo/nav_calculator.h"
#include "map/database/map_database.h"
#include "map/plotter/point_drawing.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/nav_destination.h"

namespace {

constexpr int kStartIcon = 124;

class tRoutePainter {
 public:
  explicit tRoutePainter(tLayerDrawRequest& request)
      : request(request), marker(request.layers, request.view) {}

  /** Without the leg that ends at the point `skipped`. */
  void DrawRoute(int route, int skipped) {
    request.canvas.SetLogicalColor(kSlotLine, kColourRouteLeg);
    std::optional<tWaypoint> before;
    for (int i = 0, count = store->GetRoutePointCount(route); i < count; ++i) {
      auto point = RoutePoint(route, i);
      if (before && point && i != skipped) DrawLeg(before->position, point->position);
      DrawRoutePoint(before);
      before = std::move(point);
    }
    DrawRoutePoint(before);
  }

  void DrawActiveNavigation(const tNavDestination& to) {
    const bool isToWaypoint = to.isGoto && to.targetKind == tTargetKind::Waypoint;
    const tMercatorPoint start(to.legFrom), end(to.legTo);
    if (!to.isAnchor && !(isToWaypoint && to.isManOverboard)) {
      request.canvas.SetLogicalColor(kSlotLine, kColourCourse);
      DrawLeg(start, end);
      if (to.isRoute && to.legIndex != 0 && !to.legFromStart) {
        DrawRoutePoint(RoutePoint(to.routeId, to.legIndex - 1));
      } else {
        request.DrawSymbol(start, kStartIcon);
      }
    }
    if (to.isRoute) {
      DrawRoutePoint(RoutePoint(to.routeId, to.legIndex));
    } else if (!to.isGoto) {
      request.DrawSymbol(end, to.symbol);
    } else if (const auto waypoint = store->GetWaypoint(to.targetWaypoint);
               waypoint && isToWaypoint) {
      marker.Draw(request, *waypoint);
    } else if (!isToWaypoint && MapDatabase().RouteObjects().empty()) {
      marker.DrawMapPlace(request, end, ShownName(to.name));
    }
  }

 private:
  std::optional<tWaypoint> RoutePoint(int route, int index) const {
    return store->GetWaypoint(store->GetRoutePoint(route, index));
  }

  /** Those that stand for map objects are the map's to draw. */
  void DrawRoutePoint(const std::optional<tWaypoint>& point) {
    if (point && point->kind != tWaypointKind::MapObject) marker.Draw(request, *point);
  }

  void DrawLeg(const tMercatorPoint& from, const tMercatorPoint& to) {
    const auto corners = GreatCircleLeg(from, to);
    for (std::size_t i = 1; i < corners.size(); ++i) {
      request.DrawSegment(corners[i - 1], corners[i], kLine3);
    }
  }

  tLayerDrawRequest& request;
  const tWaypointMarker marker;
  const tDataStorageProxy store{};
};

}  // namespace

std::vector<tMercatorPoint> GreatCircleLeg(const tMercatorPoint& from, const tMercatorPoint& to) {
  constexpr double kLongestStraight = 25, kMilesForTwoPieces = 100;
  tNavCalculator leg;
  leg.position = tLatLon(from);
  leg.SetDestination(tLatLon(to));
  leg.Update();
  if (!(leg.distance >= kLongestStraight)) return {from, to};

  const int pieces = std::max(3, 1 + 2 * static_cast<int>(leg.distance / kMilesForTwoPieces));
  std::vector<tMercatorPoint> corners{from};
  for (int i = 1; i < pieces; ++i) {
    // Each half from its own end, so that the line is the same there and back.
    const bool isNearStart = i <= pieces / 2;
    tLatLon corner = isNearStart ? leg.position : leg.destination;
    corner.Offset((isNearStart ? i : pieces - i) * leg.distance / pieces,
                  isNearStart ? leg.bearing : leg.backBearing);
    corners.emplace_back(corner);
  }
  corners.push_back(to);
  return corners;
}

void DrawRoutes(tLayerDrawRequest& request) {
  const tMapViewState map = kMapViewState.Load(request.window);
  if (map.mode == tMapMode::FindWaypoint || !request.layers.routes) return;
  tRoutePainter painter(request);
  if (map.mode == tMapMode::PlanRoute) return painter.DrawRoute(map.route, map.insertPosition);
  if (map.mode == tMapMode::ViewRoute) return painter.DrawRoute(map.route, kNoItem);

  const tNavDestination to = kNavDestination.Load();
  if (!to.isActive) return;
  if (to.isRoute) painter.DrawRoute(to.routeId, to.legFromStart ? kNoItem : to.legIndex);
  painter.DrawActiveNavigation(to);
}
