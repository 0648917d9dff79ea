#include "map/search/roads/highway.h"

#include "core/text/number_text.h"

tHighway::tHighway(tOpenMap& map, int entry)
    : map(&map), entry(entry), street(ReadHighwayStreet(map, entry)) {
  constexpr int kExitBytes = 8;
  if (street > 0) exits.resize(map.In().Count(kExitBytes));
  for (tAT5ExitReference& exit : exits) exit = ReadExitReference(map.In());
}

std::optional<tAT5PointFeature> tHighway::ReadPoint(int exit) const {
  if (exit < 0 || exit >= std::ssize(exits)) return std::nullopt;
  auto point = map->library.ReadFeatureAt<tAT5PointFeature>(map->In(), exits[exit].feature,
                                                            exits[exit].offset);
  if (point && point->vertices.Count() == 0) return std::nullopt;
  return point;
}

std::vector<tHighway::tExit> tHighway::ReadExits() const {
  std::vector<tExit> all;
  for (int i = 0; i < std::ssize(exits); ++i) {
    KernelSafePoint();
    const std::optional<tAT5PointFeature> point = ReadPoint(i);
    if (!point) continue;
    const tAT5Exit& exit = point->exit;
    all.push_back({{Reference(i), exit.name, exit.leadsTo, IntText(exit.mile)},
                   point->vertices.Start(),
                   static_cast<std::uint32_t>(exit.order)});
  }
  return all;
}

std::vector<tHighway> HighwaysOf(tLoadedMaps& maps, const tMapSearchKey& key) {
  std::vector<tHighway> highways;
  for (const auto& table : NameTables(maps, tNameTableKind::Highways)) {
    if (const auto entry = FindEntry(table, key)) highways.emplace_back(*table.map, *entry);
  }
  return highways;
}
