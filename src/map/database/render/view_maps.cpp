#include "map/database/render/view_maps.h"

#include <algorithm>

#include "kernel/host/device_model.h"
#include "map/database/at5/tile_cache.h"
#include "map/database/atlas_catalogue.h"
#include "map/database/map_database.h"
#include "map/database/render/map_outlines.h"
#include "map/database/vector_charts.h"

namespace {

using enum tAT5Section::tFlag;

constexpr int kMostBlocks = 500;

/** Of two sections whose outer bands have the scale. */
bool IsBetter(const tAT5Section& one, const tAT5Section* best, float scale) {
  if (!best) return true;
  const bool isExact = one.preferred.Contains(scale);
  if (isExact != best->preferred.Contains(scale)) return isExact;
  return scale <= one.preferred.largest ? one.preferred.largest < best->preferred.largest
                                        : one.preferred.largest > best->preferred.largest;
}

/** The section under the middle of the view that suits the scale best; it tells the kind of the others
 *  that are drawn with it. */
const tAT5Section* ChooseBaseSection(const tMapDrawJob& job, float scale) {
  const tAT5Section* best = nullptr;
  for (const tRef<tAT5Library>& library : MapDatabase().Catalogue().atlases) {
    if (job.slot.mapData.detail == 0 && !library->hasReservedSection) continue;
    if (!job.view.IsRectVisibleWrapped(library->place)) continue;
    for (const tAT5Section& section : library->sections) {
      if (!(section.flags & (kInUse | kAlwaysDrawn)) || section.isOverlay) continue;
      if (!section.preferred.Contains(scale) && !section.outer.Contains(scale)) continue;
      if (job.view.ContainsRotationCentre(section.place) && IsBetter(section, best, scale)) {
        best = &section;
      }
    }
  }
  return best;
}

void SelectViewMaps(tMapDrawJob& job) {
  tMapViewSlot& slot = job.slot;
  const float scale = slot.GetDetailScale(job.view);
  const tAT5Section* base = ChooseBaseSection(job, scale);
  // With less or more detail on the screen, the maps themselves are as fine as ever.
  const float closeness = job.view.groundMetresPerPixel;
  const tAT5Section* finest = closeness == scale ? base : ChooseBaseSection(job, closeness);
  slot.isOverZoomed = finest && closeness < finest->preferred.smallest;

  const auto isDrawn = [&](const tAT5Section& section) {
    return (slot.mapData.detail != 0 || section.flags & (kAlsoWithoutDetail | kAlwaysDrawn)) &&
           section.flags & (kInUse | kAlwaysDrawn) && section.outer.Contains(scale) &&
           (section.isOverlay || section.kind == (base ? base->kind : int{tAT5Section::kBase})) &&
           job.view.IsRectVisibleWrapped(section.place);
  };
  for (const tRef<tAT5Library>& library : MapDatabase().Catalogue().atlases) {
    if (!job.view.IsRectVisibleWrapped(library->place)) continue;
    for (const tAT5Section& section : library->sections) {
      if (!isDrawn(section)) continue;
      slot.maps->selection.push_back({library, &section});
      if (library->hasReservedSection) slot.hasReservedSection = true;
    }
  }
}

void SelectBlocks(const tViewTransform& view, tMapSelection& map, tAT5Reader& in) {
  constexpr std::size_t kMostWithInner = 8 * kMostBlocks;
  tAT5GridWalk walk(*map.library, in);
  walk.mostBlocksOfAGrid = kMostBlocks;
  walk.isWanted = [&](const tMercatorRect& place) { return view.IsRectVisibleWrapped(place); };
  walk.visit = [&](tAT5Block& block) {
    map.blocks.push_back(std::move(block));
    return map.blocks.size() < kMostWithInner;
  };
  walk.Walk(*map.section);
}

bool Covers(const tMapSelection& better, const tMapSelection& worse, const tMercatorRect& block) {
  const tAT5Library& library = *worse.library;
  const bool isOverlay = worse.section->isOverlay && !library.isSecondBackgroundMap;
  if (better.library == worse.library || (isOverlay && !library.isBackgroundMap)) return false;
  if (better.section->isOverlay && !(isOverlay && better.section->kind == tAT5Section::kLines)) {
    return false;
  }
  const tMercatorRect& place = better.section->place;
  return (place.Contains({block.y0, block.x0}) && place.Contains({block.y1, block.x1})) ||
         (library.isBuiltIn && place.Intersects(block));
}

void RemoveCoveredBlocks(std::vector<tMapSelection>& selection) {
  for (int i = static_cast<int>(selection.size()) - 1; i > 0; --i) {
    tMapSelection& worse = selection[i];
    const std::size_t removed = std::erase_if(worse.blocks, [&](const tAT5Block& block) {
      return std::any_of(selection.begin(), selection.begin() + i, [&](const auto& better) {
        return Covers(better, worse, block.outermost);
      });
    });
    if (removed > 0 && worse.blocks.empty()) selection.erase(selection.begin() + i);
  }
}

/** On units whose user chooses among sets of map data, the cards' maps count only when he has. */
bool DoBetterMapsCover() {
  if (!GetModelMapOption()) return true;
  const int source = kMapData.Load().source;
  return source == kCardMaps || source == kVectorCharts;
}

}  // namespace

void PrepareViewMaps(tMapDrawJob& job) {
  tMapViewSlot& slot = job.slot;
  tViewMaps& maps = *slot.maps;
  maps.Clear();
  slot.labels.clear();
  slot.photos.clear();
  slot.isPrepared = true;
  slot.isOverZoomed = slot.hasReservedSection = slot.showsCharts = false;
  slot.mapData = kMapData.Load(job.window);
  if (slot.mapData.source == kVectorCharts && slot.mapData.detail != 0) {
    slot.showsCharts = VectorCharts().TakeOverView(job);
  }
  if (slot.showsCharts) return;

  TileCache().BeginPicture();
  SelectViewMaps(job);
  for (tMapSelection& map : maps.selection) {
    SelectBlocks(job.view, map, maps.reader.FileOf(*map.library));
  }
  if (DoBetterMapsCover()) RemoveCoveredBlocks(maps.selection);
  FillMapCoverage(job);
}
