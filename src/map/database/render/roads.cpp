#include "map/database/render/layer_painter.h"
#include "map/database/render/point_labels.h"
#include "map/database/render/road_anchors.h"
#include "map/database/road_names.h"

namespace {

constexpr std::size_t kMostRoadSymbols = 300;
/** Of roads whose vertices are stored in small steps. */
constexpr int kShortestLabelledStep = 5;

tString LabelOf(const tAT5RoadLink& link, const tAT5RoadFeature& road, int map) {
  if (!link.name.IsEmpty()) return link.name;
  if (tString own = JoinRoadNames(map, link.nameIds); !own.IsEmpty()) return own;
  return BuildRoadLabel(road, map,
                        road.HasHeightValue() ? kUnitSettings.Load().altitude : tAltitudeUnit{});
}

}  // namespace

void tLayerPainter::DrawRoadFeatures(const tViewRun& run, const tBlockTransform& transform) {
  const tAT5RoadFeature& pattern = *run.definition->Template<tAT5RoadFeature>();
  const tAT5LineStyleAttributes* style = pattern.styles.ChooseBand(scale, subLevel);
  if (!style) return;
  const tLinePen pen(*style, view);
  if (pen.Width() == 0) return;
  pen.SetLineStyle(canvas, colours);

  const auto isShown = [&](const tAT5RoadLink& link) {
    return LinkedStyle(run.library, link.feature) != nullptr;
  };
  const bool hasSymbols =
      pattern.Has(pattern.kLinks) && std::ranges::any_of(pattern.links, isShown);
  tRoadAnchors anchors(view, transform.Shift(), labelCarry);
  tAT5RoadFeature road = pattern;
  road.skipsName = !hasSymbols;
  run.ForEach(road, [&](std::int32_t) {
    if (hasSymbols) anchors.BeginRoad(road.Has(road.kVertices) ? 0 : kShortestLabelledStep);
    transform.Trace(road.vertices, *style, [&](const tPathPiece& piece) {
      if (!piece.isDrawn) return;
      const bool isVisible = pen.Draw(canvas, piece.from, piece.to);
      if (hasSymbols) anchors.Add(piece, isVisible);
    });
    if (anchors.Anchors().empty()) return true;

    labelCarry = 0;
    for (const tAT5RoadLink& link : road.links) {
      const tString name = LabelOf(link, road, run.library.index);
      for (const auto& [pixel, angle] : anchors.Anchors()) {
        if (roadSymbols.size() == kMostRoadSymbols) break;
        roadSymbols.push_back({&run.library, link.feature, link.symbol, name, pixel, angle});
      }
    }
    return true;
  });
}

const tAT5PointStyleAttributes* tLayerPainter::LinkedStyle(const tAT5Library& library,
                                                           int feature) const {
  const auto* point = library.TemplateOf<tAT5PointFeature>(feature);
  if (!point || !library.HasLayerFlag(feature, tAT5Library::kShown)) return nullptr;
  return point->styles.ChooseBand(pointScale, subLevel);
}

void tLayerPainter::DrawQueuedRoadSymbols() {
  for (tRoadSymbol& queued : roadSymbols) {
    KernelSafePoint();
    const tAT5PointStyleAttributes* style = LinkedStyle(*queued.library, queued.feature);
    if (!style) continue;
    const tPointLabels labels(*style, view, colours);
    if (labels.HasText() && queued.name.IsEmpty()) continue;
    const int symbol = queued.library->MapSymbolIndex(
        queued.symbol == style->kNoSymbol ? style->symbol : queued.symbol, queued.feature);
    const int angle = symbol == tLabelQueueEntry::kNoSymbol ? queued.angle : 0;
    job.Place(labels.Label(queued.pixel, symbol, std::move(queued.name), angle));
  }
}
