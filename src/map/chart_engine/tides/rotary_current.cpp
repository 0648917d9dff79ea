#include "map/chart_engine/tides/rotary_current.h"

namespace chart {
namespace {

using enum tStream::tKind;

constexpr tMoment kStep = 3 * kMinute;
/** From an event to where the search for the next begins. */
constexpr tMoment kPastEvent = 450;
/** Humps of one stream that are closer than this count as one. */
constexpr tMoment kOneStream = 6 * kHour;

double DegreesApart(double a, double b) { return std::abs(NormalLongitude(a - b)); }
bool IsMaximum(const tStream& event) { return event.kind == MaxFlood || event.kind == MaxEbb; }

void NameSlacks(std::vector<tStream>& events) {
  // A stream that runs all day has two maxima in a row, and the second is no slack.
  const auto name = [&](size_t i, tStream::tKind slack) {
    if (!IsMaximum(events[i])) events[i].kind = slack;
  };
  for (size_t i = 0; i < events.size(); ++i) {
    if (!IsMaximum(events[i])) continue;
    const bool isFlood = events[i].kind == MaxFlood;
    if (i > 0) name(i - 1, isFlood ? SlackBeforeFlood : SlackBeforeEbb);
    if (i + 1 < events.size()) name(i + 1, isFlood ? SlackBeforeEbb : SlackBeforeFlood);
  }
}

/** The last of a full list may be only the first hump of a stream that has its height tomorrow. */
bool EndsWithHump(const std::vector<tStream>& events) {
  const size_t last = events.size() - 1;
  if (events.size() < tCurrent::kMostEvents || !IsMaximum(events[last])) return false;
  const auto rise = [&](size_t i) { return events[i].time - events[i - 1].time; };
  for (size_t i = last - 1; i > 0; --i) {
    if (events[i].kind != events[last].kind) continue;
    return std::abs(rise(i) - rise(last)) > kHour &&
           std::abs(events[i].knots - events[last].knots) < 0.2 * events[last].knots;
  }
  return false;
}

}  // namespace

tRotaryCurrent::tRotaryCurrent(tHarmonicCurve major, tHarmonicCurve minor, const tStationData& data)
    : directions(tDirections::Of(data)),
      major(std::move(major)),
      minor(std::move(minor)),
      turnRadians(data.Axes() == tStationData::tAxes::AlongFlood
                      ? directions.flood.value_or(0) * kRadiansInDegree
                      : 0) {}

tStream tRotaryCurrent::At(tMoment time) {
  const double along = major.At(time), across = minor.At(time);
  const double north = std::cos(turnRadians) * along - std::sin(turnRadians) * across;
  const double east = std::sin(turnRadians) * along + std::cos(turnRadians) * across;
  const double knots = std::hypot(north, east);
  const double degrees = NormalBearing(std::atan2(east, north) / kRadiansInDegree);
  if (!directions.flood || !directions.ebb) return {Unknown, time, knots, degrees};
  const bool isFlood =
      DegreesApart(degrees, *directions.flood) <= DegreesApart(degrees, *directions.ebb);
  return {isFlood ? Flood : Ebb, time, knots, degrees};
}

double tRotaryCurrent::Threshold(tMoment start) {
  struct {
    double sum = 0;
    int count = 0;
  } halves[2];
  for (tMoment time = start; time < start + 12 * kHour; time += 2 * kStep) {
    const tStream stream = At(time);
    if (std::isnan(stream.knots)) return NAN;
    halves[stream.kind == Flood].sum += stream.knots;
    ++halves[stream.kind == Flood].count;
  }
  double least = INFINITY;
  for (const auto& half : halves) {
    if (half.count > 0) least = std::min(least, half.sum / half.count);
  }
  return least / 1.25;
}

std::optional<tStream> tRotaryCurrent::NextEvent(tMoment time, double threshold) {
  const tMoment horizon = time + kDay;
  tStream event = At(time);
  const double before = At(time - kMinute).knots, now = event.knots, after = At(time + kStep).knots;
  const bool isFading = before > now && now > after && now > threshold;
  const bool isRising = before < now && now < after && now < threshold;

  // On the way to the threshold it is first followed across, or until it turns back.
  bool isWeak = now < threshold;
  while ((isFading || isRising) && event.time < horizon) {
    const double last = event.knots;
    event = At(event.time + kStep);
    isWeak = isFading;
    if (isFading ? event.knots < threshold || event.knots > last
                 : event.knots > threshold || event.knots < last) {
      break;
    }
  }

  while (event.time < horizon) {
    const tStream next = At(event.time + kStep);
    if (std::isnan(next.knots)) return {};
    if (isWeak ? next.knots >= event.knots : next.knots <= event.knots) {
      const tStream::tKind kind = event.kind;
      event.kind = isWeak ? Weakest : kind == Flood ? MaxFlood : kind == Ebb ? MaxEbb : kind;
      return event;
    }
    event = next;
  }
  return {};
}

std::optional<std::vector<tStream>> tRotaryCurrent::Events(tMoment start, size_t count,
                                                           tMoment end) {
  const double threshold = Threshold(start);
  if (std::isnan(threshold)) return {};
  std::vector<tStream> events;
  for (auto found = NextEvent(start, threshold); found && found->time < end;
       found = NextEvent(found->time + kPastEvent, threshold)) {
    const bool isWeak = found->kind == Weakest;
    // A dip between two humps of one stream is no slack.
    if (!isWeak && events.size() > 1 && events.end()[-2].kind == found->kind) events.pop_back();
    if (!events.empty() && events.back().kind == found->kind &&
        found->time - events.back().time < kOneStream) {
      tStream& kept = events.back();
      if (isWeak ? found->knots < kept.knots : found->knots > kept.knots) kept = *found;
    } else if (events.size() < count) {
      events.push_back(*found);
    } else {
      break;
    }
  }
  if (!events.empty() && end == start + kDay && EndsWithHump(events)) events.pop_back();
  NameSlacks(events);
  return events;
}

std::optional<std::vector<tStream>> tRotaryCurrent::Day(tMoment start) {
  return Events(start, tCurrent::kMostEvents, start + kDay);
}

}  // namespace chart
