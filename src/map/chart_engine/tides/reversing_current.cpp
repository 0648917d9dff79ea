#include "map/chart_engine/tides/current_data.h"

namespace chart {
namespace {

using enum tStream::tKind;

/** A stream that runs to and fro along one axis, positive on the flood. */
class tReversingCurrent : public tCurrentMethod {
 public:
  tReversingCurrent(tHarmonicCurve curve, const tStationSource& source) : curve(std::move(curve)) {
    const tDirections measured = tDirections::Of(source.measured);
    directions = {measured.flood.value_or(0), measured.ebb.value_or(0)};
    if (!source.derived) return;
    differences.emplace(source);
    derived.emplace(differences->flood, differences->ebb);
    directions = differences->directions;
  }

  tStream At(tMoment time) override {
    const double knots = derived ? derived->At(curve, time) : curve.At(time);
    if (knots >= 0) return {Flood, time, knots, directions.flood};
    return {Ebb, time, -knots, directions.ebb};
  }

  std::optional<std::vector<tStream>> Day(tMoment start) override {
    tMoment earliest = 0, latest = 0;
    for (const auto kind : {MaxFlood, MaxEbb, SlackBeforeFlood, SlackBeforeEbb}) {
      const tMoment later = differences ? differences->Of(kind).Later() : 0;
      earliest = std::min(earliest, later);
      latest = std::max(latest, later);
    }
    auto events = EventsBetween(start - 15 * kMinute - latest, start + kDay - earliest);
    if (!events) return {};
    if (differences) return differences->Applied(*events, start);
    std::erase_if(*events, [&](const tStream& event) { return !IsOnDay(event.time, start); });
    return events;
  }

 private:
  std::optional<std::vector<tStream>> EventsBetween(tMoment time, tMoment end) const {
    std::vector<tStream> events;
    const auto add = [&](tStream::tKind kind, tMoment when, std::optional<double> degrees) {
      events.push_back({kind, NearestMinute(when), std::abs(curve.At(when)), degrees});
    };
    for (int looked = 0; time < end && looked < kMostTurns; ++looked) {
      const auto turn = curve.NextTurn(time);
      if (!turn) return {};
      if (const auto slack = curve.ChangeOfSign(time, turn->time); slack && *slack < turn->time) {
        add(turn->isHigh ? SlackBeforeFlood : SlackBeforeEbb, *slack, 0);
      }
      time = turn->time;
      // Where a flood only eases between two humps there is no ebb, and the other way round.
      if (turn->isHigh ? curve.At(time) < 0 : curve.At(time) > 0) continue;
      add(turn->isHigh ? MaxFlood : MaxEbb, time, turn->isHigh ? directions.flood : directions.ebb);
    }
    return events;
  }

  const tHarmonicCurve curve;
  tDirections directions;
  std::optional<tCurrentDifferences> differences;
  std::optional<tDerivedCurve> derived;
};

}  // namespace

std::unique_ptr<tCurrentMethod> ReversingCurrent(const tStationSource& source) {
  const auto curve = CurrentCurve(source, 0);
  return curve ? std::make_unique<tReversingCurrent>(*curve, source) : nullptr;
}

}  // namespace chart
