#include "tides/reference_current.h"

#include "tides/event_search.h"

namespace {

using enum tCurrentEvent::tType;
using tType = tCurrentEvent::tType;

bool IsMaximum(tType type) { return type == MaxFlood || type == MaxEbb; }
bool IsEbbSide(tType type) { return type == MaxEbb || type == SlackBeforeEbb; }

tType After(tType type) {
  switch (type) {
    case MaxFlood:
      return SlackBeforeEbb;
    case SlackBeforeEbb:
      return MaxEbb;
    case MaxEbb:
      return SlackBeforeFlood;
    default:
      return MaxFlood;
  }
}
tType Before(tType type) { return After(After(After(type))); }

float DegreesApart(float a, float b) { return std::min(std::abs(a - b), 360 - std::abs(a - b)); }

/** A dip in the speed is no slack while the water runs on briskly the same way. */
bool StillRuns(const tCurrentEvent& sample, float degrees) {
  return DegreesApart(sample.degrees, degrees) < 10 && sample.knots > 0.5;
}

/** A current of two components floods or ebbs as the events around it say. */
tCurrentEvent Signed(tCurrentEvent sample, const std::vector<tCurrentEvent>& events) {
  if (events.empty()) return sample;
  const auto next = std::ranges::find_if(events, [&](auto& e) { return e.time > sample.time; });
  const tType coming = next != events.end() ? next->type : After(events.back().type);
  sample.type = coming == MaxEbb || coming == SlackBeforeFlood ? Ebb : Flood;
  if (sample.type == Ebb) sample.knots = -sample.knots;
  return sample;
}

}  // namespace

tReferenceCurrent::tReferenceCurrent(const tTideYear& year, const tCurrentStation& station)
    : first(year, station.first.constituents),
      second(year, station.kind == tCurrentStation::Reversing ? std::span<const tConstituent>()
                                                              : station.second.constituents),
      firstMean(station.first.mean),
      secondMean(station.second.mean),
      kind(station.kind),
      isHydraulic(station.isHydraulic),
      floodDegrees(static_cast<float>(station.floodDegrees)),
      ebbDegrees(static_cast<float>(station.ebbDegrees)) {}

tCurrentEvent tReferenceCurrent::SignedCurrentAt(tTideTime time) const {
  tCurrentEvent sample = At(first.MinuteOfYear(time));
  sample.time = time;
  return Reverses() ? sample : Signed(sample, FindEventsWithNeighbours(time, time));
}

auto tReferenceCurrent::FindEventsWithNeighbours(tTideTime begin, tTideTime end) const -> tEvents {
  if (IsFlat()) return {};
  tEvents events =
      WithNeighbours(FindEvent(begin, kBackward), FindEvents(begin, end), FindEvent(end, kForward));
  // An event at the very edge is found from both sides.
  const auto twice = std::ranges::unique(events, [](auto& a, auto& b) {
    return a.type == b.type && std::abs(a.time - b.time) <= 2 * 60;
  });
  events.erase(twice.begin(), twice.end());
  if (events.size() == 1) return FindEventsWithNeighbours(begin - 5 * 60, end + 5 * 60);
  return events;
}

auto tReferenceCurrent::MinuteByMinute(tTideTime begin, int count) const -> tMinutes {
  const int minute = first.MinuteOfYear(begin);
  const auto firstSums = first.Series(minute, count), secondSums = second.Series(minute, count);
  tMinutes minutes;
  for (int i = 0; i < count; ++i) {
    minutes.samples.push_back(Sample(firstSums[i], secondSums[i]));
    minutes.samples.back().time = begin + i * 60;
  }
  minutes.events = EventsFromSeries(minutes.samples);
  if (!Reverses()) {
    for (tCurrentEvent& sample : minutes.samples) sample = Signed(sample, minutes.events);
  }
  return minutes;
}

tCurrentEvent tReferenceCurrent::Sample(double firstSum, double secondSum) const {
  if (Reverses()) {
    if (isHydraulic) firstSum = std::copysign(std::sqrt(std::abs(firstSum)), firstSum);
    const auto knots = static_cast<float>(firstSum + firstMean);
    return knots < 0 ? tCurrentEvent{Ebb, knots, ebbDegrees}
                     : tCurrentEvent{Flood, knots, floodDegrees};
  }
  const double along = firstSum + firstMean, across = secondSum + secondMean;
  const double axis = kind == tCurrentStation::AlongAndAcross ? floodDegrees : 0;
  const double degrees = std::fmod(std::atan2(across, along) * 180 / kPi + axis + 360, 360);
  return {Vector, static_cast<float>(std::sqrt(along * along + across * across)),
          static_cast<float>(degrees)};
}

tCurrentEvent tReferenceCurrent::At(int minute) const {
  return Sample(first.At(minute), second.At(minute));
}

bool tReferenceCurrent::IsNearerEbb(const tCurrentEvent& sample) const {
  if (Reverses()) return sample.type == Ebb;
  return DegreesApart(sample.degrees, ebbDegrees) < DegreesApart(sample.degrees, floodDegrees);
}

