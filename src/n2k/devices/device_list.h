#pragma once

#include <vector>

#include "n2k/devices/device_history.h"
#include "services/sensors/n2k_device.h"

/** The devices of the network, in the order in which they were first heard. A device is known by its
 *  NAME; its address may change at any time. Pointers and references last until the list changes. */
class tN2kDeviceList {
 public:
  /** Null when there is none. */
  tN2kDevice* Find(const tN2kName& name);
  const tN2kDevice* Find(const tN2kName& name) const;
  /** Counts as heard now. Null when the list is full, or for the NAME that stands for any. One that was
   *  there before has the names again that the user has typed. */
  tN2kDevice* Add(tN2kDevice device);
  void Remove(const tN2kName& name);

  /** The user's own name for a reading, or none. It waits for a device that is gone, or that this unit has
   *  yet to hear: the boxes of another one may have been loaded in the harbour. */
  tString CaptionOf(const tDeviceDataIdent& item) const;
  void SetCaption(const tDeviceDataIdent& item, const tString& caption);

  /** One of them speaks. */
  void OnHeard(tN2kDevice& device);

  /** Of a tDeviceType. */
  int CountByType(int type, bool ownProductsOnly = false) const;
  bool HasTypeAndInstance(int type, int instance, bool ownProductsOnly = false) const;

  /** For every few seconds. Drops old readings. A device that is silent for 4 s is asked whether it
   *  is there, counts as not responding after 4 s more, and is gone the next time. Gives the addresses
   *  to ask. */
  std::vector<std::uint8_t> Age(bool isUpdateRunning);

  /** The devices with their kinds of readings and the user's names, as the next start finds them. When
   *  there is no room for all, those with names of the user come first. */
  void Save();
  void Load();

  int Count() const { return static_cast<int>(devices.size()); }
  auto begin() { return devices.begin(); }
  auto end() { return devices.end(); }
  auto begin() const { return devices.begin(); }
  auto end() const { return devices.end(); }

  /** Something has changed that lists on the screen show. Whoever changes it says so here; the device
   *  manager makes kBusDataEvent of it. */
  bool hasNews = false;

  /** Of all that have ever spoken. Age() keeps it for the next start. */
  const tDeviceHistory& History() const { return history; }

 private:
  void RemoveIf(const auto& isMeant);
  void KeepNames(tN2kDevice device);

  std::vector<tN2kDevice> devices;
  std::vector<tN2kDevice> named;  // by the user, and not here
  tDeviceHistory history;
};
