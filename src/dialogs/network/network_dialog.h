#pragma once

#include <functional>
#include <initializer_list>

#include "n2k/devices/vessel_layout.h"
#include "ui/toolkit/window.h"

/** What the network's screens have in common. They show what the devices say, and take nothing for
 *  done that they have only asked for. News waits while the user writes or answers a question. */
class tNetworkDialog : public tWindow {
 public:
  tNetworkDialog(const tWindowOrder& order, tSize size);

  void OnDataChanged() override;
  void OnTimer(int event) override;
  void Draw() override;

 protected:
  /** Puts what the network says into the controls. */
  virtual void Update() = 0;
  /** The controls hold something of the user's that Update would spoil. */
  virtual bool IsBeingChanged() const;

  /** "Yes" or "No", which is preselected. Either way Update follows. */
  void Ask(const tString& question, std::function<void()> onYes, std::function<void()> onNo = {});
  /** Whether the device's configuration is to be changed. */
  void AskToChange(std::function<void()> onYes, std::function<void()> onNo = {});

  void SetText(int id, const tString& text) { Control(id).SetLabel(text); }
  void SetVisible(std::initializer_list<int> ids, bool on);
  void SetEnabled(std::initializer_list<int> ids, bool on);
  /** Adds the places of so many engines or tanks to a drop-down list: row n is instance n. */
  void OfferPlaces(int list, int count);
  /** An entry for what a tank can hold, in the user's unit. */
  void PrepareVolume(int entry, int decimals);

 private:
  bool isStale = false;
  bool isAsking = false;
};

/** The first reading of a type that a device has, whatever its instance; null when there is none. */
const tDataValue* AnyReading(const tN2kDevice& device, int type);
/** "Not Responding" */
tString DeviceStateText(tDeviceState state);
