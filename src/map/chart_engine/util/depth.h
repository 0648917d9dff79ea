#pragma once

#include <optional>
#include <string_view>

#include "map/chart_engine/catalogue/names.h"

namespace chart {

/** Between metres, feet and fathoms; any other unit counts as metres. */
double ConvertDepth(double depth, tUnit from, tUnit to);

/** A depth as a chart writes it. Never shown deeper than it is: the figures of a depth are cut off,
 *  and those of a drying height rounded up. */
struct tSounding {
  int whole = 0;
  /** The small figure: tenths, but feet after fathoms. 0 is not written, and none is from 30 metres
   *  down. */
  int parts = 0;
  /** A height above the chart's datum, which is underlined. */
  bool drying = false;

  bool operator==(const tSounding&) const = default;
};

tSounding SplitSounding(double depth, tUnit from, tUnit shown);

/** A label of a legacy chart such as "12.5", "-1" or "10 FT"; nothing when it is no depth. */
std::optional<tSounding> ParseSounding(std::string_view text, tUnit shown);

}  // namespace chart
