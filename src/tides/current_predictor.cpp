#include "tides/current_predictor.h"

#include "core/date_time.h"
#include "tides/event_search.h"

namespace {

using enum tCurrentEvent::tType;

/** The current between two events of a subordinate station. Only the maxima have a direction. */
tCurrentEvent InterpolateCurrent(const std::vector<tCurrentEvent>& events, tTideTime time) {
  const auto [last, next] = EventsAround(events, time);
  const auto knots = static_cast<float>(
      std::abs(std::lerp(last.knots, next.knots, HalfCosine(last.time, next.time, time))));
  const float degrees = last.type == MaxFlood || last.type == MaxEbb ? last.degrees : next.degrees;
  if (last.type == MaxFlood || last.type == SlackBeforeFlood) return {Flood, knots, degrees, time};
  return {Ebb, -knots, degrees, time};
}

}  // namespace

std::optional<tCurrentEvent> tCurrentPredictor::GetCurrentAt(tTideTime time) const {
  if (reference.IsFlat()) return std::nullopt;
  if (offset.isReference) return reference.SignedCurrentAt(time);
  const auto events = FindCorrectedEvents(time, time);
  if (events.empty()) return std::nullopt;
  return InterpolateCurrent(events, time);
}

tCurrentDay tCurrentPredictor::PredictDay(tTideTime localTime, int localOffsetSeconds,
                                          int samples) const {
  if (reference.IsFlat()) return {};
  const tTideTime begin = localTime - localTime % kSecondsPerDay - localOffsetSeconds;
  const tTideTime end = begin + (offset.isReference ? 1 : 2) * kSecondsPerDay;
  const std::vector<int> curve = CurveMinutes(samples);

  tReferenceCurrent::tMinutes found;
  if (offset.isReference) {
    found = reference.MinuteByMinute(begin, std::max(24 * 60, curve.back()) + 1);
  } else {
    found.events = FindCorrectedEvents(begin, end);
    if (found.events.empty()) return {};
  }

  tCurrentDay day;
  day.events =
      EventsBetween(found.events, begin, end, localOffsetSeconds, tCurrentDay::kMostEvents);
  for (const int minute : curve) {
    const tTideTime time = begin + minute * 60;
    const float knots = offset.isReference ? found.samples[minute].knots
                                           : InterpolateCurrent(found.events, time).knots;
    day.samples.push_back({Flood, knots, 0, time + localOffsetSeconds});
  }
  return day;
}

std::vector<tCurrentEvent> tCurrentPredictor::FindCorrectedEvents(tTideTime begin,
                                                                  tTideTime end) const {
  const int span =
      std::max({std::abs(offset.flood.slackBeforeSeconds), std::abs(offset.flood.maximumSeconds),
                std::abs(offset.ebb.slackBeforeSeconds), std::abs(offset.ebb.maximumSeconds)});
  auto events = reference.FindEventsWithNeighbours(begin - span, end + span);
  for (tCurrentEvent& event : events) {
    const bool floods = event.type == MaxFlood || event.type == SlackBeforeFlood;
    const auto& correction = floods ? offset.flood : offset.ebb;
    if (event.type == MaxFlood || event.type == MaxEbb) {
      event = {event.type, event.knots * correction.speedRatio,
               static_cast<float>(correction.degrees), event.time + correction.maximumSeconds};
    } else {
      event = {event.type, 0, 0, event.time + correction.slackBeforeSeconds};
    }
  }
  return events;
}
