#pragma once

#include <optional>

#include "make_map/town/kinds.h"
#include "make_map/writer/map.h"

/** A town as its source tells it, in map metres, and the map that is made of it. */
namespace mapmaker {

struct tTownArea {
  const tAreaKind* kind;
  std::string name{};
  tPaths rings{};
  int tier = 0;  // see overlaps.h
};

struct tWay {
  const tWayKind* kind;
  std::string name{};
  tPath path{};
  std::string route{};  // the number on a highway's signs, such as "I-95"
  double heightMetres = 0;
};

struct tHouse {
  std::string street;
  int number;
  tPoint at;
  tPlace place;
};

struct tTownPoint {
  const tPointKind* kind;
  std::string name{};
  tPoint at{};
  tPlace place{};
  std::string address{}, phone{};
  std::vector<std::string> amenities{};
  double roomMetres = 1e9;  // see tLabel
};

/** It belongs to the highways that it lies on, else to the nearest, and has the services that lie near
 *  it. */
struct tTownExit {
  std::string number, leadsTo;
  tPoint at;
  int mile = 0;  // 0 when no sign tells it
};

/** Of a town or a village. */
struct tCentre {
  tPoint at;
  tShared<tPlace> place;
};

struct tTerrain {
  tBox box;
  tTileRecord heights;
};

struct tTown {
  std::string name{}, source{};
  tBox box{};             // what lies outside is cut off
  bool hasFrame = false;  // shows the box from afar
  tPlace place{};         // of what has none of its own, when there are no centres
  std::vector<tCentre> centres{};
  std::vector<tTownArea> areas{};
  std::vector<tWay> ways{};
  std::vector<tHouse> houses{};
  std::vector<tTownPoint> points{};
  std::vector<tTownExit> exits{};
  std::optional<tTerrain> terrain{};

  /** By the nearest centre. */
  tShared<tPlace> PlaceAt(tPoint at) const;
};

tMap TownMap(const tTown& town);

}  // namespace mapmaker
