#pragma once

#include "services/sensors/n2k_device.h"

/** What lists call a device: the user's name for it, or else what it is and, where the boat has more
 *  of them, which one: "Manufacturer 135 GPS 1 (Active)". With `plain` the name that it has stored.
 *  Takes BusData() itself. */
tString GetDeviceDisplayName(const tN2kDevice& device, bool plain = false);

tString GetManufacturerName(int code);
/** By the class and the function in a NAME. */
tString GetDeviceKindName(int deviceClass, int function);
