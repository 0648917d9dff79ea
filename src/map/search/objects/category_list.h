#pragma once

#include "map/database/info_record.h"
#include "map/search/loaded_maps.h"

/** The objects of one category of one map, sorted by name (names/sorted_tables.h). */
struct tCategoryList {
  tString At(int entry) const;
  /** Nothing and null for an object that cannot be read. An area lies where its outline begins. */
  std::optional<tMercatorPoint> PositionAt(int entry) const;
  tRef<tAT5InfoRecord> Open(int entry) const;

  tOpenMap* map;
  const tAT5SearchCategory* category;
  int count;
  /** The last that PositionAt read, whose memory the next of its definition uses. */
  mutable tAT5PointFeature point = {};
  mutable const tAT5PointFeature* pattern = nullptr;
};

std::vector<tCategoryList> ListsOf(tLoadedMaps& maps, const tSearchGroup& group);

/** By the maps' name for it, or the user's. */
bool IsSearchAll(const tSearchGroup& group);

/** The `object` of a result, and its symbol. */
void SetObject(auto& result, const tRef<tAT5InfoRecord>& object) {
  if (object) result.object = tSharedHandle(object);
  const auto* point = InfoOf<tAT5PointInfo>(result.object);
  result.iconSet = point ? point->iconSet : 0;
  result.symbol = point ? point->symbol : tPointDetails::kNoSymbol;
}
