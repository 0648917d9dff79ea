#pragma once

#include "n2k/devices/fuel_computer.h"

/** What the unit knows of the boat's network. */
struct tBusData {
  tN2kDeviceList devices;
  tFuelComputer fuel;
};

/** The way to it, which holds the device manager's mutex as long as it lives:
 *
 *      const int engines = BusData()->fuel.Layout().Engines();
 *
 *      const auto bus = BusData();
 *      for (const tN2kDevice& device : bus->devices) rows.push_back(device);
 *
 *  The network stands still meanwhile, so screens take copies. The mutex comes after the system
 *  object's: while it is held, nobody asks the catalogue, the alarms or another service. */
class tLockedBusData {
 public:
  tLockedBusData();
  ~tLockedBusData();
  tLockedBusData(const tLockedBusData&) = delete;
  tLockedBusData& operator=(const tLockedBusData&) = delete;

  tBusData* operator->() const { return &data; }
  tBusData& operator*() const { return data; }

 private:
  tBusData& data;
};
inline tLockedBusData BusData() { return {}; }
