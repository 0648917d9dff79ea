#include "map/database/render/map_outlines.h"

#include "map/database/atlas_catalogue.h"
#include "map/database/map_database.h"
#include "map/database/render/view_maps.h"

namespace {

void FillRelativeRect(tMapDrawJob& job, const tMercatorRect& rect) {
  const tMercatorRect& margin = job.view.marginRect;
  if (!rect.Intersects(margin)) return;
  const int south = std::max(rect.y0, margin.y0), north = std::min(rect.y1, margin.y1);
  const int west = std::max(rect.x0, margin.x0), east = std::min(rect.x1, margin.x1);
  job.canvas.BeginPolygon();
  job.canvas.BeginContour();
  for (const tMercatorPoint corner :
       {tMercatorPoint{south, west}, {north, west}, {north, east}, {south, east}}) {
    const tScreenPoint pixel = job.view.RelativeToScreen(job.view.Rotate(corner));
    job.canvas.AddPolygonPoint(pixel.x, pixel.y);
  }
  job.canvas.FillPolygon();
}

void DrawOutline(tMapDrawJob& job, const std::vector<tMercatorPoint>& outline) {
  bool isGap = false;
  for (std::size_t i = 1; i < outline.size(); ++i) {
    KernelSafePoint();
    const bool isBreak = outline[i] == outline[i - 1];
    if (std::exchange(isGap, isBreak) || isBreak) continue;
    for (const auto& segment : job.view.ProjectSegmentWrapped(outline[i - 1], outline[i])) {
      if (segment) job.canvas.DrawLine(segment->start, segment->end);
    }
  }
}

}  // namespace

void FillMapCoverage(tMapDrawJob& job) {
  job.canvas.SetLogicalColor(kSlotFill, kColourMapCoverage);
  for (const tMapSelection& map : job.slot.maps->selection) {
    if (map.section->isOverlay) continue;
    const tMercatorRect& place = map.section->place;
    const tMercatorPoint first = job.view.SubtractOrigin({place.y0, place.x0});
    const tMercatorPoint second = job.view.SubtractOrigin({place.y1, place.x1});
    for (const int turn : {0, first.x > 0 ? -kMercatorPeriod : kMercatorPeriod}) {
      FillRelativeRect(job, {first.y, first.x + turn, second.y, second.x + turn});
    }
  }
}

void DrawMapOutlines(tMapDrawJob& job) {
  const tMapViewSlot& slot = job.slot;
  if (slot.mapData.detail == 0 || !slot.mapData.outlines || slot.showsCharts) return;
  job.canvas.SetLogicalColor(kSlotLine, kColourMapOutline);
  for (const tRef<tAT5Library>& library : MapDatabase().Catalogue().atlases) {
    if (library->isBuiltIn || !job.view.IsRectVisibleWrapped(library->place)) continue;
    for (const tAT5Section& section : library->sections) {
      if (section.kind != tAT5Section::kLines) DrawOutline(job, section.outline);
    }
  }
}
