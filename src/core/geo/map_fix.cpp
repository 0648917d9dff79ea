#include "core/geo/map_fix.h"

#include <cmath>

#include "core/geo/rounding.h"

namespace {

/** Paper metres for a map metre. */
double PaperScale(const tMapFixChart& chart) {
  return std::cos(tLatLon(chart.origin).lat) / chart.scale;
}

}  // namespace

bool tMapFixChart::IsSet() const {
  return scale > 0 && origin.y <= kMercatorPoleY && origin.x <= kMercatorPeriod;
}

std::optional<tPlaneMetres> MapFixForward(const tMapFixChart& chart, const tMercatorPoint& point) {
  if (!chart.IsSet()) return std::nullopt;
  const double paper = PaperScale(chart);
  return tPlaneMetres{paper * DifferenceX(chart.origin.x, point.x),
                      paper * DifferenceY(chart.origin.y, point.y)};
}

std::optional<tMercatorPoint> MapFixInverse(const tMapFixChart& chart, const tPlaneMetres& offset) {
  if (!chart.IsSet()) return std::nullopt;
  const double paper = PaperScale(chart);
  return tMercatorPoint(
      RoundToInt32(chart.origin.y + offset.north / paper),
      tMercatorPoint::Wrapped(RoundToInt32(chart.origin.x + offset.east / paper)));
}
