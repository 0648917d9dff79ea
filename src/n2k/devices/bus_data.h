#pragma once

#include "n2k/data/last_readings.h"
#include "n2k/devices/fuel_computer.h"

/** What only the screen that sets up a device wants to know of it. */
struct tDeviceDetails {
  enum tWaas : int { Off = 0, On = 1, NotKnown = 2 };

  tN2kName of = tN2kName::Any();
  tString softwareVersion = {};
  tString modelVersion = {};
  int waas = NotKnown;  // of a GPS receiver, once it has answered a request for kGpsSettingsPgn
};

/** Frames, counted every second. */
struct tBusStatistics {
  struct tCount {
    int total = 0;
    int perSecond = 0;
  };
  tCount sent, received, sendErrors, receiveErrors;
};

/** A file on a card with newer software than one of our products on the network has. */
struct tUpdateCandidate {
  int modelNumber;
  std::int32_t fileId;
};

/** What the unit knows of the boat's network. */
struct tBusData {
  tN2kDeviceList devices;
  /** Who has claimed each address. */
  std::array<std::optional<tN2kName>, 256> names;
  /** Null for an address that no device of the list has claimed. */
  tN2kDevice* DeviceAt(std::uint8_t address) {
    return names[address] ? devices.Find(*names[address]) : nullptr;
  }

  /** What screens show of silent sensors, whose readings the list has dropped. */
  tLastReadings lastReadings;

  tFuelComputer fuel;
  /** A device has told the boat's layout and the sizes of its tanks. A screen that has taken them over
   *  may clear it; then the unit asks again. */
  bool isLayoutReceived = false;
  /** Set by the screen while the user changes them: what devices say does not count meanwhile. */
  bool isLayoutBeingEdited = false;

  /** Of the device that N2kOpenDevice has named. */
  tDeviceDetails details;
  tBusStatistics statistics;
  /** One for each model. */
  std::vector<tUpdateCandidate> updates;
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
