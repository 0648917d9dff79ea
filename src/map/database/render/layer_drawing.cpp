#include "map/database/render/layer_drawing.h"

#include "map/database/atlas_catalogue.h"
#include "map/database/map_database.h"
#include "map/database/render/layer_painter.h"

namespace {

/** 0 for a layer that is not in the list. */
int SubLevelsOf(const std::vector<tAT5Layer>& layers, int code) {
  const auto layer = std::ranges::find(layers, code, &tAT5Layer::code);
  return layer == layers.end() ? 0 : layer->subLevels;
}

}  // namespace

void DrawLayer(tMapDrawJob& job) {
  tLayerPainter(job).Draw(SubLevelsOf(MapDatabase().Catalogue().drawLayers, job.Layer()));
  job.slot.maps->reader.ForgetBytes();
}

tLayerPainter::tLayerPainter(tMapDrawJob& job)
    : job(job),
      canvas(job.canvas),
      view(job.view),
      scale(job.slot.GetDetailScale(view)),
      pointScale(job.slot.GetDetailScale(view, true)),
      colours{job.slot.mapData.whiteWater},
      routeObjects(view) {}

void tLayerPainter::Draw(int subLevels) {
  DrawSubLevels(subLevels);
  if (pendingFill) {
    FillPendingAreas();
    isSecondPass = true;
    DrawSubLevels(subLevels);
  }
  subLevel = kAnySubLevel;
  DrawQueuedRoadSymbols();
}

void tLayerPainter::DrawSubLevels(int count) {
  const auto isDue = [&, layer = job.Layer()](const tAT5FeatureDefinition& definition) {
    return !job.isCancelled && definition.layer == layer && definition.lowestLayer <= layer &&
           definition.subLevels > subLevel;
  };
  tViewMaps& maps = *job.slot.maps;
  for (subLevel = 0; subLevel < count; ++subLevel) {
    for (const tMapSelection& map : maps.selection) {
      if (SubLevelsOf(map.section->layers, job.Layer()) <= subLevel) continue;
      const tBlockTransform transform(view, *map.section);
      maps.ForEachRun(map, scale, isDue, [&](const tViewRun& run) { DrawRun(run, transform); });
    }
  }
}

void tLayerPainter::DrawRun(const tViewRun& run, const tBlockTransform& transform) {
  const tAT5FeatureType type = run.definition->type;
  if (type == tAT5FeatureType::Area) DrawAreaRun(run, transform);
  if (isSecondPass) return;
  if (type == tAT5FeatureType::Point) DrawPointFeatures(run);
  if (type == tAT5FeatureType::Road) DrawRoadFeatures(run, transform);
  if (type == tAT5FeatureType::Tile) DrawRasterTile(run);
}
