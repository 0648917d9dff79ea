#include "pages/map/boat.h"

#include <cmath>

#include "core/geo/rounding.h"
#include "core/lengths.h"
#include "core/unit_settings.h"
#include "nav/present.h"
#include "services/eventgen/event_generator.h"

tBoat tBoat::Now() {
  const auto guard = Guard();
  const tNavData& nav = Present().nav;
  tBoat boat;
  boat.position = nav.fix.Position();
  boat.place = tMercatorPoint(boat.position);
  boat.course = nav.fix.course;
  boat.heading = CompassDegrees(boat.course);
  const bool isMagnetic = kUnitSettings.Load().heading == tHeadingReference::Magnetic;
  boat.north = isMagnetic ? Present().variation : 0;
  boat.knots = nav.fix.speedKnots;
  boat.hasFix = nav.fix.valid;
  boat.isCorrected = nav.fix.differential;
  boat.isSimulated = nav.fix.simulated;
  if (Present().hasLeg) {
    boat.destination = tMercatorPoint(nav.destination);
    boat.legCourse = CompassDegrees(nav.desiredTrack);
  }
  return boat;
}

double tBoat::MapMetresPerSecond() const {
  return knots * kMetresPerNauticalMile / 3600 / std::cos(position.lat);
}

int CompassDegrees(double radians) {
  return (RoundToInt32(radians * kDegreesPerRadian) % 360 + 360) % 360;
}
