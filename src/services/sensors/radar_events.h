#pragma once

#include <cstdint>
#include <vector>

#include "core/geo/mercator.h"
#include "kernel/message.h"
#include "services/sensors/reading.h"

/** What the radar tells its subscribers and the EventGenerator hears (radar_member.h). */

/** The echoes in one direction, from the boat outwards. */
struct tRadarSpoke {
  float angle = 0;  // radians
  float nauticalMilesPerSample = 0;
  std::vector<std::uint8_t> samples;
};
struct tRadarSpokeEvent : tMessageOf<tComponent::Radar, 52> {
  tRadarSpoke spoke;
};

/** Where the boat was when the recording that is playing was made. */
struct tRadarLogPosition {
  tMercatorPoint position;
  bool isValid = false;
  float knots = 0;
  float course = 0;  // radians
  tReading altitude;
};
struct tRadarNavDataEvent : tMessageOf<tComponent::Radar, 71> {
  tRadarLogPosition log;
};
