#pragma once

#include <optional>

#include "map/chart_engine/geo/mercator.h"

namespace chart {

/** One map of a chart file: a stretch of coast at one scale.
 *
 *  A *range* is the nautical miles that 256 pixels show. At *zoom* z a pixel is 2^z chart pixels, of
 *  which 2^kNativeZoom make one unit of the map's lines; its *level* is z - kNativeZoom. */
struct tMap {
  static constexpr int kNativeZoom = 12;
  static constexpr int kHighestLevel = 6;

  tBox bounds;  // metres
  tPoint size;  // units
  /** Where its layers begin, or for a legacy map its base. */
  uint32_t content = 0;
  /** The zoom at which it is 512 pixels high, and the range then. */
  int wholeZoom = 0;
  double wholeRange = 0;

  /** Nothing when it is empty or off the earth. */
  static std::optional<tMap> Make(const tBox& bounds, tPoint size, uint32_t content);

  int HighestZoom() const;
  double RangeAt(int zoom) const;
  /** The nearest, whether the map has it or not. */
  int ZoomForRange(double range) const;
  /** Nautical miles from a place inside to the nearest edge. */
  double BoundaryDistance(tPoint place) const;
};

}  // namespace chart
