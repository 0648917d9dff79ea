#include "nav/gps/simulated_boat.h"

#include <cmath>

void tSimulatedBoat::Apply(const tGpsSimulator& settings) {
  if (!isSailing) motion.position = {settings.latitude, settings.longitude};
  isManual = settings.manual;
  motion.course = settings.course;
  motion.altitudeFt = settings.altitude;
  motion.speedKnots = settings.speed;
  motion.is3D = motion.valid = true;
  isSailing = settings.simulating;
}

bool tSimulatedBoat::Follow(const tSimulatedMotion& to, std::int64_t nowMs) {
  constexpr int kSilenceMs = 5000;
  constexpr double kFastest = 5000;
  constexpr double kHighest = 60000;
  followsUntilMs = nowMs + kSilenceMs;
  const bool isPossible = std::abs(to.position.lat) <= kPi && std::abs(to.position.lon) <= kPi &&
                          std::abs(to.speedKnots) < kFastest &&
                          std::abs(to.altitudeFt) < kHighest && std::isfinite(to.course);
  if (!isSailing || isManual || !isPossible) return false;
  const bool wasValid = motion.valid;
  motion = to;
  motion.valid &= wasValid;
  return true;
}

tGpsFix tSimulatedBoat::Sail(std::int64_t nowMs) {
  if (isManual || nowMs > followsUntilMs) {
    motion.valid = true;
    Advance();
  }
  tGpsFix fix;
  fix.simulated = fix.nativeSolution = true;
  fix.valid = motion.valid;
  fix.is3D = motion.is3D;
  fix.SetPosition(motion.position);
  fix.altitudeFt = motion.altitudeFt;
  fix.speedKnots = motion.speedKnots;
  fix.course = motion.course;
  motion.valid = true;
  return fix;
}

void tSimulatedBoat::Advance() {
  constexpr double kRadiansPerKnotSecond = 8.092881695164865e-8;
  const double way = motion.speedKnots * kRadiansPerKnotSecond;
  tLatLon& position = motion.position;
  position.lat += std::cos(motion.course) * way;
  if (std::abs(position.lat) >= kHalfPi) {
    position.lat = std::copysign(kHalfPi, position.lat);
  } else {
    position.lon += std::sin(motion.course) * way / std::cos(position.lat);
  }
  position.Normalise();
}
