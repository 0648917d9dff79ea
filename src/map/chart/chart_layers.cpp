#include "map/chart/chart_layers.h"

#include "graphics/display.h"
#include "graphics/draw_state.h"
#include "map/chart/aid_labels.h"
#include "map/chart/chart_colours.h"
#include "map/chart/chart_objects.h"
#include "map/chart_engine/legacy/paint_tile.h"
#include "map/chart_engine/legacy/tile.h"
#include "map/database/map_draw_job.h"

namespace {

using chart::kTileMargin;
using chart::tPoint;

tPace PaceOf(chart::tChartFile& file, const tMapDrawJob& job) {
  return tPace(file.Bytes().Size(), [&job] { return job.isCancelled.load(); });
}

void Show(const chart::tChartFile& file, const chart::tSurface& surface, int margin,
          tMapDrawJob& job) {
  LoadChartColours(file.Format());
  if (const tDrawState* picture = tDrawState::Of(job.backBuffer))
    CopyChartToPicture(surface, margin, file.Format(), picture->pixmap);
}

void DrawNv2(chart::tChartFile& file, tChartWindow& window, tMapDrawJob& job) {
  window.drawing.Reset(window.Viewport().size, chart::kNoMap);
  for (std::span<const chart::tLens> maps = window.maps; !maps.empty();) {
    const chart::tLens& lens = maps.front();
    maps = maps.subspan(1);
    tPace pace = PaceOf(file, job);
    chart::PaintMap({file, lens, window.options, window.drawing, pace, nullptr, maps});
  }
  Show(file, window.drawing, 0, job);
}

/** The coast itself is drawn over the land, so the pixels next to it decide. */
bool IsOnLand(const chart::tSurface& surface, tPoint at) {
  for (const tPoint step : {tPoint{0, 0}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
    if (const auto pixel = surface.At(at + step); pixel != chart::kTileInk)
      return pixel == chart::kTileLand;
  }
  return false;
}

/** Rocks, wrecks and other dangers. They are shown even to who hides the aids. */
bool IsDanger(const chart::tTileLabel& mark) { return mark.text.starts_with('!'); }

/** Those of one map, in place of what the maps below it have there. */
void CollectAids(const chart::tPainting& painting, std::vector<tChartWindow::tAid>& aids) {
  constexpr int kBeyond = kTileMargin - 32;
  const tPoint size = painting.surface.Size();
  /** Pixels of the picture from those of the surface, and back. */
  const auto across = [&](int x, int y) { return tPoint{x, size.y - 1 - y}; };
  std::erase_if(aids, [&](const tChartWindow::tAid& aid) {
    const tPoint at = across(aid.pixel.x + kTileMargin, aid.pixel.y + kTileMargin);
    return painting.lens.View().Map().bounds.Contains(painting.lens.ToMetres(at));
  });
  const chart::tBox near{{kBeyond, kBeyond}, size - tPoint{kBeyond, kBeyond}};
  chart::tTile tile(painting.file.Bytes(), painting.lens, painting.pace);
  for (const chart::tTileLabel& label : tile.Labels(chart::tTile::kAids)) {
    KernelSafePoint();
    const bool isDanger = IsDanger(label);
    if (!near.Contains(label.at) || !(painting.options.aids || isDanger)) continue;
    const tPoint pixel = across(label.at.x, label.at.y);
    aids.push_back({IconOfAidLabel(label.text, IsOnLand(painting.surface, label.at)),
                    {pixel.x - kTileMargin, pixel.y - kTileMargin},
                    FromChartText(label.text),
                    isDanger});
  }
}

void DrawLegacy(chart::tChartFile& file, tChartWindow& window, tMapDrawJob& job) {
  constexpr tPoint kMargin{kTileMargin, kTileMargin};
  const chart::tViewport& shown = window.Viewport();
  const chart::tViewport wide = shown.Part(tPoint{} - kMargin, shown.size + kMargin + kMargin);
  const auto draw = [&](std::span<const chart::tLens> maps, auto isDrawn) {
    const chart::tLens lens(maps.front().View(), wide);
    tPace pace = PaceOf(file, job);
    const chart::tPainting painting{file, lens,    window.options, window.drawing,
                                    pace, nullptr, maps.subspan(1)};
    if (isDrawn(kChartAreasLayer)) {
      PaintTileWater(painting, job.slot.mapData.whiteWater ? chart::kTileWhite : chart::kTileWater);
      PaintTileLand(painting);
      CollectAids(painting, window.aids);
    }
    if (isDrawn(kChartLinesLayer) && window.options.contours) PaintTileContours(painting);
    if (isDrawn(kChartTextsLayer)) PaintTileTexts(painting);
  };

  std::span<const chart::tLens> maps = window.maps;
  if (job.Layer() == kChartAreasLayer) {
    window.drawing.Reset(wide.size, chart::kNoMap);
    window.aids.clear();
    // The lower maps are complete before the uppermost lies on them.
    for (; maps.size() > 1; maps = maps.subspan(1)) draw(maps, [](int) { return true; });
  }
  draw(maps.last(1), [&](int layer) { return layer == job.Layer(); });
  if (job.Layer() == kChartTextsLayer || job.isProgressive)
    Show(file, window.drawing, kTileMargin, job);
}

void DrawAids(const tChartWindow& window, tMapDrawJob& job) {
  tLabelQueueEntry icon;
  icon.iconSet = kMapIconSet;
  // A buoy beside a rock is what leads round it, so the aids lie on top.
  for (const bool drawsDangers : {true, false}) {
    for (const tChartWindow::tAid& aid : window.aids) {
      if (job.isCancelled) return;
      if (aid.isDanger != drawsDangers) continue;
      icon.pixel = aid.pixel;
      icon.symbol = tDisplay::IsNight() ? NightIconOf(aid.icon) : aid.icon;
      job.Place(icon);
    }
  }
}

}  // namespace

void DrawChartLayer(const tOpenChart& chart, tChartWindow& window, tMapDrawJob& job) {
  chart::tChartFile& file = *chart.File();
  if (file.Format() == chart::tFormat::Nv2) {
    if (job.Layer() != kChartAreasLayer) return;
    DrawNv2(file, window, job);
    DrawChartObjects(chart, window, job);
  } else if (job.Layer() != kChartSymbolsLayer) {
    DrawLegacy(file, window, job);
  } else {
    DrawAids(window, job);
    DrawChartObjects(chart, window, job);
  }
}

void DrawChartOutlines(const chart::tChartFile& file, tMapDrawJob& job) {
  if (job.slot.mapData.detail == 0 || !job.slot.mapData.outlines) return;
  job.canvas.SetLogicalColor(kSlotLine, kColourChartOutline);
  for (const chart::tMap& map : file.Maps()) {
    KernelSafePoint();
    const tMercatorPoint low = FromChart(map.bounds.low);
    tMercatorPoint high = FromChart(map.bounds.high);
    if (map.bounds.Wraps()) high.x += kMercatorPeriod;
    const tMercatorPoint ring[] = {low, {high.y, low.x}, high, {low.y, high.x}, low};
    for (size_t i = 1; i < std::size(ring); ++i) {
      for (const auto& side : job.view.ProjectSegmentWrapped(ring[i - 1], ring[i])) {
        if (side) job.canvas.DrawLine(side->start, side->end);
      }
    }
  }
}
