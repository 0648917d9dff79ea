#include "map/database/map_draw_job.h"

#include <algorithm>

#include "graphics/display.h"
#include "map/database/map_database.h"
#include "map/database/render/view_maps.h"

tMapViewSlot::tMapViewSlot() : maps(std::make_unique<tViewMaps>()) {}
tMapViewSlot::~tMapViewSlot() = default;

float tMapViewSlot::GetDetailScale(const tViewTransform& view, bool keepSmall) const {
  constexpr int kLess = 1, kMore = 3;
  const float scale = view.groundMetresPerPixel;
  if (mapData.detail == kLess) return scale * 2;
  return mapData.detail == kMore && !keepSmall ? scale / 2 : scale;
}

tMapDrawJob::tMapDrawJob(tLayerOrder order)
    : tLayerOrder(std::move(order)), slot(MapDatabase().Slot(window)) {
  canvas.Attach(backBuffer);
}

void tMapDrawJob::Place(tLabelQueueEntry label) {
  // Photos are dark by day, too: what is written on them has the colours of its outline.
  if (!slot.photos.empty() && !tDisplay::IsNight()) {
    const tMercatorPoint place = view.ScreenToWorld(label.pixel);
    const auto shows = [&](const tMercatorRect& photo) { return photo.Contains(place); };
    if (std::ranges::any_of(slot.photos, shows)) std::swap(label.textColour, label.outlineColour);
  }
  if (!view.perspective) return label.Draw(canvas, label.pixel);
  if (label.symbol != label.kNoSymbol || !label.text.IsEmpty()) slot.labels.push_back(label);
}
