#include "map/database/render/marked_objects.h"

#include <ranges>

#include "core/kernel_lock.h"
#include "map/database/at5/point_feature.h"
#include "map/database/info_record.h"
#include "map/database/map_database.h"
#include "map/database/poi_overlays.h"
#include "map/database/render/point_labels.h"
#include "userdata/user_symbols.h"

namespace {

/** Whole metres per pixel from which on they are left out. */
constexpr int kTooFarForRouteObjects = 1000, kTooFarForOverlays = 100;

void DrawMarkedIcon(tCanvas& canvas, tScreenPoint at, int set, int icon, bool outlined) {
  canvas.SelectIconSet(set);
  canvas.SetLogicalColor(kSlotIconOutline, kColourHighlight);
  canvas.DrawIcon(at, icon, true, outlined);
}

void DrawMarkedPoint(tCanvas& canvas, const tViewTransform& view, tScreenPoint offset,
                     const tAT5PointInfo& point, bool outlined) {
  std::optional<tScreenPoint> pixel = view.WorldToScreenIfNear(point.position);
  if (!pixel || !view.FlatToPerspective(*pixel += offset)) return;
  DrawMarkedIcon(canvas, *pixel, point.iconSet, point.symbol, outlined);
  const bool isSign = point.symbol == tPointDetails::kNoSymbol;  // as highway exits are
  if (point.kind != tMapObjectKind::Point && !isSign) return;
  tPointLabels(point.style, view)
      .Label(*pixel, tLabelQueueEntry::kNoSymbol, point.name, point.angle, point.turnsWithView)
      .Draw(canvas, *pixel);
}

}  // namespace

tMarkedObjects::tMarkedObjects(const tViewTransform& view) {
  if (view.metresPerPixel >= kTooFarForRouteObjects) return;
  objects = MapDatabase().RouteObjects();
  std::erase_if(objects, [&](const tSharedHandle& object) {
    return !InfoOf(object) || !view.WorldToScreenIfNear(InfoOf(object)->position);
  });
}

bool tMarkedObjects::Has(const tMercatorPoint& position, const tAT5PointFeature& point,
                         int map) const {
  return std::ranges::any_of(objects, [&](const tSharedHandle& object) {
    const auto& info = static_cast<const tAT5InfoRecord&>(*object.Object());
    return info.position == position && info.name == BuildPointLabel(point, map);
  });
}

void DrawMarkedObject(tCanvas& canvas, const tViewTransform& view, tScreenPoint offset,
                      const tSharedHandle& object, bool outlined) {
  canvas.PushState();
  if (const auto* point = InfoOf<tAT5PointInfo>(object)) {
    DrawMarkedPoint(canvas, view, offset, *point, outlined);
  } else if (const auto* symbol = InfoOf<tChartSymbolInfo>(object)) {
    DrawMarkedIcon(canvas, symbol->pixel + offset, symbol->iconSet, symbol->icon, outlined);
  } else if (const auto* tide = InfoOf<tTideStationInfo>(object)) {
    DrawTideGauge(canvas, tide->pixel + offset, tide->gauge, true);
  } else if (const auto* current = InfoOf<tCurrentStationInfo>(object)) {
    DrawCurrentArrow(canvas, view, current->pixel + offset, current->arrow, true);
  }
  canvas.PopState();
}

void DrawRouteObjects(tMapDrawJob& job) {
  if (job.slot.showsCharts) return;
  tViewTransform flat = job.view;
  flat.perspective = false;  // the page tilts the whole picture
  for (const tSharedHandle& object : tMarkedObjects(flat)) {
    DrawMarkedObject(job.canvas, flat, {}, object, false);
  }
}

void DrawOverlayIcons(tMapDrawJob& job) {
  if (job.view.metresPerPixel >= kTooFarForOverlays) return;
  job.canvas.SelectIconSet(0);
  for (const auto& block : MapDatabase().Overlays().points.Blocks() | std::views::reverse) {
    const tSkinImage& picture = block->source->picture;
    for (const tPoiPoint& point : block->Points() | std::views::reverse) {
      KernelSafePoint();
      const std::optional<tScreenPoint> at = job.view.WorldToScreenIfNear(point.position);
      if (!at) continue;
      if (picture.EnsureLoaded()) {
        picture.Draw(job.canvas, at->x - picture.Width() / 2, at->y - picture.Height() / 2);
      } else {
        job.canvas.DrawIcon(*at, point.symbol == kNoUserSymbol ? kFirstUserSymbol : point.symbol,
                            true);
      }
    }
  }
}
