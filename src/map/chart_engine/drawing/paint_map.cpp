#include "map/chart_engine/drawing/paint_map.h"

#include <algorithm>

#include "graphics/assets/chart_face.h"
#include "map/chart_engine/drawing/point_painter.h"
#include "map/chart_engine/drawing/styles.h"
#include "map/chart_engine/features/outline.h"
#include "map/chart_engine/surface/area_mask.h"
#include "map/chart_engine/surface/lettering.h"

namespace chart {
namespace {

/** Half of the widest stroke. */
constexpr int kStrokeReach = 4;

/** Draws the layers of areas and of lines. */
class tShapePainter {
 public:
  explicit tShapePainter(const tPainting& painting)
      : painting(painting),
        attributes(painting.file.Bytes()),
        outline(painting.file.Bytes(), painting.lens, painting.pace),
        mask(painting.surface) {}

  void PaintAreas(const tLayer& layer) {
    ForEachFeature(layer, [&](const tFeature& feature) {
      tAreaStyle style = AreaStyle(layer, feature.objectClass, attributes, painting.options);
      if (feature.objectClass == tClass::DredgedArea && style.outline) {
        dredged.push_back({feature, *style.outline});
        style.outline.reset();
      }
      if ((!style.outline && style.fills.empty()) || !outline.Read(feature)) return;
      if (!style.fills.empty()) Fill(style.fills);
      if (style.outline) Stroke(*style.outline, true);
    });
  }

  void PaintLines(const tLayer& layer) {
    ForEachFeature(layer, [&](const tFeature& feature) {
      if (!IsShown(feature.objectClass, painting.options)) return;
      const auto strokes = LineStyle(layer, feature.objectClass, attributes, painting.options);
      if (strokes.empty() || !outline.Read(feature)) return;
      for (const tStroke& stroke : strokes) Stroke(stroke, false);
    });
  }

  /** Last of all, so that no contour hides the limits of a channel. */
  void OutlineDredgedAreas() {
    for (const auto& [feature, stroke] : dredged) {
      if (outline.Read(feature)) Stroke(stroke, true);
    }
  }

 private:
  void ForEachFeature(const tLayer& layer, auto paint) {
    if (!HasStyle(layer)) return;
    tFeatureWalk walk(painting.file.Bytes(), layer, painting.lens, kStrokeReach, painting.pace);
    while (const tFeature* feature = walk.Next()) {
      attributes.Use(layer, *feature);
      paint(*feature);
    }
  }

  void Fill(std::span<const tFill> fills) {
    if (!outline.IsClosed()) return painting.pace.NoteLoss();
    for (const tOutline::tEdge& edge : outline.Edges()) mask.Add(outline.Points(edge));
    mask.Paint(fills);
  }

  void Stroke(const tStroke& stroke, bool ofArea) {
    tPen pen(painting.surface, stroke);
    for (const tOutline::tEdge& edge : outline.Edges()) {
      if (!(ofArea && edge.unlined)) pen.TwoWayPolyline(outline.Points(edge));
    }
  }

  const tPainting& painting;
  tAttributes attributes;
  tOutline outline;
  tAreaMask mask;
  std::vector<std::pair<tFeature, tStroke>> dredged;
};

/** A shoal that was not read looks like deep water. So the map is hatched as if unsurveyed. */
void MarkAsUnsafe(const tPainting& painting) {
  const auto [a, b, c, d] = CornersOfMap(painting.lens);
  const tPoint ring[] = {a, b, c, d, a};
  const tFill hatching{kGrey, kHatch};
  tAreaMask mask(painting.surface);
  mask.Add(ring);
  mask.Paint({&hatching, 1});
}

}  // namespace

bool tPainting::IsCut(tPoint at, size_t letters, uint8_t slot) const {
  const tChartFace& face = tChartFace::Of(slot);
  const tViewport text =
      lens.Viewport().Part(at, {static_cast<int32_t>(letters) * face.width, face.height});
  return std::ranges::any_of(above, [&](const tLens& map) {
    return tLens(map.View(), text).VisibleUnits(0).Meets({{0, 0}, map.View().Map().size});
  });
}

bool tPainting::IsCut(tPoint at, const tSounding& sounding) const {
  const size_t digits = std::to_string(sounding.whole).size() + (sounding.parts != 0);
  return IsCut(at, digits, kSmallFace);
}

void PaintMap(const tPainting& painting) {
  FillPolygon(painting.surface, CornersOfMap(painting.lens), kWhite);
  tShapePainter shapes(painting);
  tPointPainter points(painting);
  for (const tLayer& layer : ReadLayers(painting.file.Bytes(), painting.lens, painting.pace)) {
    if (layer.Group() == tGroup::Meta || layer.Group() == tGroup::Collections ||
        painting.lens.View().hiddenLayers[layer.category])
      continue;
    if (layer.Shape() == tShape::Area) shapes.PaintAreas(layer);
    if (layer.Shape() == tShape::Line) shapes.PaintLines(layer);
    if (layer.Shape() == tShape::Point) points.Paint(layer);
  }
  shapes.OutlineDredgedAreas();
  if (painting.pace.HasLosses()) MarkAsUnsafe(painting);
}

std::array<tPoint, 4> CornersOfMap(const tLens& lens) {
  const tPoint size = lens.View().Map().size;
  return {lens.FromUnits({0, 0}), lens.FromUnits({size.x, 0}), lens.FromUnits(size),
          lens.FromUnits({0, size.y})};
}

}  // namespace chart
