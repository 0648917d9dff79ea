#pragma once

#include <cstdint>

namespace chart {

/** A drawing of assets/chart: its folder's number in the high byte, its own in the low one. The build
 *  makes their names, in "map/chart_engine/symbols/drawings.h". One that has several paints or turns
 *  stands for as many symbols, counted on from its name. */
enum tSymbol : std::uint16_t;

/** What the choice of a symbol depends on, other than the feature. */
struct tSymbolStyle {
  /** Buoys and beacons by their shapes, as on international charts; else by their meaning, as on
   *  those of the United States. */
  bool shapes = true;
  /** Large symbols. */
  bool near = true;
  /** For a dark ground. */
  bool night = false;
  /** Degrees that the chart is turned against the clock. */
  double rotation = 0;
};

}  // namespace chart
