#pragma once

#include <optional>

#include "core/geo/mercator.h"
#include "nav/gps/gps_fix.h"

/** The mean of the fixes of a boat that lies still, also on the 180th meridian. */
class tPositionAverage {
 public:
  void Add(const tGpsFix& fix);

  /** Of fixes with a position. */
  int Count() const { return count; }
  std::optional<tMercatorPoint> Position() const;
  /** Feet; nothing when no fix had one. */
  std::optional<int> Altitude() const;

 private:
  tMercatorPoint first;
  double north = 0, east = 0;  // sums, counted from the first fix
  int count = 0;
  double feet = 0;
  int altitudes = 0;
};
