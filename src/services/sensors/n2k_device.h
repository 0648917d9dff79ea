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
  /** 0 while all is well. At 1 the user is told; 2 goes on without that. */
  int level = 0;
  /** The device watches for it. */
  bool isEnabled = true;
  /** The user has been told, and has not acknowledged it yet. */
  bool isUnseen = false;
  std::int64_t givenMs = 0;  // host::Clock, when an engine last warned of it
  /** host::Clock, when the engine last stood still with it; 0 for one that came under way and is unseen. */
  std::int64_t stoodMs = 0;

  bool IsActive() const { return level == 1; }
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

/** What a source is: its tDeviceIdent::devicetype. */
enum tDeviceType : int {
  kGpsDevice = 0,
  kGaugeDevice = 1,
  kEngineDevice = 2,  // batteries and the weather, too
  kTrimTabDevice = 3,
  kFuelFlowDevice = 4,
  kFluidLevelDevice = 5,
  kTemperatureDevice = 6,
  kSpeedDevice = 7,
  kStorageDevice = 8,  // remembers the fuel used for engines that only tell their rate
  kPressureDevice = 9,
  kDepthDevice = 10,
  kHeadingDevice = 11,  // wind, attitude and rudder, too
  kUnknownDevice = tDeviceIdent::kUnknownType,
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

  /** Nobody has told it yet which engine, tank or battery it stands for. */
  bool LacksInstance() const { return instance > 252; }
  bool IsOwnProduct() const { return (ident.deviceflags & tDeviceIdent::kOwnProduct) != 0; }
  bool IsNamedByUser() const { return (ident.deviceflags & tDeviceIdent::kNamedByUser) != 0; }
  /** One that is off when the device has never spoken of it. */
  tDeviceAlarm FindAlarm(int type, int instance) const;
  /** What lists call it, also while it has no name yet. */
  tString ShownName() const;
};
