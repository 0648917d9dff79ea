#pragma once

#include <array>

#include "core/settings_record.h"

/** The engines and fuel tanks of the boat, for networks without a sensor that remembers them. While no
 *  tank has a size, they are those that have been heard. */
struct tFuelSystem {
  int layout = 0;                              // the code of a tVesselLayout
  double port = 0, centre = 0, starboard = 0;  // US gallons that the tank there holds
  std::array<bool, 3> hasFlowSensor{};         // the engine there, from port
  double portAhead = 0;  // gallons that the port tank of a single engine has more than the other

  void Fields(auto& record) {
    record.UInt8(layout).Double(port, centre, starboard).Bool(hasFlowSensor).Double(portAhead);
  }
};
inline constexpr tSettingsRecord<tFuelSystem> kFuelSystem{.number = 139};
