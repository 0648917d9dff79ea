#include "map/search/objects/category_list.h"

#include "core/text/translate.h"
#include "map/database/road_names.h"
#include "map/database/search/point_info.h"

namespace {

template <class T>
std::optional<T> Read(tOpenMap& map, const tAT5CategoryEntry& entry) {
  return map.library.ReadFeatureAt<T>(map.In(), entry.feature, entry.offset);
}

tRef<tAT5InfoRecord> DescribeArea(tOpenMap& map, int feature, const tAT5AreaFeature& area) {
  const auto info = MakeRef<tAT5PointInfo>();
  if (!info) return nullptr;
  const tAT5FeatureDefinition& definition = *map.library.FindDefinition(feature);
  info->name = area.name;
  info->category = definition.category;
  info->subcategory = definition.subcategory;
  info->position = area.Parts().front().Start();
  if (area.Has(area.kPlace)) info->place = map.library.ReadRoadPlace(map.In(), area.place);
  return info;
}

}  // namespace

tString tCategoryList::At(int entry) const {
  return InOneLine(map->library.ReadCategoryName(map->In(), *category, entry));
}

std::optional<tMercatorPoint> tCategoryList::PositionAt(int i) const {
  const tAT5Library& library = map->library;
  const tAT5CategoryEntry entry = library.ReadEntry(map->Index(), *category, i);
  const auto* its = library.TemplateOf<tAT5PointFeature>(entry.feature);
  if (!its) {
    const tRef<tAT5InfoRecord> area = Open(i);
    return area ? std::optional(area->position) : std::nullopt;
  }
  if (std::exchange(pattern, its) != its) point = *its;
  map->In().SeekTo(std::int64_t{library.base} + entry.offset);
  library.ReadFeature(map->In(), point);
  if (!map->Index().IsGood() || !map->In().IsGood() || point.vertices.Count() == 0) {
    return std::nullopt;
  }
  return point.vertices.Start();
}

tRef<tAT5InfoRecord> tCategoryList::Open(int i) const {
  const tAT5Library& library = map->library;
  const tAT5CategoryEntry entry = library.ReadEntry(map->In(), *category, i);
  if (!map->In().IsGood()) return nullptr;
  if (const auto point = Read<tAT5PointFeature>(*map, entry)) {
    if (point->vertices.Count() == 0) return nullptr;
    const auto filePosition = static_cast<std::int32_t>(library.base + entry.offset);
    return DescribePoint({library, entry.feature, *point, filePosition}, map->In());
  }
  const auto area = Read<tAT5AreaFeature>(*map, entry);
  return area && !area->Parts().empty() ? DescribeArea(*map, entry.feature, *area) : nullptr;
}

bool IsSearchAll(const tSearchGroup& group) {
  return group.name == tAT5SearchCategory::kAll || group.name == Tr("Search All");
}

std::vector<tCategoryList> ListsOf(tLoadedMaps& maps, const tSearchGroup& group) {
  const tString name = IsSearchAll(group) ? tAT5SearchCategory::kAll : group.name;
  std::vector<tCategoryList> lists;
  for (tOpenMap* map : maps.For(maps.kObjects)) {
    for (const tAT5SearchCategory& category : map->library.categories) {
      if (!map->library.HasLayerFlag(category.feature, tAT5Library::kExists)) continue;
      if (maps.Order(category.name, name) != 0) continue;
      if (group.matchQualifier && maps.Order(category.secondName, group.qualifier) != 0) continue;
      lists.push_back({map, &category, category.count});
    }
  }
  return lists;
}
