#pragma once

#include "map/database/bench_maps/test_map.h"

/** A village about the point where the equator meets the prime meridian, with something of every kind.
 *  Places are metres east and north of it:
 *
 *      the pond          -300..-100, -100..100, with an islet of 40 m about (-200, 0)
 *      Main Street       along y = 200 from x = -300 to 300: odd numbers 1..99 north, even ones south
 *      the old track     along x = 350 from y = -200 to 0, in small steps
 *      the highway       along y = -280; its exit 12 at (0, -280)
 *      contours          100 m along x = 100 and 200 m along x = 200, from y = -100 to 100
 *      shops             "Baker" (0, 100), "Bank" (20, 100), "Butcher" 20 km east, in a grid of its own
 *      a tide station    (0, -100), from version 7
 *      a hill            1000..2000, 0..1000: 48 m in the south, 2000 m in the north
 */
namespace village {

enum tFeature {
  kPond,
  kStreet,
  kTrack,
  kHighway,
  kContour,
  kShield,
  kShop,
  kExit,
  kTide,
  kHill,
  kGrid
};
enum tColour { kWater = 1, kShore = 2, kRoad = 4, kSign = 5, kShieldColour = 6 };

tTestMap Map(int version = 10);

tTestDefinition AreaDefinition(const std::string& name, int layer, int colour);
/** Clockwise. */
tBytes Ring(int west, int south, int east, int north);
/** A base map of one square, which an area of its colour covers. */
tTestMap Square(const std::string& name, const tMercatorRect& place, int colour);

}  // namespace village
