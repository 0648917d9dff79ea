#include "tides/current_predictor.h"

#include "core/date_time.h"
#include "tides/event_search.h"

namespace {

using enum tCurrentEvent::tType;

bool IsSlack(const tCurrentEvent& event) {
  return event.type == SlackBeforeFlood || event.type == SlackBeforeEbb;
}
bool IsOfFlood(const tCurrentEvent& event) {
  return event.type == MaxFlood || event.type == SlackBeforeFlood;
}

/** The current between two events of a subordinate station. A slack has no direction. */
tCurrentEvent InterpolateCurrent(const std::vector<tCurrentEvent>& events, tTideTime time) {
  const auto [last, next] = EventsAround(events, time);
  const double passed = PartPassed(last.time, next.time, time);
  double knots = std::lerp(last.knots, next.knots, HalfCosine(passed));
  if (IsSlack(last) || IsSlack(next)) {
    // It turns fastest at slack, where its speed is 0.
    knots = last.knots * std::cos(passed * kPi / 2) + next.knots * std::sin(passed * kPi / 2);
  }
  const auto speed = static_cast<float>(std::abs(knots));
  const float degrees = IsSlack(last) ? next.degrees : last.degrees;
  if (IsOfFlood(last.type == Weakest ? next : last)) return {Flood, speed, degrees, time};
  return {Ebb, -speed, degrees, time};
}

/** The slacks, and the strongest moment between two of them. */
std::vector<tCurrentEvent> OnePeakAStream(const std::vector<tCurrentEvent>& events) {
  std::vector<tCurrentEvent> kept;
  for (const tCurrentEvent& event : events) {
    if (event.type == Weakest) continue;
    if (kept.empty() || kept.back().type != event.type) {
      kept.push_back(event);
    } else if (event.knots > kept.back().knots) {
      kept.back() = event;
    }
  }
  return kept;
}

}  // namespace

std::optional<tCurrentEvent> tCurrentPredictor::GetCurrentAt(tTideTime time) const {
  if (reference.IsFlat()) return std::nullopt;
  if (offset.isReference) return reference.At(time);
  const auto events = FindEvents(time, time);
  if (events.empty()) return std::nullopt;
  return InterpolateCurrent(events, time);
}

tCurrentDay tCurrentPredictor::PredictDay(tTideTime localTime, int localOffsetSeconds,
                                          int samples) const {
  if (reference.IsFlat()) return {};
  const tTideTime begin = localTime - localTime % kSecondsPerDay - localOffsetSeconds;
  const tTideTime end = begin + kSecondsPerDay;
  const std::vector<int> curve = CurveMinutes(samples);
  const auto events = FindEvents(begin, std::max(end, begin + curve.back() * 60));
  if (!offset.isReference && events.empty()) return {};

  tCurrentDay day{OnePeakAStream(EventsBetween(events, begin, end, localOffsetSeconds)), {}};
  const auto measured = reference.MinuteByMinute(begin, offset.isReference ? curve.back() + 1 : 0);
  for (const int minute : curve) {
    const tTideTime time = begin + minute * 60;
    const float knots =
        (offset.isReference ? measured[minute] : InterpolateCurrent(events, time)).knots;
    day.samples.push_back({Flood, knots, 0, time + localOffsetSeconds});
  }
  return day;
}

std::vector<tCurrentEvent> tCurrentPredictor::FindEvents(tTideTime begin, tTideTime end) const {
  if (offset.isReference) return reference.FindEvents(begin, end);
  const int span =
      std::max({std::abs(offset.flood.slackBeforeSeconds), std::abs(offset.flood.maximumSeconds),
                std::abs(offset.ebb.slackBeforeSeconds), std::abs(offset.ebb.maximumSeconds)});
  auto events = reference.FindEvents(begin - span, end + span);
  bool floods = false;
  for (tCurrentEvent& event : events) {
    if (event.type != Weakest) floods = IsOfFlood(event);
    const auto& correction = floods ? offset.flood : offset.ebb;
    if (IsSlack(event)) {
      event = {event.type, 0, 0, event.time + correction.slackBeforeSeconds};
    } else {
      event = {event.type, event.knots * correction.speedRatio,
               static_cast<float>(correction.degrees), event.time + correction.maximumSeconds};
    }
  }
  return events;
}
