#include "tides/reference_current.h"

#include <algorithm>
#include <cmath>

#include "core/date_time.h"
#include "core/geo/angle.h"

namespace {

using enum tCurrentEvent::tType;

float DegreesApart(float a, float b) { return std::min(std::abs(a - b), 360 - std::abs(a - b)); }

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
      ebbDegrees(static_cast<float>(station.ebbDegrees)) {
  const bool isUnnamed = std::max(floodDegrees, ebbDegrees) >= kNoCurrentDirection;
  if (!Reverses() && isUnnamed) floodDegrees = 0, ebbDegrees = 180;
}

tCurrentEvent tReferenceCurrent::At(tTideTime time) const {
  const int minute = first.MinuteOfYear(time);
  tCurrentEvent sample = Sample(first.At(minute), second.At(minute));
  sample.time = time;
  return sample;
}

std::vector<tCurrentEvent> tReferenceCurrent::MinuteByMinute(tTideTime begin, int count) const {
  const int minute = first.MinuteOfYear(begin);
  const auto firstSums = first.Series(minute, count), secondSums = second.Series(minute, count);
  std::vector<tCurrentEvent> minutes(count);
  for (int i = 0; i < count; ++i) {
    minutes[i] = Sample(firstSums[i], secondSums[i]);
    minutes[i].time = begin + i * 60;
  }
  return minutes;
}

tCurrentEvent tReferenceCurrent::Sample(double firstSum, double secondSum) const {
  const auto signedBy = [](bool ebbs, double knots, double degrees) {
    return tCurrentEvent{ebbs ? Ebb : Flood, static_cast<float>(knots),
                         static_cast<float>(degrees)};
  };
  if (Reverses()) {
    if (isHydraulic) firstSum = std::copysign(std::sqrt(std::abs(firstSum)), firstSum);
    const double knots = firstSum + firstMean;
    return signedBy(knots < 0, knots, knots < 0 ? ebbDegrees : floodDegrees);
  }
  const double along = firstSum + firstMean, across = secondSum + secondMean;
  const double axis = kind == tCurrentStation::AlongAndAcross ? floodDegrees : 0;
  const double degrees = std::fmod(std::atan2(across, along) * 180 / kPi + axis + 360, 360);
  const bool ebbs = DegreesApart(degrees, ebbDegrees) < DegreesApart(degrees, floodDegrees);
  return signedBy(ebbs, std::hypot(along, across) * (ebbs ? -1 : 1), degrees);
}

auto tReferenceCurrent::FindEvents(tTideTime begin, tTideTime end) const
    -> std::vector<tCurrentEvent> {
  // Where the moon's tides cancel each other, a day may pass between two events.
  for (tTideTime margin = kSecondsPerDay / 4; margin <= 4 * kSecondsPerDay; margin *= 2) {
    auto events = EventsWithin(begin - margin, end + margin);
    if (!events.empty() && events.front().time < begin && events.back().time > end) return events;
  }
  return {};
}

auto tReferenceCurrent::EventsWithin(tTideTime begin, tTideTime end) const
    -> std::vector<tCurrentEvent> {
  const int count = static_cast<int>((end - begin) / 60);
  const auto minutes = MinuteByMinute(begin, count);
  std::vector<tCurrentEvent> events;
  tCurrentEvent weakest;
  const auto speed = [&](int i) { return std::abs(minutes[i].knots); };
  for (int i = 1; i + 1 < count; ++i) {
    const bool gained = speed(i) > speed(i - 1), gains = speed(i + 1) > speed(i);
    if (gains && !gained) weakest = minutes[i];
    if (gains || !gained) continue;
    const bool ebbs = minutes[i].type == Ebb;
    const auto type = ebbs ? MaxEbb : MaxFlood;
    if (!events.empty()) {
      const bool turned = events.back().type != type;
      weakest.type = !turned ? Weakest : ebbs ? SlackBeforeEbb : SlackBeforeFlood;
      weakest.knots = turned && Reverses() ? 0 : std::abs(weakest.knots);
      events.push_back(weakest);
    }
    events.push_back({type, speed(i), minutes[i].degrees, minutes[i].time});
  }
  return events;
}
