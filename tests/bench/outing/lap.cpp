#include "bench/outing/lap.h"

#include <cmath>

namespace {

constexpr tLatLon kIsland = tLatLon::Degrees(41.38, -71.33);
constexpr int kLegSeconds = 1020;
constexpr int kFirstLegSeconds = 120;
/** The sides of a hexagon are as long as its corners are far from its middle. */
constexpr double kLegMiles = lap::kKnots * kLegSeconds / 3600;
constexpr double kTurn = kTwoPi / lap::kMarks;
constexpr std::int32_t kStartUtc = 266'846'400;  // that of the clock that tests turn

tSatelliteStatus Sky() {
  tSatelliteStatus sky{.channels = {},
                       .dilution = {.pdop = 1.8F, .hdop = 1, .vdop = 1.5F},
                       .count = 8,
                       .satellites = {}};
  for (int i = 0; i < sky.count; ++i) {
    const auto prn = static_cast<std::int16_t>(2 + 3 * i);
    sky.satellites[i] = {prn, 0.78 * i, 0.3 + 0.15 * i};
    sky.channels[i] = {.measured = true, .used = true, .prn = prn, .signal = 42};
  }
  return sky;
}

}  // namespace

tLatLon lap::Mark(int number) {
  tLatLon mark = kIsland;
  mark.Offset(kLegMiles, number % kMarks * kTurn);
  return mark;
}

int lap::MarkAhead(int second) { return (second + kLegSeconds - kFirstLegSeconds) / kLegSeconds; }

tPositionReport lap::ReportAt(int second) {
  const int mark = MarkAhead(second);
  const int secondsToGo = kFirstLegSeconds + mark * kLegSeconds - second;
  const double course = std::fmod((mark + 1) * kTurn, kTwoPi);
  const tLatLon from = Mark(mark + kMarks - 1), to = Mark(mark);
  const double partToGo = static_cast<double>(secondsToGo) / kLegSeconds;
  const tLatLon position(std::lerp(to.lat, from.lat, partToGo),
                         std::lerp(to.lon, from.lon, partToGo));

  tPositionReport report;
  report.fix = {.valid = true, .is3D = true, .speedKnots = kKnots, .course = course};
  report.fix.SetPosition(position);
  report.satellites = Sky();
  report.utc = tDateTime(kStartUtc + second);
  return report;
}
