#include "map/search/roads/exits.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "core/text/number_text.h"
#include "map/database/road_names.h"
#include "map/database/search/object_search.h"
#include "map/database/search/point_info.h"
#include "map/search/roads/highway.h"

namespace {

using tExits = std::vector<tHighway::tExit>;

struct tWay {
  double north, east;

  static tWay Between(const tMercatorPoint& from, const tMercatorPoint& to) {
    return {double(DifferenceY(from.y, to.y)), double(DifferenceX(from.x, to.x))};
  }
  /** Less than a right angle apart. No way at all counts as north. */
  bool GoesWith(const tWay& other) const { return std::cos(Bearing() - other.Bearing()) > 0; }
  double Bearing() const { return std::atan2(east, north); }
  double Length() const { return std::hypot(north, east); }
};

/** From the nearest exit to the next one ahead. */
tNextExit ExitAhead(const tExits& exits, int nearest, const tMercatorPoint& position,
                    double heading) {
  constexpr int kAround = 5;  // exits to either side that tell the highway's direction
  const int last = static_cast<int>(exits.size()) - 1;
  const tWay road = tWay::Between(exits[std::max(nearest - kAround, 0)].position,
                                  exits[std::min(nearest + kAround, last)].position);
  const bool isReversed = !road.GoesWith({std::cos(heading), std::sin(heading)});
  const bool isPassed =
      road.GoesWith(tWay::Between(position, exits[nearest].position)) == isReversed;
  const int next = nearest + (!isPassed ? 0 : isReversed ? -1 : 1);
  return {exits[std::clamp(next, 0, last)], isReversed};
}

/** An exit that several maps have comes as the first of them has it. */
tExits MergedExits(const std::vector<tHighway>& highways) {
  // One map may have several exits of one order; they are told apart by counting.
  std::map<std::pair<std::uint32_t, int>, tHighway::tExit> byOrder;
  for (const tHighway& highway : highways) {
    std::map<std::uint32_t, int> seen;
    for (const tHighway::tExit& exit : highway.ReadExits()) {
      byOrder.emplace(std::pair(exit.order, seen[exit.order]++), exit);
    }
  }
  tExits merged;
  for (auto& [order, exit] : byOrder) merged.push_back(std::move(exit));
  return merged;
}

tExitService ServiceOf(const tAT5Library& library, int feature, const tAT5ExitService& stored) {
  tExitService service{JoinRoadNames(library.index, stored.nameIds),
                       stored.direction,
                       GetRoadName(library.index, stored.kindId),
                       library.MapSymbolIndex(stored.symbol, feature),
                       {}};
  for (const std::int32_t id : stored.amenityIds) {
    service.texts.push_back(GetRoadName(library.index, id));
  }
  return service;
}

}  // namespace

std::optional<tNextExit> FindNextExit(const tMercatorPoint& position, std::optional<double> heading,
                                      const tMapSearchKey& key) {
  tLoadedMaps maps;
  const tExits exits = MergedExits(HighwaysOf(maps, key));
  const auto nearest = std::ranges::min_element(exits, {}, [&](const tHighway::tExit& exit) {
    return tWay::Between(position, exit.position).Length();
  });
  if (nearest == exits.end()) return std::nullopt;
  if (!heading) return tNextExit{*nearest};
  return ExitAhead(exits, static_cast<int>(nearest - exits.begin()), position, *heading);
}

std::vector<tExitEntry> ListHighwayExits(const tMapSearchKey& key) {
  tLoadedMaps maps;
  const tExits exits = MergedExits(HighwaysOf(maps, key));
  return {exits.begin(), exits.end()};
}

tHighwayExit FindExitDetails(const tExitReference& reference) {
  tLoadedMaps maps;
  tOpenMap* map = maps.Find(reference.map);
  if (!map) return {};
  const tAT5Library& library = map->library;
  const tHighway highway(*map, reference.highway);
  const std::optional<tAT5PointFeature> point = highway.ReadPoint(reference.exit);
  if (!point) return {};
  const tAT5ExitReference& stored = highway.exits[reference.exit];
  const auto filePosition = static_cast<std::int32_t>(library.base + stored.offset);
  const auto object = DescribePoint({library, stored.feature, *point, filePosition}, map->In());
  if (!object) return {};

  tHighwayExit exit{.name = point->exit.name,
                    .highway = point->exit.leadsTo,
                    .description = IntText(point->exit.mile),
                    .object = tSharedHandle(object),
                    .position = object->position,
                    .services = {},
                    .reference = reference,
                    .highwayKey = map->ReadStreetKey(highway.street)};
  for (const tAT5ExitService& service : point->exit.services) {
    exit.services.push_back(ServiceOf(library, stored.feature, service));
  }
  return exit;
}

tExitReference FindExitReference(const tSharedHandle& object) {
  const auto* exit = InfoOf<tAT5ExitInfo>(object);
  tLoadedMaps maps;
  tOpenMap* map = exit ? maps.Find({exit->map, exit->scan}) : nullptr;
  for (int entry = 0; map && entry < map->library.highways.count; ++entry) {
    KernelSafePoint();
    if (ReadHighwayStreet(*map, entry) != exit->street) continue;
    const tHighway highway(*map, entry);
    for (int i = 0; i < std::ssize(highway.exits); ++i) {
      const std::int64_t position = std::int64_t{map->library.base} + highway.exits[i].offset;
      if (position == exit->filePosition) return highway.Reference(i);
    }
  }
  return {};
}

std::optional<tMapSearchKey> FindNearestHighway(const tMercatorPoint& position) {
  constexpr std::int32_t kHalfSide = 240'000;
  tLoadedMaps maps;
  const std::optional<tNearestLine> line = FindNearestLine(position, kHalfSide);
  if (!line) return std::nullopt;
  for (const auto& table : NameTables(maps, tNameTableKind::Highways)) {
    if (table.map->number.index != line->map) continue;
    // Of the names that the road has, the first that is a highway's.
    for (const int street : line->streets) {
      const tMapSearchKey key = table.map->ReadStreetKey(street);
      if (FindEntry(table, key)) return key;
    }
  }
  return std::nullopt;
}
