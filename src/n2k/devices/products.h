#pragma once

#include <span>

#include "services/sensors/n2k_device.h"

/** One of our own products for the network. */
struct tProduct {
  /** By which its software knows it: in update files and the messages that bring them. */
  std::uint16_t modelNumber;
  /** In its product information. */
  std::uint16_t productCode;
  tDeviceType type;
  const char* label;
};

std::span<const tProduct> Products();
/** Null for what is none of ours. */
const tProduct* FindProductByCode(int productCode);
const tProduct* FindProductByModel(int modelNumber);

/** "VT-200 Engine Room Temp", of what it was called so far and the place that it is set to. */
tString TemperatureSensorName(const tString& name, int instance);
