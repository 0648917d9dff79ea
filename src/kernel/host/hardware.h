#pragma once

#include <array>
#include <cstdint>

#include "kernel/host/device_model.h"

/** What the unit's own hardware would answer. The PC has none of it, so the answers are fixed. */

constexpr bool IsSupplyOk() { return true; }
/** What the power monitor reads. */
constexpr int kSupplyCentivolts = 1170;
/** The water speed sensor's plug. */
constexpr bool GetSensorOption() { return true; }

constexpr bool EthLinkUp() { return false; }
constexpr bool EthIs100Mbps() { return false; }
constexpr bool EthIsFullDuplex() { return false; }
/** The CAN controller's error bits. */
constexpr std::uint8_t ReadControllerStatus() { return 0; }

/** Port 0 comes with the built-in receiver; every model has ports 1 and 2. */
inline bool HasSerialPort(int port) {
  return port != 0 || GetModelGpsOption() == tGpsOption::BuiltIn;
}

constexpr std::array<int, 3> kDefaultLcdLevels = {66, 66, 66};
constexpr std::array<std::int16_t, 8> kDefaultTuningLevels = {100, 80, 40, 0, 100, 80, 40, 0};
constexpr int kGpsModuleTableCount = 88;

/** Pauses the calling task, by whole milliseconds upwards; more urgent tasks run meanwhile. */
void DelayMicroseconds(std::uint32_t us);
