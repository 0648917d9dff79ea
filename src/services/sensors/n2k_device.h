#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "core/text/string.h"
#include "services/sensors/data_value.h"

/** A warning that a device of the NMEA 2000 network gives. */
struct tDeviceAlarm {
  enum tType : int { kHighLevel = 0, kLowLevel = 1 };

  int type = 35;
  std::uint8_t instance = 0;
  bool isActive = false;
  std::uint8_t flag = 1;
};

/** Whether a device of the network is heard, and set up. */
enum class tDeviceState : int {
  Ok = 0,
  Unconfigured = 1,
  Configuring = 2,
  NotResponding = 3,
  Pinging = 4,
  Uncalibrated = 5,
  Calibrating = 6,
  Unknown = 7,
  NotFound = 8,
};

/** A source of readings: a device of the NMEA 2000 network, or a sensor of the unit itself. The
 *  plain one stands for any device. A copy is independent of what it was taken from. */
struct tN2kDevice {
  tDeviceIdent ident;
  tString name;
  tDataValueList values;
  std::int64_t heardMs = 0;  // host::Clock
  std::uint8_t instance = 255;
  std::int16_t productCode = -1;
  tDeviceState state = tDeviceState::Unknown;
  std::vector<tDeviceAlarm> alarms;
  std::array<std::uint8_t, 3> softwareVersion{};

  /** What lists call it, also while it has no name yet. */
  tString ShownName() const;
};
