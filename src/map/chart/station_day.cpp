#include "map/chart/station_day.h"

#include <span>

#include "map/chart/open_chart.h"
#include "map/database/info_record.h"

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

/** Where the curve turns and leads away from there by more than a ripple. Of two tops or bottoms with
 *  only a ripple between them and in their heights, the first. */
std::vector<tTideEvent> TurnsOf(std::span<const chart::tWaterLevel> curve) {
  using enum tTideEvent::tType;
  std::vector<tTideEvent> turns;
  tTideEvent::tType last = None;
  size_t top = 0, bottom = 0;  // since then
  for (size_t i = 1; i < curve.size(); ++i) {
    const auto above = [&](size_t other) {
      return static_cast<float>(curve[i].metres) - static_cast<float>(curve[other].metres);
    };
    if (above(top) > kRippleMetres || (top == i - 1 && above(top) >= 0)) top = i;
    if (above(bottom) < -kRippleMetres || (bottom == i - 1 && above(bottom) < 0)) bottom = i;
    if (last != High && above(top) < -kRippleMetres) {
      turns.push_back(As(last = High, curve[top]));
      bottom = i;
    } else if (last != Low && above(bottom) > kRippleMetres) {
      turns.push_back(As(last = Low, curve[bottom]));
      top = i;
    }
  }
  return turns;
}

/** The turns of `day`, which lies in the middle of `curve`: one at midnight shows only from there. */
std::vector<tTideEvent> EventsOf(std::span<const chart::tWaterLevel> curve,
                                 std::span<const chart::tWaterLevel> day) {
  const chart::tMoment midnight = day.front().time + chart::kDay;
  std::vector<tTideEvent> turns = TurnsOf(curve);
  std::erase_if(turns, [&](const tTideEvent& turn) {
    const chart::tMoment time = turn.time + kYear2000;
    return time < day.front().time || time >= midnight;
  });

  const chart::tWaterLevel &first = day.front(),
                           &last = *std::find_if(day.rbegin(), day.rend(),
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
tChartStationDay<tDay> Predict(const tChartObjectInfo& station, tTideTime local,
                               std::int32_t offset, int points,
                               tDay (*dayOf)(tPrediction&, tTideTime, int)) {
  const chart::tOccasion occasion = OccasionOf(local, offset);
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

chart::tOccasion OccasionOf(tTideTime local, std::int32_t offset) {
  return {local + kYear2000, static_cast<int>(chart::NearestMinute(offset))};
}

float DirectionOf(const chart::tStream& stream) {
  return static_cast<float>(stream.degrees.value_or(kNoCurrentDirection));
}

tTideDay TideDayOf(chart::tTide& tide, tTideTime local, int points) {
  points = std::clamp(points, 1, kMostPoints);
  constexpr chart::tMoment kAround = 4 * chart::kHour;
  const chart::tSteps steps = StepsOf(local, points);
  const int around = static_cast<int>((kAround + steps.step - 1) / steps.step);
  const auto curve = tide.Series({steps[-around], steps.step, steps.count + 2 * around});
  if (!curve) return {};
  const auto samples = std::span(*curve).subspan(around, steps.count);
  tTideDay day{EventsOf(*curve, samples), {}};
  for (int i = 0; i < points; ++i) {
    const double position = std::max(0.0, double(i) * samples.size() / points - 1);
    const size_t index = static_cast<size_t>(position);
    const chart::tWaterLevel &a = samples[index],
                             &b = samples[std::min(index + 1, samples.size() - 1)];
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
                                                   std::int32_t offset, int points) {
  return Predict(station, local, offset, points, TideDayOf);
}

tChartStationDay<tCurrentDay> PredictChartCurrentStation(const tChartObjectInfo& station,
                                                         tTideTime local, std::int32_t offset,
                                                         int points) {
  return Predict(station, local, offset, points, CurrentDayOf);
}
