#include "map/database/render/layer_painter.h"
#include "map/database/render/point_labels.h"
#include "map/database/render/shown_points.h"
#include "map/database/station_state.h"

void tLayerPainter::DrawPointFeatures(const tViewRun& run) {
  const tAT5PointStyleAttributes* style =
      run.definition->Template<tAT5PointFeature>()->styles.ChooseBand(pointScale, subLevel);
  if (!style) return;
  const tPointLabels labels(*style, view, colours);
  const tScreenPoint offset = labels.SymbolOffset();
  ForEachShownPoint(run, *style, view, routeObjects, [&](const tShownPoint& shown) {
    const tAT5PointFeature& point = shown.feature;
    const tScreenPoint pixel = shown.pixel + offset;
    if (point.Has(point.kTideStation | point.kCurrentStation)) {
      return DrawStation(run.library, point, pixel);
    }
    job.Place(labels.Label(pixel, IconOf(run.library, run.feature, point, *style),
                           labels.HasText() ? BuildPointLabel(point, run.library.index) : tString(),
                           point.vertices.Angle(shown.vertex), point.TurnsWithView()));
  });
}

void tLayerPainter::DrawStation(const tAT5Library& library, const tAT5PointFeature& point,
                                tScreenPoint pixel) {
  constexpr float kClosestIconScale = 10;
  if (!IsInSymbolMargin(view, pixel)) return;
  const bool isTide = point.Has(point.kTideStation);
  const tAT5StationSource station = *StationOf(library, point);
  if (view.groundMetresPerPixel >= kClosestIconScale) {
    canvas.SelectIconSet(kMapIconSet);
    canvas.DrawIcon(pixel, isTide ? kTideStationIcon : kCurrentStationIcon, true);
  } else if (isTide) {
    if (const auto gauge = TideNowAt(station)) DrawTideGauge(canvas, pixel, *gauge);
  } else if (const auto arrow = CurrentNowAt(station)) {
    DrawCurrentArrow(canvas, view, pixel, *arrow);
  }
}
