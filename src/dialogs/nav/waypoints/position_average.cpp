#include "dialogs/nav/waypoints/position_average.h"

#include "core/geo/rounding.h"

void tPositionAverage::Add(const tGpsFix& fix) {
  if (fix.is3D) {
    feet += fix.altitudeFt;
    ++altitudes;
  }
  if (!fix.valid) return;
  const tMercatorPoint point(fix.Position());
  if (count++ == 0) first = point;
  north += DifferenceY(first.y, point.y);
  east += DifferenceX(first.x, point.x);
}

std::optional<tMercatorPoint> tPositionAverage::Position() const {
  if (count == 0) return std::nullopt;
  return tMercatorPoint(RoundToInt32(first.y + north / count),
                        tMercatorPoint::Wrapped(RoundToInt32(first.x + east / count)));
}

std::optional<int> tPositionAverage::Altitude() const {
  if (altitudes == 0) return std::nullopt;
  return RoundToInt32(feet / altitudes);
}
