#include "map/plotter/trail_layer.h"

#include <cstdlib>

#include "core/kernel_lock.h"
#include "nav/navigator/trail_drawing.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/trail_recording.h"

namespace {

/** Takes a trail point by point. Points that lie within the line's own width of the last corner make
 *  no corner: seen from afar, thousands of them share a pixel. */
class tTrailLine {
 public:
  tTrailLine(tLayerDrawRequest& request, int style)
      : request(request), style(style), shortest(static_cast<int>(2 / request.view.scaleX)) {}

  void Add(const tMercatorPoint& point, bool isConnected) {
    if (!last || !isConnected) {
      End(true);
      DrawTrailEnd(request.canvas, request.view, point);
      corner = point;
    } else if (std::abs(std::int64_t{point.x} - corner.x) > shortest ||
               std::abs(std::int64_t{point.y} - corner.y) > shortest) {
      request.DrawSegment(corner, point, style);
      corner = point;
    }
    last = point;
  }

  void End(bool withDisc) {
    if (!last) return;
    if (*last != corner) request.DrawSegment(corner, *last, style);
    if (withDisc) DrawTrailEnd(request.canvas, request.view, *last);
  }

 private:
  tLayerDrawRequest& request;
  const int style;
  const int shortest;  // map metres
  tMercatorPoint corner;
  std::optional<tMercatorPoint> last;
};

void DrawTrail(tLayerDrawRequest& request, int trail, bool goesOn) {
  const tDataStorageProxy store;
  if (!store->GetTrailVisible(trail)) return;
  const tViewTransform& view = request.view;
  tTrailLine line(request, SetTrailStyle(request.canvas, store->GetTrailStyle(trail)));
  int next = 0, drawn = 0;
  while (const auto part = store->FindTrailPoints(trail, next, view.origin, view.marginRect)) {
    KernelSafePoint();
    // After points that are passed over the line begins anew, with a disc that is out of sight.
    const bool isNext = next - part->Count() < drawn;
    for (int i = isNext; i < part->Count(); ++i) {
      line.Add(part->points[i], i > 0 && part->IsConnected(i));
    }
    drawn = next;
  }
  line.End(!goesOn);
}

}  // namespace

void DrawTrails(tLayerDrawRequest& request) {
  if (!request.layers.trails) return;
  if (request.layers.trailsOnPictures) request.canvas.Attach(request.snapshotBuffer);
  const tDataStorageProxy store;
  const int active = kActiveTrail.Load().id;
  const int count = request.window == kSteeringMapWindow ? 0 : store->GetTrailCount();
  for (int i = 0; i < count; ++i) {
    if (const int trail = store->GetTrailAt(i); trail != active) DrawTrail(request, trail, false);
  }
  DrawTrail(request, active, true);
}
