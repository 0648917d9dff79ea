#pragma once

#include "nav/route_points.h"
#include "pages/map/cursor_targets.h"
#include "userdata/settings/map_view.h"
#include "userdata/store_result.h"

/** Puts what lies under the cursor into the route that the map plans, at its insert position: the
 *  user's waypoint itself, else a new one. kRefused when there are 1000 waypoints, or no such route;
 *  unless kStored, nothing has changed. */
tStoreResult AddRoutePointAtCursor(const tMapViewState& map, const tCursorTargets& targets);

/** The points of a route before and after its insert position. */
class tRouteGap {
 public:
  tRouteGap() = default;
  explicit tRouteGap(const tMapViewState& map);

  /** The insert position, which goes down with each point that is deleted before it. */
  std::optional<int> Index() const { return place ? std::optional(place->Index()) : std::nullopt; }
  std::optional<tMercatorPoint> Before() const;
  /** From the one to a place, and on to the other. */
  void DrawLegs(tCanvas& canvas, const tMapFrame& frame, const tMercatorPoint& via) const;
  void DrawPoints(tCanvas& canvas, const tMapFrame& frame, int window) const;

 private:
  struct tPoint {
    tWaypoint waypoint;
    tSharedHandle object;  // of the map, for which it stands
  };
  std::optional<tPlaceInRoute> place;
  std::array<std::optional<tPoint>, 2> points;
};
