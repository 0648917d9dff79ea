#include "pages/map/trail_tail.h"

#include <utility>

#include "graphics/canvas.h"
#include "nav/navigator/navigator.h"
#include "nav/navigator/trail_drawing.h"
#include "userdata/data_storage_proxy.h"

void tTrailTail::Restart() { end = Navigator().trail.End().point; }

void tTrailTail::Follow(const tBoat& boat, const tSharedHandle& picture,
                        const tViewTransform& view) {
  const auto from = std::exchange(end, boat.hasFix ? std::optional(boat.place) : std::nullopt);
  const int trail = Navigator().trail.ActiveTrail();
  const tDataStorageProxy store;
  if (!from || from == end || !store->GetTrailVisible(trail) || !kTrailRecording.Load().on) return;

  tCanvas canvas;
  canvas.Attach(picture);
  const int style = SetTrailStyle(canvas, store->GetTrailStyle(trail));
  if (!end || !Navigator().trail.End().isConnected) return DrawTrailEnd(canvas, view, *from);
  if (const auto line = view.ProjectSegment(*from, *end)) {
    canvas.DrawLine(line->start, line->end, style);
  }
}
