#include "core/geo/nav_calculator.h"

#include <algorithm>
#include <cmath>

#include "core/geo/cached_maths.h"
#include "core/geo/great_circle.h"

namespace {

double BearingBetween(const tLatLon& from, const tLatLon& to) {
  const double deltaLon = to.lon - from.lon;
  return GreatCircleBearing(CachedSin(from.lat), CachedCos(from.lat), CachedSin(to.lat),
                            CachedCos(to.lat), CachedSin(deltaLon), CachedCos(deltaLon));
}

int32_t SecondsToRun(double distance, double speed) {
  if (speed == 0) return tNavCalculator::kUnknownTime;
  const double seconds = std::round(distance / speed * 3600);
  const bool known = seconds >= 0 && seconds < tNavCalculator::kUnknownTime;
  return known ? static_cast<int32_t>(seconds) : tNavCalculator::kUnknownTime;
}

}  // namespace

void tNavCalculator::SetDestination(const tLatLon& to) {
  destination = to;
  sinDestLat = CachedSin(to.lat);
  cosDestLat = CachedCos(to.lat);
  Invalidate();
}

void tNavCalculator::SetLeg(const tLatLon& from, const tLatLon& to) {
  SetDestination(to);
  legStart = from;
  // A leg that ends where it begins, as the anchor's does, counts as one to the north.
  reverseLegCourse = from == to ? kPi : BearingBetween(to, from);
}

void tNavCalculator::UpdatePositionTerms() {
  const double deltaLon = destination.lon - position.lon;
  sinLat = CachedSin(position.lat);
  cosLat = CachedCos(position.lat);
  sinDeltaLon = CachedSin(deltaLon);
  cosDeltaLon = CachedCos(deltaLon);
  termsValid = true;
}

void tNavCalculator::UpdateDistance() {
  distance = GreatCircleDistanceNm(position.lat, position.lon, destination.lat, destination.lon);
}

void tNavCalculator::UpdateBearing() {
  NeedTerms();
  bearing = GreatCircleBearing(sinLat, cosLat, sinDestLat, cosDestLat, sinDeltaLon, cosDeltaLon);
}

void tNavCalculator::UpdateBackBearing() {
  NeedTerms();
  backBearing =
      GreatCircleBearing(sinDestLat, cosDestLat, sinLat, cosLat, -sinDeltaLon, cosDeltaLon);
}

void tNavCalculator::UpdateAlongTrack() { alongTrack = std::cos(AngleOffLeg()) * distance; }

void tNavCalculator::UpdateDesiredTrack() {
  tLatLon abeam = destination;
  // Close to the destination and beyond it, a point of the leg still gives the leg's course.
  abeam.Offset(std::max(alongTrack, 1.0), reverseLegCourse);
  desiredTrack = BearingBetween(abeam, destination);
}

void tNavCalculator::Update() {
  UpdatePositionTerms();
  UpdateDistance();
  UpdateBearing();
  UpdateBackBearing();
  UpdateAlongTrack();
  UpdateDesiredTrack();
  crossTrackError =
      std::asin(std::sin(distance * kRadiansPerNauticalMile) * std::sin(AngleOffLeg())) *
      kNauticalMilesPerRadian;
  vmg = std::cos(bearing - course) * speed;
  timeToGo = SecondsToRun(distance, vmg);
}
