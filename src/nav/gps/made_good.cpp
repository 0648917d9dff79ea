#include "nav/gps/made_good.h"

#include <algorithm>
#include <cmath>

#include "core/lengths.h"

void tMadeGood::Add(const tLatLon& place, std::int64_t nowMs) {
  constexpr double kShortest = 5;  // seconds
  constexpr double kWay = 30;      // metres; a shorter one may be the noise of the receiver
  constexpr double kLeap = 100;    // knots
  constexpr double kSwinging = 0.6;
  const tMoment now{tMercatorPoint(place), nowMs};
  if (!from) from = now;
  const double seconds = static_cast<double>(nowMs - from->ms) / 1000;
  if (seconds < kShortest) return;

  const double north = DifferenceY(from->place.y, now.place.y);
  const double east = DifferenceX(from->place.x, now.place.x);
  const double way = std::hypot(north, east) * std::cos(place.lat);
  const double speed = std::max(way, kWay) / kMetresPerNauticalMile * 3600 / seconds;
  if (way < kWay) {
    knots = std::min(knots, speed);  // or she would be farther by now
    return;
  }
  if (speed < kLeap) {
    knots = speed;
    if (speed > kSwinging) course = std::fmod(std::atan2(east, north) + kTwoPi, kTwoPi);
  }
  from = now;
}

void tMadeGood::Learn(const tLatLon& place, std::int64_t nowMs, double toldKnots,
                      double toldCourse) {
  from = {tMercatorPoint(place), nowMs};
  knots = toldKnots;
  course = toldCourse;
}
