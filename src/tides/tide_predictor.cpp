#include "tides/tide_predictor.h"

#include "core/date_time.h"
#include "core/lengths.h"
#include "tides/event_search.h"

namespace {

/** The water between two extremes of a subordinate station. */
tTideEvent InterpolateTide(const std::vector<tTideEvent>& extremes, tTideTime time) {
  const auto [last, next] = EventsAround(extremes, time);
  const double metres =
      std::lerp(last.metres, next.metres, HalfCosine(PartPassed(last.time, next.time, time)));
  return {last.type == tTideEvent::High ? tTideEvent::Falling : tTideEvent::Rising,
          static_cast<float>(metres), time};
}

tTideState Between(const tTideEvent& last, const tTideEvent& now, const tTideEvent& next) {
  return last.type == tTideEvent::High ? tTideState{now, last, next} : tTideState{now, next, last};
}

}  // namespace

tTidePredictor::tTidePredictor(const tTideYear& year, const tTideStation& station,
                               const tTideOffset& offset)
    : sum(year, station.constituents), datumFeet(station.datumFeet), offset(offset) {}

std::optional<tTideState> tTidePredictor::GetTideAt(tTideTime time) const {
  if (!offset.isReference) {
    const auto extremes = FindCorrectedExtremes(time, time);
    if (extremes.empty()) return std::nullopt;
    const auto [last, next] = EventsAround(extremes, time);
    return Between(last, InterpolateTide(extremes, time), next);
  }
  const auto last = FindExtreme(time, kBackward), next = FindExtreme(time, kForward);
  if (!last || !next) return std::nullopt;
  const int minute = sum.MinuteOfYear(time);
  const auto type = Rises(minute, kForward) ? tTideEvent::Rising : tTideEvent::Falling;
  return Between(*last, {type, MetresAt(minute), time}, *next);
}

tTideDay tTidePredictor::PredictDay(tTideTime localTime, int localOffsetSeconds,
                                    int samples) const {
  if (sum.IsFlat()) return {};
  const tTideTime begin = localTime - localTime % kSecondsPerDay - localOffsetSeconds;
  const tTideTime end = begin + kSecondsPerDay;
  const auto extremes =
      offset.isReference ? FindExtremes(begin, end) : FindCorrectedExtremes(begin, end);
  if (!offset.isReference && extremes.empty()) return {};

  tTideDay day;
  day.events = EventsBetween(extremes, begin, end, localOffsetSeconds);
  for (const int minute : CurveMinutes(samples)) {
    const tTideTime time = begin + minute * 60;
    const float metres = offset.isReference ? MetresAt(sum.MinuteOfYear(time))
                                            : InterpolateTide(extremes, time).metres;
    day.samples.push_back({tTideEvent::Sample, metres, time + localOffsetSeconds});
  }
  return day;
}

float tTidePredictor::MetresAt(int minute) const {
  return static_cast<float>((datumFeet + sum.At(minute)) * kMetresPerFoot);
}

tTideEvent tTidePredictor::Extreme(int minute, bool isHigh, tTideTime near) const {
  return {isHigh ? tTideEvent::High : tTideEvent::Low, MetresAt(minute), sum.TimeOf(minute, near)};
}

std::optional<tTideEvent> tTidePredictor::FindExtreme(tTideTime time, int way) const {
  // Both ways judge by the minute that begins at `time`, so that they find a high and a low water.
  const int now = sum.MinuteOfYear(time);
  const int from = way == kForward ? now : now + 1;
  const bool rises = Rises(from, way);
  const auto turn = FindMinute(from, way, kLongestSearchMinutes,
                               [&](int minute) { return Rises(minute, way) != rises; });
  if (!turn) return std::nullopt;
  return Extreme(*turn, rises, time);
}

std::vector<tTideEvent> tTidePredictor::FindExtremes(tTideTime begin, tTideTime end) const {
  // After an extreme the next test comes 17 minutes later, so that a short stand is not passed over.
  constexpr int kFirstTestAfter = 17;
  std::vector<tTideEvent> extremes;
  const int last = sum.MinuteOfYear(end);
  int from = sum.MinuteOfYear(begin) - 1;
  for (bool rises = Rises(from, kForward);; rises = !rises) {
    const int earliest = extremes.empty() ? from : from + 60 - kFirstTestAfter;
    const auto turn = FindMinute(from, kForward, last + 1 - from, [&](int minute) {
      return minute > earliest && Rises(minute, kForward) != rises;
    });
    if (!turn || *turn > last) return extremes;
    extremes.push_back(Extreme(*turn, rises, begin));
    from = *turn + kFirstTestAfter - 60;
  }
}

std::vector<tTideEvent> tTidePredictor::FindCorrectedExtremes(tTideTime begin,
                                                              tTideTime end) const {
  const int span = std::max(std::abs(offset.high.seconds), std::abs(offset.low.seconds));
  begin -= span;
  end += span;
  // The neighbours are looked for from outside the interval, so that none comes twice.
  auto extremes = WithNeighbours(FindExtreme(begin - 60, kBackward), FindExtremes(begin, end),
                                 FindExtreme(end, kForward));
  for (tTideEvent& extreme : extremes) {
    const auto& correction = extreme.type == tTideEvent::High ? offset.high : offset.low;
    extreme.metres = extreme.metres * correction.factor + correction.addMetres;
    extreme.time += correction.seconds;
  }
  return extremes;
}
