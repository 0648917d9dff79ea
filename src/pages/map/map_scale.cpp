#include "pages/map/map_scale.h"

#include <cmath>
#include <numbers>

#include "core/geo/rounding.h"
#include "core/lengths.h"
#include "core/text/number_text.h"
#include "pages/map/boat.h"

namespace {

/** In the user's unit; the last one only in kilometres. */
constexpr double kRanges[] = {0.02, 0.03, 0.04, 0.05, 0.06, 0.08, 0.1,  0.15, 0.2, 0.3, 0.4,
                              0.6,  0.8,  1,    1.5,  2,    3,    4,    5,    6,   8,   10,
                              15,   20,   30,   40,   60,   80,   100,  150,  200, 300, 400,
                              600,  800,  1000, 1500, 2000, 3000, 4000, 8000};

int HighestIndex(const tUnitSettings& units) {
  return std::ssize(kRanges) - (units.distance == tDistanceUnit::Metric ? 1 : 2);
}

tString WithoutTrailingZeros(tString number) {
  const auto isDigit = [](tUnit unit) { return unit.code >= '0' && unit.code <= '9'; };
  if (std::all_of(number.begin(), number.end(), isDigit)) return number;
  int length = number.Length();
  while (number[length - 1] == '0') --length;
  number.Truncate(isDigit(number[length - 1]) ? length : length - 1);
  return number;
}

}  // namespace

double RangeOfZoomIndex(int index, const tUnitSettings& units) {
  const double shown = kRanges[std::clamp(index, 0, HighestIndex(units))];
  return units.Distance().Stored(shown) * kMetresPerNauticalMile;
}

int ZoomIndexOfRange(double metres, const tUnitSettings& units) {
  int index = 0;
  const auto midway = [&] {
    return (RangeOfZoomIndex(index, units) + RangeOfZoomIndex(index + 1, units)) / 2;
  };
  while (index < HighestIndex(units) && metres > midway()) ++index;
  return index;
}

tMapScale tMapScale::Stepped(tZoom zoom, const tMercatorPoint& centre,
                             const tUnitSettings& units) const {
  constexpr int kWidest = kMercatorPeriod / 6, kNarrowest = 100;
  if (!IsOnMap(centre)) return {RangeOfZoomIndex(0, units), worldWidth};

  const double from = rangeMetres * (isChartNative && zoom == tZoom::Out ? std::numbers::sqrt2 : 1);
  int index = ZoomIndexOfRange(from, units) + (zoom == tZoom::Out) - (zoom == tZoom::In);
  index = std::clamp(index, 0, HighestIndex(units));
  const double stretch = 1 / std::cos(tLatLon(centre).lat);
  const auto width = [&] { return RangeOfZoomIndex(index, units) * stretch; };
  while (width() >= kWidest && index > 0) --index;
  while (width() < kNarrowest && index < HighestIndex(units)) ++index;
  return {RangeOfZoomIndex(index, units), RoundToInt32(width()) & ~1};
}

tString tMapScale::Text(const tUnitSettings& units) const {
  if (!isChartNative) {
    const double shown = units.Distance().Shown(rangeMetres / kMetresPerNauticalMile);
    return WithoutTrailingZeros(FormatDoubleFitted(shown, 4, 2));
  }
  constexpr double kChartMilesPerMetre = 0.0001740918661021294, kLargestFraction = 0.6;
  const double miles = rangeMetres * kChartMilesPerMetre;
  if (miles < kLargestFraction) return "1/" + FormatDoubleFitted(1 / miles, 3, 0);
  // Each step doubles the last: 0.6 and 1.2 must not both read 1.
  const bool isNearlyWhole = std::abs(miles - std::round(miles)) < 0.1;
  return FormatDoubleFitted(miles, 4, miles < 2 && !isNearlyWhole ? 1 : 0);
}

tZoom ZoomToKeepInView(tScreenPoint destination, tSize area) {
  const int toSide = std::min<int>(destination.x, area.width - destination.x);
  const int toEnd = std::min<int>(destination.y, area.height - destination.y);
  if (toSide < area.width / 16 || toEnd < area.height / 16) return tZoom::Out;
  return toSide > area.width / 8 || toEnd > area.height / 8 ? tZoom::In : tZoom::Keep;
}
