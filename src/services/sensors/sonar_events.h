#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "core/geo/lat_lon.h"
#include "kernel/message.h"
#include "services/sensors/reading.h"

/** What the sonar tells its subscribers. Depths in feet. The EventGenerator hears all of it and makes
 *  the unit's state of it (sonar_member.h). */

using tSonarNewColumnEvent = tMessageOf<tComponent::Sonar, 0>;

struct tSonarDepthEvent : tMessageOf<tComponent::Sonar, 1> {
  tReading depth;  // of the selected channel
  tReading otherDepth;
  bool is200kHz = false;  // the selected channel
};

struct tSonarTemperatureEvent : tMessageOf<tComponent::Sonar, 2> {
  std::array<tReading, 3> celsius;
};

struct tSonarSpeedEvent : tMessageOf<tComponent::Sonar, 3> {
  tReading knots;
  bool isCalibrated = false;  // recorded as the user read it
};

/** The echo of one ping, from the surface down. */
struct tSonarPing {
  std::uint8_t threshold = 0;  // weaker samples are noise
  int bottom = 0;              // index of the sample, 0 without a bottom
  int surfaceEnd = 0;
  float upperLimit = 0;
  float lowerLimit = 0;
  std::vector<std::uint8_t> samples;
};
struct tSonarPingDataEvent : tMessageOf<tComponent::Sonar, 32> {
  tSonarPing ping;
  bool is50kHz = false;
};

/** Percent, one for each kind of display. */
struct tSonarGainLevels {
  std::array<int, 3> at200kHz{};
  std::array<int, 3> at50kHz{};

  bool operator==(const tSonarGainLevels&) const = default;
};
struct tSonarGainLevelsEvent : tMessageOf<tComponent::Sonar, 55> {
  tSonarGainLevels levels;
};

/** Where the boat was when the log that is playing was recorded. */
struct tSonarLogPosition {
  tLatLon position;
  bool isValid = false;
  float course = 0;  // radians
  float knots = 0;
  tReading altitude;
};
struct tSonarLogPositionEvent : tMessageOf<tComponent::Sonar, 64> {
  tSonarLogPosition log;
};
