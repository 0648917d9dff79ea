#include "map/chart_engine/tides/moon_phases.h"
#include "map/chart_engine/tides/standard_port.h"
#include "map/chart_engine/tides/stream_cycle.h"

namespace chart {
namespace {

using enum tStream::tKind;

bool IsSlack(tStream::tKind kind) { return kind == SlackBeforeFlood || kind == SlackBeforeEbb; }

/** The short way round, so that between 350 and 10 degrees it sets north. */
tStream Between(const tStream& a, const tStream& b, tMoment time) {
  const double share = double(time - a.time) / (b.time - a.time);
  const double degrees = *a.degrees + share * NormalLongitude(*b.degrees - *a.degrees);
  return {Unknown, time, std::lerp(a.knots, b.knots, share), NormalBearing(degrees)};
}

/** A tidal diamond: set and rate for each hour around high water at a standard port. */
class tStreamTable : public tCurrentMethod {
 public:
  struct tRow {
    double degrees, springKnots, neapKnots;
  };
  using tRows = std::array<tRow, kStreamRows>;

  tStreamTable(const tStationData& port, const tRows& rows) : port(port), rows(rows) {}

  tStream At(tMoment time) override {
    tStream stream = Series({time, kHour, 1})[0];
    stream.kind = Unknown;
    return stream;
  }

  std::vector<tStream> Series(tSteps steps) override {
    const tStreamRates rates = RatesAt(steps.start);
    const tStreamCycle cycle(rates);
    const std::vector<tStream> hours = Hours(steps.start, steps[steps.count], rates, cycle);
    std::vector<tStream> streams;
    tStream::tKind half = Unknown;
    auto next = hours.begin();
    for (int i = 0; i < steps.count; ++i) {
      for (; next != hours.end() && next->time <= steps[i]; ++next) {
        if (next->kind == Unknown || !cycle.IsWhole()) continue;
        half = next->kind == SlackBeforeFlood || next->kind == MaxFlood ? Flood : Ebb;
      }
      const bool isCovered = next != hours.begin() && next != hours.end();
      streams.push_back(isCovered ? Between(next[-1], *next, steps[i]) : tStream{half, 0, NAN, {}});
      streams.back().kind = half;
    }
    return streams;
  }

  std::optional<std::vector<tStream>> Day(tMoment start) override {
    const tStreamRates rates = RatesAt(start);
    const tStreamCycle cycle(rates);
    const std::vector<tStream> hours = Hours(start, start + kDay, rates, cycle);
    if (hours.empty()) return {};
    std::vector<tStream> events;
    for (const tStream& hour : hours) {
      const bool isSecond = hour.kind == SlackBeforeEbb || hour.kind == MaxEbb;
      if (hour.kind == Unknown || !IsOnDay(hour.time, start)) continue;
      if (isSecond && !cycle.IsWhole()) continue;
      if (events.empty() || events.back().kind != hour.kind) events.push_back(hour);
    }
    return events;
  }

 private:
  /** Between springs and neaps as the days lie between the phases of the moon. */
  tStreamRates RatesAt(tMoment time) const {
    const tMoment now = time - port.constants.zone;
    const tMoonPhase next = NextMoonPhase(now);
    const double toGo = DaysBetween(now, next.time);
    const double ahead = toGo / (DaysBetween(PreviousMoonPhase(now).time, now) + toGo);
    tStreamRates rates;
    std::ranges::transform(rows, rates.begin(), [&](const tRow& row) {
      return std::lerp(row.neapKnots, row.springKnots, next.IsQuarter() ? ahead : 1 - ahead);
    });
    return rates;
  }

  /** The rows at their times, from before `from` until after `to`. */
  std::vector<tStream> Hours(tMoment from, tMoment to, const tStreamRates& rates,
                             const tStreamCycle& cycle) {
    constexpr tMoment kReach = 20 * kHour;  // also where there is one tide a day
    std::vector<tStream> hours;
    const auto extremes = port.Extremes(from - kReach, to + kReach);
    if (!extremes) return hours;
    for (const tWaterLevel& water : *extremes) {
      if (water.kind != tWaterLevel::tKind::High) continue;
      for (int row = 0; row < kStreamRows; ++row) {
        tStream hour{cycle.EventIn(row), water.time + (row - kHighWaterRow) * kHour,
                     std::abs(rates[row]), rows[row].degrees};
        if (!hours.empty() && hour.time <= hours.back().time) continue;
        // Where one tide ends and the next begins, the event goes to the row that shows it better.
        if (!hours.empty() && hours.back().kind == hour.kind) {
          tStream& last = hours.back();
          const bool isBetter =
              IsSlack(hour.kind) ? hour.knots <= last.knots : hour.knots >= last.knots;
          (isBetter ? last : hour).kind = Unknown;
        }
        hours.push_back(hour);
      }
    }
    return hours;
  }

  tStandardPort port;
  const tRows rows;
};

}  // namespace

std::unique_ptr<tCurrentMethod> TabledStream(const tStationSource& source) {
  constexpr size_t kFirstRow = 8, kRowSize = 13;
  const tStationData& data = *source.derived;
  tStreamTable::tRows rows;
  for (size_t i = 0; i < rows.size(); ++i) {
    const size_t at = kFirstRow + i * kRowSize;
    rows[i] = {double(data.Word(at + 1)), data.Number(at + 3), data.Number(at + 9)};
    if (rows[i].degrees < 0 || std::isnan(rows[i].springKnots + rows[i].neapKnots)) return {};
  }
  return std::make_unique<tStreamTable>(source.measured, rows);
}

}  // namespace chart
