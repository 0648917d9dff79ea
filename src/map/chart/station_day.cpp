#include "map/chart/station_day.h"

#include "map/chart/open_chart.h"
#include "map/database/info_record.h"
#include "nav/gps/gps.h"

namespace {

constexpr chart::tMoment kYear2000 = chart::StartOfYear(2000);
constexpr int kMostPoints = 799;
/** Of three minutes each. */
constexpr int kMostSamples = 500;
/** A turn that leads no farther from the last one is only a ripple. */
constexpr float kRippleMetres = 0.015f;

/** As many as are asked for, or the next fewer that divide the 25 hours evenly. */
chart::tSteps StepsOf(tTideTime local, int points) {
  int count = std::min(points, kMostSamples);
  while (kMostSamples % count != 0) --count;
  return {chart::StartOfDay(local + kYear2000), kMostSamples / count * 3 * chart::kMinute, count};
}

tTideEvent As(tTideEvent::tType type, const chart::tWaterLevel& level) {
  return {type, static_cast<float>(level.metres), level.time - kYear2000};
}

/** Those of the first day: the samples go on after midnight. */
std::vector<tTideEvent> TurnsOf(const std::vector<chart::tWaterLevel>& samples) {
  const chart::tMoment midnight = samples.front().time + chart::kDay;
  std::vector<tTideEvent> turns;
  const auto rises = [&](size_t i) {
    return float(samples[i].metres) >= float(samples[i - 1].metres);
  };
  for (size_t i = 2; i < samples.size() && samples[i - 1].time < midnight; ++i) {
    if (rises(i) == rises(i - 1)) continue;
    const bool isHigh = rises(i - 1);
    const double gain =
        turns.empty() ? INFINITY : (samples[i].metres - turns.back().metres) * (isHigh ? 1 : -1);
    if (gain > kRippleMetres)
      turns.push_back(As(isHigh ? tTideEvent::High : tTideEvent::Low, samples[i - 1]));
  }

  const chart::tWaterLevel &first = samples.front(),
                           &last = *std::find_if(samples.rbegin(), samples.rend(),
                                                 [&](auto&level) { return level.time < midnight; });
  const double rise = last.metres - first.metres;
  for (const auto type : {tTideEvent::Low, tTideEvent::High}) {
    if (std::ranges::count(turns, type, &tTideEvent::type)) continue;
    const bool isFirst = type == tTideEvent::Low ? rise > 0 : rise < 0;
    turns.insert(isFirst ? turns.begin() : turns.end(), As(type, isFirst ? first : last));
  }
  return turns;
}

tCurrentEvent EventOf(const chart::tStream& stream) {
  // In the order of the engine's kinds.
  constexpr std::pair<tCurrentEvent::tType, int> kTypesAndSigns[] = {
      {tCurrentEvent::MaxFlood, 1},
      {tCurrentEvent::MaxEbb, -1},
      {tCurrentEvent::SlackBeforeFlood, 1},
      {tCurrentEvent::SlackBeforeEbb, -1},
      {tCurrentEvent::Flood, 1},
      {tCurrentEvent::Ebb, -1},
      {tCurrentEvent::Vector, 1},
      {tCurrentEvent::Weakest, 1}};
  const auto [type, sign] = kTypesAndSigns[static_cast<int>(stream.kind)];
  return {type, static_cast<float>(sign * stream.knots), DirectionOf(stream),
          stream.time - kYear2000};
}

template <class tPrediction, class tDay>
tChartStationDay<tDay> Predict(const tChartObjectInfo& station, tTideTime local, int points,
                               tDay (*dayOf)(tPrediction&, tTideTime, int)) {
  const chart::tOccasion occasion = OccasionOf(local);
  tChartStationDay<tDay> result;
  std::optional<tPrediction> prediction;
  {  // The chart is not kept from the map while the day is worked out.
    const tOpenChart chart;
    const chart::tObjectTables* tables = chart.TablesOf(station.chart);
    const auto object = tables ? tables->Object(station.object) : std::nullopt;
    if (!object) return result;
    result.name = TitleFromChartText(object->name);
    prediction = tPrediction::Of(*tables, station.object, occasion);
  }
  if (prediction) result.day = dayOf(*prediction, local, points);
  return result;
}

}  // namespace

chart::tOccasion OccasionOf(tTideTime local) {
  const chart::tMoment zone =
      chart::NearestMinute(GPS().OffsetAt(static_cast<std::int32_t>(local)));
  return {local + kYear2000, static_cast<int>(zone)};
}

float DirectionOf(const chart::tStream& stream) {
  return static_cast<float>(stream.degrees.value_or(kNoCurrentDirection));
}

tTideDay TideDayOf(chart::tTide& tide, tTideTime local, int points) {
  points = std::clamp(points, 1, kMostPoints);
  const auto samples = tide.Series(StepsOf(local, points));
  if (!samples) return {};
  tTideDay day{TurnsOf(*samples), {}};
  for (int i = 0; i < points; ++i) {
    const double position = std::max(0.0, double(i) * samples->size() / points - 1);
    const size_t index = static_cast<size_t>(position);
    const chart::tWaterLevel &a = (*samples)[index],
                             &b = (*samples)[std::min(index + 1, samples->size() - 1)];
    const double share = position - index;
    day.samples.push_back(
        As(tTideEvent::Sample, {a.kind, a.time + chart::WholeSeconds((b.time - a.time) * share),
                                std::lerp(a.metres, b.metres, share)}));
  }
  return day;
}

tCurrentDay CurrentDayOf(chart::tCurrent& current, tTideTime local, int points) {
  points = std::clamp(points, 1, kMostPoints);
  const auto events = current.Day(local + kYear2000);
  const auto samples = events ? current.Series(StepsOf(local, points)) : std::nullopt;
  if (!samples) return {};
  tCurrentDay day;
  for (const chart::tStream& event : *events) day.events.push_back(EventOf(event));
  for (int i = 0; i < points; ++i) {
    day.samples.push_back(EventOf((*samples)[std::max(i - 1, 0) * samples->size() / points]));
  }
  return day;
}

tChartStationDay<tTideDay> PredictChartTideStation(const tChartObjectInfo& station, tTideTime local,
                                                   int points) {
  return Predict(station, local, points, TideDayOf);
}

tChartStationDay<tCurrentDay> PredictChartCurrentStation(const tChartObjectInfo& station,
                                                         tTideTime local, int points) {
  return Predict(station, local, points, CurrentDayOf);
}
