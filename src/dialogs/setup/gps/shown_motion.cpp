#include "dialogs/setup/gps/shown_motion.h"

#include <algorithm>

#include "core/geo/rounding.h"

namespace {

int Folded(int degrees) { return (degrees % 360 + 360) % 360; }

}  // namespace

int tShownMotion::Track(const tGpsSimulator& boat) {
  const double shown = compass.Shown(boat.course, {boat.latitude, boat.longitude});
  return Folded(RoundToInt32(shown * kDegreesPerRadian));
}

void tShownMotion::SetTrack(tGpsSimulator& boat, int degrees) {
  boat.course = compass.True(Folded(degrees) * kRadiansPerDegree, {boat.latitude, boat.longitude});
}

int tShownMotion::Speed(const tGpsSimulator& boat) const {
  return std::clamp(RoundToInt32(units.Speed().Shown(boat.speed)), 0, kFastest);
}

void tShownMotion::SetSpeed(tGpsSimulator& boat, int speed) const {
  boat.speed = units.Speed().Stored(std::clamp(speed, 0, kFastest));
}
