#include "map/search/user/hit_tests.h"

#include <cmath>

#include "core/geo/rounding.h"
#include "core/geo/segment.h"
#include "core/kernel_lock.h"
#include "map/plotter/plotter.h"
#include "map/search/user/shown_route.h"
#include "userdata/data_storage_proxy.h"

namespace {

/** The nearest of the places that it is offered, by the pixels that they are drawn on. Those are not
 *  cut to the screen's 16 bits, in which a far place can come out beside the cursor. */
class tNearestPixel {
 public:
  explicit tNearestPixel(const tCursorPlace& place)
      : view(place.view),
        cursor(PixelOf(place.point)),
        least(double(place.radius) * place.radius) {}

  void Offer(int index, const tMercatorPoint& position, bool winsTies = true) {
    KernelSafePoint();
    const tPixel pixel = PixelOf(position);
    const double x = pixel.x - cursor.x, y = pixel.y - cursor.y, squared = x * x + y * y;
    if (winsTies ? !(squared <= least) : !(squared < least)) return;
    least = squared;
    hit.isFound = true, hit.index = index, hit.point = position;
  }

  tCursorHit hit{};

 private:
  struct tPixel {
    double x, y;
  };
  tPixel PixelOf(const tMercatorPoint& position) const {
    const tMercatorPoint turned = view.Rotate(view.ToRelative(position));
    return {std::round(double(turned.x) * view.scaleX),
            std::round((double(view.worldSize.height) - turned.y) * view.scaleY)};
  }

  const tViewTransform& view;
  const tPixel cursor;
  double least;
};

/** The nearest point of the trails' lines, and of the points that stand alone. */
class tNearestOnTrails {
 public:
  explicit tNearestOnTrails(const tCursorPlace& place) : cursor(place.point) {
    constexpr double kLargest = 1 << 30;
    const double metres = std::min(place.radius / double(place.view.scaleX), kLargest);
    double squared = metres * metres;
    for (; squared > kLargest; squared /= 4) ++shift;
    least = RoundToInt32(squared);
    reach = RoundToInt32(metres) + (2 << shift);
  }

  void Search(int trail) {
    const tDataStorageProxy store;
    const tMercatorRect around{-reach, -reach, reach, reach};
    for (int next = 0; const auto part = store->FindTrailPoints(trail, next, cursor, around);) {
      KernelSafePoint();
      for (int i = 0; i < part->Count(); ++i) {
        const tMercatorPoint& to = part->points[i];
        const tMercatorPoint& from = i > 0 && part->IsConnected(i) ? part->points[i - 1] : to;
        const tNearestPoint nearest = NearestPointOnSegment(shift, from, to, cursor);
        if (nearest.squaredDistance > least) continue;
        least = nearest.squaredDistance;
        hit.isFound = true, hit.index = trail, hit.point = nearest.point;
      }
    }
  }

  tCursorHit hit;

 private:
  const tMercatorPoint cursor;
  /** Distances count in units of 2^shift metres, so that their squares fit. */
  int shift = 0;
  std::int32_t least, reach;
};

}  // namespace

tCursorHit FindWaypointAtCursor(const tCursorPlace& place, const tAbortFlag& abort) {
  using enum tWaypointKind;
  const tDataStorageProxy store;
  tNearestPixel nearest(place);
  const bool showsAll = kMapLayers.Load(place.window).waypoints;
  for (int i = 0, count = store->GetWaypointCount(); i < count && !abort; ++i) {
    const int id = store->GetWaypointAt(i);
    const auto waypoint = store->GetWaypoint(id);
    const bool isShown = waypoint && waypoint->kind == User && (showsAll || waypoint->IsCall());
    if (isShown) nearest.Offer(id, waypoint->position);
  }

  // What the boat is led to is drawn whatever the layers, and lies on top.
  const tShownRoute shown(place.window);
  for (const auto& [id, waypoint] : shown.Points()) {
    if (waypoint.kind != MapObject) nearest.Offer(id, waypoint.position);
  }
  if (shown.goTo && shown.goTo->targetKind == tTargetKind::Waypoint) {
    const int id = shown.goTo->targetWaypoint;
    if (const auto waypoint = store->GetWaypoint(id)) {
      nearest.Offer(id, waypoint->position, waypoint->kind != RoutePoint);
    }
  }
  for (const int id : Plotter().GetRouteWaypoints()) {
    if (const auto waypoint = store->GetWaypoint(id)) nearest.Offer(id, waypoint->position);
  }
  return nearest.hit;
}

tCursorHit FindIconAtCursor(const tCursorPlace& place, const tAbortFlag& abort) {
  const tDataStorageProxy store;
  tNearestPixel nearest(place);
  const int count = kMapLayers.Load(place.window).icons ? store->GetIconCount() : 0;
  for (int i = 0; i < count && !abort; ++i) {
    if (const auto icon = store->GetIcon(i)) nearest.Offer(i, icon->position);
  }
  return nearest.hit;
}

tCursorHit FindTrailAtCursor(const tCursorPlace& place, const tAbortFlag& abort) {
  const tDataStorageProxy store;
  tNearestOnTrails nearest(place);
  const int count = kMapLayers.Load(place.window).trails ? store->GetTrailCount() : 0;
  for (int i = 0; i < count && !abort; ++i) {
    if (const int trail = store->GetTrailAt(i); store->GetTrailVisible(trail))
      nearest.Search(trail);
  }
  return nearest.hit;
}

tCursorHit FindRadarTargetAtCursor(const tCursorPlace& place, const tAbortFlag&) {
  const std::vector<tRadarTarget> targets = RadarOnMap().GetTargets();
  tNearestPixel nearest(place);
  for (int i = 0; i < std::ssize(targets); ++i) nearest.Offer(i, targets[i].Position());
  if (nearest.hit.isFound) nearest.hit.target = targets[nearest.hit.index];
  return nearest.hit;
}
