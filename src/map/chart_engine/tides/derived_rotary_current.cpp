#include "map/chart_engine/tides/rotary_current.h"

namespace chart {
namespace {

using enum tStream::tKind;

/** The reference's events are looked for from so long before the day begins. */
constexpr tMoment kEarlyStart = 8 * kHour;
constexpr tMoment kLongestSearch = 3 * kDay;

/** Of the nearest maximum of that kind; 0 when there is none. */
double HeightNear(const std::vector<tStream>& events, tStream::tKind kind, tMoment time) {
  const auto nearest = std::ranges::min_element(events, {}, [&](const tStream& event) {
    return std::pair(event.kind != kind, std::abs(event.time - time));
  });
  return nearest->kind == kind ? nearest->knots : 0;
}

/** A secondary station whose reference has two axes. */
class tDerivedRotaryCurrent : public tCurrentMethod {
 public:
  tDerivedRotaryCurrent(tRotaryCurrent reference, const tStationSource& source)
      : reference(std::move(reference)), differences(source) {}

  tStream At(tMoment time) override {
    const tDifference &flood = differences.flood, &ebb = differences.ebb;
    const double middle = (flood.seconds + ebb.seconds) / 2;
    const tMoment about = time - WholeSeconds(middle);
    if (!cycle || about < cycle->from || about > cycle->until) cycle = CycleAt(about);
    if (!cycle) return {Unknown, time, NAN, {}};

    // From -1 at the height of the ebb to 1 at that of the flood.
    const tStream rough = reference.At(about);
    const bool isFlood = rough.kind == Flood;
    const double height = HeightNear(cycle->events, isFlood ? MaxFlood : MaxEbb, about);
    const double stage = (isFlood ? 1 : -1) * (rough.knots < height ? rough.knots / height : 1);
    const double atHeight = middle + stage / 2 * (flood.seconds - ebb.seconds);
    const double later = std::lerp(cycle->slackSeconds, atHeight, std::abs(stage));

    const tStream there = reference.At(time - WholeSeconds(later));
    const double knots = std::abs(there.knots * stage * (isFlood ? flood : ebb).ratio);
    const bool hasTurned = (there.kind == Flood) != isFlood;
    return {there.kind, time, hasTurned ? 0 : knots, Turned(*there.degrees)};
  }

  std::optional<std::vector<tStream>> Day(tMoment start) override {
    start -= kEarlyStart;
    auto events = reference.Events(start, tCurrent::kMostEvents + 4, start + kLongestSearch);
    if (!events || std::ranges::count(*events, Unknown, &tStream::kind) > 0) return {};
    // There is no difference for a lull that belongs to neither flood nor ebb.
    std::erase_if(*events, [](const tStream& event) { return event.kind == Weakest; });
    return differences.Applied(*events, start + kEarlyStart);
  }

 private:
  /** What holds from one event of the reference to the next. */
  struct tCycle {
    tMoment from, until;
    double slackSeconds;
    std::vector<tStream> events;
  };

  std::optional<tCycle> CycleAt(tMoment time) {
    for (const auto kind : {MaxFlood, MaxEbb, SlackBeforeFlood, SlackBeforeEbb}) {
      if (!differences.Of(kind).IsKnown()) return {};
    }
    // Enough to hold a flood and an ebb also where they come once a day.
    constexpr size_t kEvents = 8;
    const auto events = reference.Events(time - kDay / 2, kEvents, time + kLongestSearch);
    const auto isMaximum = [](const tStream& e) { return e.kind == MaxFlood || e.kind == MaxEbb; };
    if (!events || std::ranges::count_if(*events, isMaximum) < 2) return {};
    const auto next = std::find_if(events->begin() + 1, events->end() - 1,
                                   [&](const tStream& event) { return event.time > time; });
    const bool isTowardsEbb = next[-1].kind == MaxFlood || next[-1].kind == SlackBeforeEbb;
    const tDifference& slack = differences.Of(isTowardsEbb ? SlackBeforeEbb : SlackBeforeFlood);
    return tCycle{time, next->time, slack.seconds, *events};
  }

  /** As far on the way from this station's flood to its ebb as the reference is on its own. */
  std::optional<double> Turned(double degrees) const {
    const tDirections &there = reference.directions, &here = differences.directions;
    if (!there.flood || !there.ebb || !here.flood || !here.ebb) return {};
    double gone = NormalBearing(degrees - *there.flood);
    double arcThere = NormalBearing(*there.ebb - *there.flood);
    double arcHere = NormalBearing(*here.ebb - *here.flood);
    if (gone > arcThere) gone -= 360, arcThere -= 360, arcHere -= 360;
    return NormalBearing(*here.flood + (gone == 0 ? 0 : gone / arcThere * arcHere));
  }

  tRotaryCurrent reference;
  const tCurrentDifferences differences;
  std::optional<tCycle> cycle;
};

}  // namespace

std::unique_ptr<tCurrentMethod> RotaryCurrent(const tStationSource& source) {
  const auto major = CurrentCurve(source, 0), minor = CurrentCurve(source, 1);
  if (!major || !minor) return {};
  tRotaryCurrent measured(*major, *minor, source.measured);
  if (source.derived) return std::make_unique<tDerivedRotaryCurrent>(std::move(measured), source);
  return std::make_unique<tRotaryCurrent>(std::move(measured));
}

}  // namespace chart
