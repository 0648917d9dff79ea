#include "nav/gps/simulated_boat.h"

#include <cmath>

bool tSimulatedMotion::IsPossible() const {
  constexpr double kFastest = 5000;
  constexpr double kHighest = 60000;
  return std::abs(position.lat) <= kPi && std::abs(position.lon) <= kPi &&
         std::abs(speedKnots) < kFastest && std::abs(altitudeFt) < kHighest &&
         std::isfinite(course);
}

void tSimulatedBoat::Apply(const tGpsSimulator& settings) {
  if (!isSailing) motion.position = {settings.latitude, settings.longitude};
  isSailing = settings.simulating;
  followsUntilMs = 0;
  motion.course = settings.course;
  motion.altitudeFt = settings.altitude;
  motion.speedKnots = settings.speed;
  motion.is3D = motion.valid = true;
}

void tSimulatedBoat::Follow(const tSimulatedMotion& to, std::int64_t nowMs) {
  constexpr int kSilenceMs = 5000;
  const bool isNews = nowMs >= followsUntilMs;
  followsUntilMs = nowMs + kSilenceMs;
  if (!to.IsPossible()) return;
  if (isNews) course.Restart(to.course);
  const bool wasValid = motion.valid;
  motion = to;
  motion.valid &= wasValid;
  motion.course = course.Smooth(to.speedKnots, to.course, tMercatorPoint(to.position), nowMs);
  isSailing = true;
}

tGpsFix tSimulatedBoat::Sail(std::int64_t nowMs) {
  if (nowMs >= followsUntilMs) {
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