/** The event that comes first from this minute on, or back. */
tType tReferenceCurrent::FirstSought(int minute, int way) const {
  const tCurrentEvent now = At(minute), next = At(minute + 1);
  bool ebbs = IsNearerEbb(Reverses() ? next : now);
  const bool gains = Reverses() ? (next.knots > now.knots) != ebbs : next.knots > now.knots;
  const float toEbb = DegreesApart(now.degrees, ebbDegrees);
  if (!Reverses() && std::abs(toEbb - DegreesApart(now.degrees, floodDegrees)) < 20) {
    // Across the axis the way in which it swings tells more than where it points.
    ebbs = (DegreesApart(next.degrees, ebbDegrees) < toEbb) == gains;
  }
  const tType maximum = ebbs ? MaxEbb : MaxFlood;
  const tType coming = gains ? maximum : After(maximum);
  return way == kForward ? coming : Before(coming);
}

/** Where a slack turns out to be none, the next maximum is sought in its place. */
bool tReferenceCurrent::IsPast(tType& sought, int minute, int way) const {
  const tCurrentEvent here = At(minute), beyond = At(minute + way);
  if (Reverses()) {
    if (sought == MaxFlood) return beyond.knots < here.knots;
    if (sought == MaxEbb) return beyond.knots > here.knots;
    return (sought == SlackBeforeFlood) == (way == kForward) ? beyond.knots > 0 : beyond.knots < 0;
  }
  if (IsMaximum(sought)) return beyond.knots <= here.knots;
  if (beyond.knots <= here.knots) return false;
  const tType maximum = way == kForward ? Before(sought) : After(sought);
  if (!StillRuns(here, maximum == MaxEbb ? ebbDegrees : floodDegrees)) return true;
  sought = maximum;
  return false;
}

std::optional<tCurrentEvent> tReferenceCurrent::Find(tType sought, int from, int way, int reach,
                                                     tTideTime near) const {
  const auto minute = FindMinute(from, way, reach, [&](int at) { return IsPast(sought, at, way); });
  if (!minute) return std::nullopt;
  tCurrentEvent event = At(*minute);
  if (Reverses()) {
    event.knots = !IsMaximum(sought) ? 0 : sought == MaxEbb ? -event.knots : event.knots;
    event.degrees = IsEbbSide(sought) ? ebbDegrees : floodDegrees;
  } else if (IsMaximum(sought)) {
    sought = IsNearerEbb(event) ? MaxEbb : MaxFlood;
  }
  event.type = sought;
  event.time = first.TimeOf(*minute, near);
  return event;
}

std::optional<tCurrentEvent> tReferenceCurrent::FindEvent(tTideTime time, int way) const {
  const int minute = first.MinuteOfYear(time);
  const tType sought = FirstSought(way == kForward ? minute : minute - 1, way);
  return Find(sought, minute, way, kLongestSearchMinutes, time);
}

auto tReferenceCurrent::FindEvents(tTideTime begin, tTideTime end) const -> tEvents {
  tEvents events;
  const int last = first.MinuteOfYear(end);
  int from = first.MinuteOfYear(begin) - 1;
  for (tType sought = FirstSought(from, kForward); from <= last;) {
    const auto event = Find(sought, from, kForward, last - from, begin);
    if (!event || event->time > end) break;
    events.push_back(*event);
    sought = After(event->type);
    from = first.MinuteOfYear(event->time) + 1;
  }
  return events;
}

auto tReferenceCurrent::EventsFromSeries(const tEvents& samples) const -> tEvents {
  tEvents events;
  if (samples.size() < 2) return events;
  const auto gainsAfter = [&](std::size_t i) {
    return std::abs(samples[i + 1].knots) > std::abs(samples[i].knots);
  };
  tType sought = IsNearerEbb(samples[0]) ? MaxEbb : MaxFlood;
  if (!gainsAfter(0)) sought = After(sought);

  for (std::size_t i = 0; i + 1 < samples.size(); ++i) {
    const tCurrentEvent here{sought, std::abs(samples[i].knots), samples[i].degrees,
                             samples[i].time};
    if (IsMaximum(sought)) {
      if (gainsAfter(i)) continue;
      // Two peaks without a slack between them are one, the higher.
      if (events.empty() || events.back().type != sought) {
        events.push_back(here);
      } else if (here.knots > events.back().knots) {
        events.back() = here;
      }
    } else if (Reverses()) {
      if (samples[i + 1].type != (IsEbbSide(sought) ? Ebb : Flood)) continue;
      events.push_back(here);
    } else {
      if (!gainsAfter(i)) continue;
      const float cameFrom = sought == SlackBeforeEbb ? floodDegrees : ebbDegrees;
      if (StillRuns(here, events.empty() ? cameFrom : events.back().degrees)) {
        sought = Before(sought);
        continue;
      }
      events.push_back(here);
    }
    sought = After(sought);
  }
  return events;
}
