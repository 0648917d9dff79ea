#pragma once

#include <atomic>
#include <functional>
#include <optional>
#include <vector>

#include "map/database/info_record.h"

/** Searches through the blocks of all maps, whatever is drawn of them. They take the read lock, and
 *  run on the caller's task. What lies under the cursor is asked through cursor_query.h. */

/** Once round the earth, in nautical miles. */
constexpr double kWholeWorldNm = 21566.225702010233;

struct tRingSearch {
  tMercatorPoint centre = {};
  /** "Search All" for every category; an empty subcategory for all of its parts. */
  tString category = "Search All", subcategory = {};
  /** When it is given, names must begin with it, or be it. */
  std::optional<tString> name = {};
  bool isWholeName = false;
  double mostNm = kWholeWorldNm;
  /** When it is given, points that it refuses are passed over before they are described. */
  std::function<bool(const tMercatorPoint&)> isWanted = {};
  /** Gets each point once, roughly the nearer ones first. Answers from how many nautical miles on no
   *  more are wanted. */
  std::function<double(const tRef<tAT5InfoRecord>&)> onResult = {};
  /** Once it is set, the search ends. */
  const std::atomic<bool>* abort = nullptr;
};
/** In squares that begin at 6 km from the centre and double. Whole blocks are searched, so points from
 *  further away than asked for come too. Tells how many nautical miles far it has looked. */
double SearchAllRings(const tRingSearch& search);

/** The point with exactly this position and name. An exit is also found as "I-95 Exit 12". Empty when
 *  there is none. */
tSharedHandle SearchObjectAtPoint(const tMercatorPoint& position, const tString& name);

struct tNearestLine {
  int map = 0;
  /** Numbers in the map's street index, from 1. */
  std::vector<std::int32_t> streets;
};
/** Among the highways in a square of so many map metres to each side. */
std::optional<tNearestLine> FindNearestLine(const tMercatorPoint& position, std::int32_t halfSide);
