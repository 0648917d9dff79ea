#pragma once

#include "map/search/names/name_tables.h"

/** A highway of one map, with its exits in their order. */
class tHighway {
 public:
  /** Without exits when the map has no such entry. */
  tHighway(tOpenMap& map, int entry);

  struct tExit : tExitEntry {
    tMercatorPoint position;
    /** Along the highway, the same in all maps. */
    std::uint32_t order = 0;
  };

  /** Nothing for an exit that is not there, or is damaged. */
  std::optional<tAT5PointFeature> ReadPoint(int exit) const;
  /** Those that can be read. */
  std::vector<tExit> ReadExits() const;
  tExitReference Reference(int exit) const { return {map->number, entry, exit}; }

  tOpenMap* map;
  int entry;
  /** Its number in the street index. */
  int street;
  std::vector<tAT5ExitReference> exits;
};

/** In each map that lists it. */
std::vector<tHighway> HighwaysOf(tLoadedMaps& maps, const tMapSearchKey& key);
