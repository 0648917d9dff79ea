#pragma once

#include "map/search/names/name_index.h"
#include "map/search/names/sorted_tables.h"

/** The streets, the highways or the localities of one map. Entries count from 0. */
template <class tKey>
struct tNameTable {
  tNameTable(tOpenMap& map, tNameTableKind kind);

  tKey At(int entry) const;
  tNamePosition Position(int entry) const { return {map->number, entry}; }

  tOpenMap* map;
  tNameTableKind kind;
  int count;
};

/** Of the maps that are searched for them, without the empty ones. */
template <class tKey = tMapSearchKey>
std::vector<tNameTable<tKey>> NameTables(tLoadedMaps& maps, tNameTableKind kind) {
  const bool ofHighways = kind == tNameTableKind::Highways;
  std::vector<tNameTable<tKey>> tables;
  for (tOpenMap* map : maps.For(ofHighways ? maps.kHighways : maps.kStreets)) {
    if (const tNameTable<tKey> table(*map, kind); table.count > 0) tables.push_back(table);
  }
  return tables;
}

/** The number of a highway's street, 0 when there is none. Leaves the reader at its exits. */
int ReadHighwayStreet(tOpenMap& map, int highway);

/** Some maps set the ending of "42nd" apart by a mark, which nobody types. */
tString MarkOrdinalSuffix(tString typed);
