#include "nav/nmea0183/sentences.h"

#include <cmath>

std::optional<double> tHdg::Heading() const {
  if (!sensor) return std::nullopt;
  const double heading = std::fmod(*sensor + (isWest ? -deviation : deviation), 360);
  return (heading < 0 ? heading + 360 : heading) * kRadiansPerDegree;
}
