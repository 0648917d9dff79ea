#include "map/chart_engine/tides/standard_port.h"

namespace chart {
namespace {

using enum tWaterLevel::tKind;

constexpr tMoment kHalfDay = kDay / 2;

/** Two points of a line; any of their figures may be NaN. */
struct tPair {
  double x1, y1, x2, y2;

  double At(double x) const { return y1 + (x - x1) * (y2 - y1) / (x2 - x1); }
};

/** Of high water, or of low water. */
struct tDifferences {
  /** Seconds later, by the time of day at the standard port. */
  tPair times;
  /** Metres higher, by the height there. */
  tPair heights;
};

/** A port that has the tide of a standard port, with differences in time and height. */
class tSecondaryPort : public tTideMethod {
 public:
  tSecondaryPort(const tStationData& standard, const tStationData& own)
      : standard(standard),
        seasonal(SeasonalCorrections(own, 64, standard.MetresInUnit())),
        variesWithHour(standard.VariesWithHour()) {
    const auto seconds = [&](int i) { return own.Number(16 + 4 * i) * kMinute; };
    high.times = {seconds(0), seconds(1), seconds(2), seconds(3)};
    low.times = {seconds(4), seconds(5), seconds(6), seconds(7)};

    enum { kHighSprings, kHighNeaps, kLowNeaps, kLowSprings };
    const auto between = [&, unit = standard.MetresInUnit()](int a, int b) {
      return tPair{standard.Number(16 + 4 * a) * unit, own.Number(48 + 4 * a) * unit,
                   standard.Number(16 + 4 * b) * unit, own.Number(48 + 4 * b) * unit};
    };
    high.heights = between(kHighNeaps, kHighSprings);
    low.heights = between(kLowSprings, kLowNeaps);
    if (std::isnan(high.heights.y1) && std::isnan(low.heights.y2)) {
      high.heights = low.heights = between(kLowSprings, kHighSprings);
    }
  }

  double HeightAt(tMoment time) override { return Series({time, kHour, 1})[0]; }

  std::vector<double> Series(tSteps steps) override {
    // From early enough to begin with a turn that lies behind, also where there is one tide a day.
    std::optional<tTurn> last = TurnAfter(steps.start - Reach() - kDay), next = Following(last);
    std::vector<double> heights;
    for (int i = 0; i < steps.count; ++i) {
      while (next && next->here.time <= steps[i]) last = next, next = Following(last);
      heights.push_back(next ? Between(*last, *next, steps[i]) : NAN);
    }
    return heights;
  }

  std::optional<std::vector<tWaterLevel>> Day(tMoment start) override {
    const auto extremes = standard.Extremes(start - Reach(), start + kDay + Reach());
    if (!extremes) return {};
    std::vector<tWaterLevel> events;
    for (const tWaterLevel& extreme : *extremes) {
      const auto here = Corrected(extreme);
      if (here && IsOnDay(here->time, start)) events.push_back(*here);
    }
    return events;
  }

 private:
  /** A high or low water at both ports. */
  struct tTurn {
    tWaterLevel there, here;
  };

  /** No turn comes more than this earlier or later than at the standard port. */
  tMoment Reach() const {
    tMoment reach = 0;
    for (const double seconds : {high.times.y1, high.times.y2, low.times.y1, low.times.y2}) {
      reach = std::clamp(std::abs(WholeSeconds(seconds)), reach, kDay);
    }
    return reach;
  }

  /** The differences go from the first to the second and back twice a day. */
  double SecondsLater(const tPair& times, tMoment time) const {
    if (!variesWithHour) return times.y1;
    if (std::isnan(times.x1 + times.x2)) return NAN;
    const double second = Modulo(WholeSeconds(times.x2 - times.x1), kHalfDay);
    const double now = Modulo(time - WholeSeconds(times.x1), kHalfDay);
    return tPair{now < second ? 0.0 : kHalfDay, times.y1, second, times.y2}.At(now);
  }

  std::optional<tWaterLevel> Corrected(tWaterLevel extreme) const {
    const tDifferences& differences = extreme.kind == High ? high : low;
    const double later = SecondsLater(differences.times, extreme.time);
    extreme.metres += differences.heights.At(extreme.metres);
    extreme.metres -= standard.constants.seasonal.In(DateOf(extreme.time).month);
    extreme.time += WholeSeconds(later);
    extreme.metres += seasonal.In(DateOf(extreme.time).month);
    if (!(std::abs(later) <= kDay) || !std::isfinite(extreme.metres)) return {};
    return extreme;
  }

  std::optional<tTurn> TurnAfter(tMoment time) {
    const auto there = standard.NextExtreme(time);
    const auto here = there ? Corrected(*there) : std::nullopt;
    return here ? std::optional(tTurn{*there, *here}) : std::nullopt;
  }

  std::optional<tTurn> Following(const std::optional<tTurn>& turn) {
    return turn ? TurnAfter(turn->there.time + kHour) : std::nullopt;
  }

  /** The curve of the standard port, stretched to meet this port's high and low water. */
  double Between(const tTurn& last, const tTurn& next, tMoment time) {
    if (last.here.time == next.here.time) return NAN;
    const double stretch =
        double(next.there.time - last.there.time) / (next.here.time - last.here.time);
    const tTurn& top = last.there.kind == High ? last : next;
    const double there = standard.HeightAt(
        top.there.time + WholeSeconds((time - top.here.time) * std::abs(stretch)));
    const double toGo =
        std::abs((there - next.there.metres) / (next.there.metres - last.there.metres));
    return std::lerp(next.here.metres, last.here.metres, toGo);
  }

  tStandardPort standard;
  const tPortConstants::tMonthly seasonal;
  const bool variesWithHour;
  tDifferences high, low;
};

}  // namespace

std::unique_ptr<tTideMethod> PortTide(const tStationSource& source) {
  if (source.derived) return std::make_unique<tSecondaryPort>(source.measured, *source.derived);
  return std::make_unique<tStandardPort>(source.measured);
}

}  // namespace chart
