#pragma once

#include <cstdint>

#include "core/geo/nav_calculator.h"
#include "nav/gps/gps_fix.h"

/** A fix and how it lies to the active leg. Distances are nautical miles, angles radians, true,
 *  speeds knots; as in tNavCalculator, whose values these are. While no leg is active they are
 *  those of the last one. */
struct tNavData {
  tGpsFix fix;

  bool legActive = false;
  double distance = 0;
  /** Along the route to its end. Added by the navigator, which knows the route. */
  double routeDistance = 0;
  double bearing = 0;
  double backBearing = 0;
  /** Course of the leg abeam of the position. */
  double desiredTrack = 0;
  /** Positive to the right of the leg. */
  double crossTrackError = 0;
  /** Left to run along the leg; negative beyond the destination. */
  double alongTrack = 0;
  double vmg = 0;
  std::int32_t timeToGo = tNavCalculator::kUnknownTime;
  tLatLon legStart;
  tLatLon destination;

  bool operator==(const tNavData&) const = default;
};

/** Each fix with its navigation data, to every subscriber of the `Navigation` service. */
struct tNavDataMessage : tMessageOf<tComponent::Navigation, 0> {
  tNavDataMessage(std::int32_t key, const tNavData& data)
      : key(static_cast<std::int16_t>(key)), data(data) {}
  /** The subscriber's own. */
  std::int16_t key;
  tNavData data;
};
