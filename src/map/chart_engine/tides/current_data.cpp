#include "map/chart_engine/tides/current_data.h"

namespace chart {

using enum tStream::tKind;

std::optional<tHarmonicCurve> CurrentCurve(const tStationSource& source, int axis) {
  constexpr size_t kFirstMean = 40;
  const tStationData& data = source.measured;
  const size_t axes = data.Axes() == tStationData::tAxes::One ? 1 : 2;
  if (data.Size() < kFirstMean + 4 * axes) return {};
  const size_t count = ((data.Size() - kFirstMean) / axes - 4) / 8;
  return tHarmonicCurve::Of(source,
                            {kFirstMean + axis * (4 + 8 * count), count, 1, data.IsSquared()});
}

tCurrentDifferences::tCurrentDifferences(const tStationSource& source) {
  const tStationData& own = *source.derived;
  const int power = source.measured.IsSquared() ? 2 : 1;
  slackBeforeFlood = {own.Number(4) * kMinute};
  flood = {own.Number(8) * kMinute, std::pow(own.Number(20), power)};
  slackBeforeEbb = {own.Number(12) * kMinute};
  ebb = {own.Number(16) * kMinute, std::pow(own.Number(24), power)};
  directions = {own.Value(44), own.Value(60)};
}

const tDifference& tCurrentDifferences::Of(tStream::tKind event) const {
  if (event == MaxFlood || event == MaxEbb) return event == MaxFlood ? flood : ebb;
  return event == SlackBeforeFlood ? slackBeforeFlood : slackBeforeEbb;
}

std::vector<tStream> tCurrentDifferences::Applied(const std::vector<tStream>& events,
                                                  tMoment dayStart) const {
  std::vector<tStream> moved;
  for (tStream event : events) {
    const tDifference& difference = Of(event.kind);
    event.time += difference.Later();
    event.knots = std::abs(event.knots * difference.ratio);
    event.degrees = event.kind == MaxFlood ? directions.flood
                    : event.kind == MaxEbb ? directions.ebb
                                           : std::nullopt;
    if (difference.IsKnown() && IsOnDay(event.time, dayStart)) moved.push_back(event);
  }
  return moved;
}

}  // namespace chart
