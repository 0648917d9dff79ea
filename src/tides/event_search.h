#pragma once

// What the predictions of heights and of currents share. An event is anything with a `time`.

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>
#include <vector>

#include "core/geo/angle.h"
#include "tides/harmonic_sum.h"

/** A river may outrun its tide and never turn: no search goes further than this. */
constexpr int kLongestSearchMinutes = 30 * 24 * 60;

constexpr int kForward = 1, kBackward = -1;

/** The last quarter of an hour, from `from` in the direction `way`, before `isPast(minute)` holds.
 *  Goes by hours first. Nothing when it does not hold within `reach` minutes. */
std::optional<int> QuarterBefore(int from, int way, int reach, auto isPast) {
  for (int hour = 0; hour <= reach; hour += 60) {
    if (!isPast(from + way * (hour + 60))) continue;
    for (int quarter = hour; quarter <= reach + 60; quarter += 15) {
      if (isPast(from + way * (quarter + 15))) return from + way * quarter;
    }
    break;
  }
  return std::nullopt;
}

/** The first minute at which `isPast` holds, `from` included. */
std::optional<int> WalkMinutes(int from, int way, auto isPast) {
  for (int step = 0; step <= 24 * 60; ++step) {
    if (isPast(from + way * step)) return from + way * step;
  }
  return std::nullopt;
}

/** The same by hours, quarters and minutes: some fifty tests for an event. */
std::optional<int> FindMinute(int from, int way, int reach, auto isPast) {
  const auto quarter = QuarterBefore(from, way, reach, isPast);
  return quarter ? WalkMinutes(*quarter, way, isPast) : std::nullopt;
}

/** Nothing when a neighbour is missing. */
template <class tEvent>
std::vector<tEvent> WithNeighbours(const std::optional<tEvent>& before, std::vector<tEvent> events,
                                   const std::optional<tEvent>& after) {
  if (!before || !after) return {};
  events.insert(events.begin(), *before);
  events.push_back(*after);
  return events;
}

/** The two of at least two events that `time` lies between, or the first or last two. */
template <class tEvent>
std::pair<tEvent, tEvent> EventsAround(const std::vector<tEvent>& events, tTideTime time) {
  const auto next = std::find_if(events.begin() + 1, events.end() - 1,
                                 [&](const tEvent& event) { return event.time >= time; });
  return {next[-1], *next};
}

/** Those from `begin` to before `end`, moved by `shift`. */
template <class tEvent>
std::vector<tEvent> EventsBetween(const std::vector<tEvent>& events, tTideTime begin, tTideTime end,
                                  int shift) {
  std::vector<tEvent> between;
  for (tEvent event : events) {
    if (event.time < begin || event.time >= end) continue;
    event.time += shift;
    between.push_back(event);
  }
  return between;
}

/** How much of the way from one event to the next has passed at `time`: 0 to 1. */
inline double PartPassed(tTideTime from, tTideTime to, tTideTime time) {
  return from == to ? 0 : static_cast<double>(time - from) / static_cast<double>(to - from);
}

/** How far the water has then come that stands at both: 0 to 1. */
inline double HalfCosine(double passed) { return (1 - std::cos(kPi * passed)) / 2; }

/** The minutes of the day at which a curve of `count` points, 1 to 800, has them. The steps are whole
 *  minutes, so the last point lies only near midnight. */
inline std::vector<int> CurveMinutes(int count) {
  count = std::clamp(count, 1, 800);
  const int step = 1440 / count, rest = 1440 % count;
  const int longEvery = rest == 0 ? 0 : (2 * count + rest) / (2 * rest);
  std::vector<int> minutes(count);
  for (int i = 1; i < count; ++i) {
    minutes[i] = minutes[i - 1] + step + (longEvery != 0 && (i - 1) % longEvery == 0);
  }
  return minutes;
}
