#include "dialogs/network/network_dialog.h"

#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/number_entry.h"

tNetworkDialog::tNetworkDialog(const tWindowOrder& order, tSize size) : tWindow(order, size) {
  events = {kBusDataEvent};
}

bool tNetworkDialog::IsBeingChanged() const { return IsEditing() && !Control(Focus()).IsLive(); }

void tNetworkDialog::OnDataChanged() {
  isStale = isAsking || IsBeingChanged();
  if (!isStale) Update();
}

void tNetworkDialog::OnTimer(int) { isStale = true; }

void tNetworkDialog::Draw() {
  if (isStale) OnDataChanged();
  tWindow::Draw();
}

void tNetworkDialog::Ask(const tString& question, std::function<void()> onYes,
                         std::function<void()> onNo) {
  const auto thenUpdate = [this](std::function<void()> act) {
    return [this, act = std::move(act)] {
      isAsking = false;
      if (act) act();
      OnDataChanged();
    };
  };
  isAsking = true;
  AskFirst(*this, question, thenUpdate(std::move(onYes)), thenUpdate(std::move(onNo)));
}

void tNetworkDialog::AskToChange(std::function<void()> onYes, std::function<void()> onNo) {
  Ask(Tr("Are you sure you wish to change this device's configuration?"), std::move(onYes),
      std::move(onNo));
}

void tNetworkDialog::SetVisible(std::initializer_list<int> ids, bool on) {
  for (const int id : ids) Control(id).SetVisible(on);
}

void tNetworkDialog::SetEnabled(std::initializer_list<int> ids, bool on) {
  for (const int id : ids) Control(id).SetEnabled(on);
}

void tNetworkDialog::OfferPlaces(int list, int count) {
  constexpr const char* kNames[kBoatPlaces] = {"Port", "Center##of the boat", "StarBoard"};
  for (int instance = 0; instance < count; ++instance) {
    Control<tDropDownList>(list).AddItem(Tr(kNames[*PlaceOfInstance(instance, count)]));
  }
}

void tNetworkDialog::PrepareVolume(int entry, int decimals) {
  constexpr int kMostGallons = 999, kMostLitres = 6553;  // which a message can hold
  const bool isInLitres = kUnitSettings.Load().volume == tVolumeUnit::Liters;
  Control<tNumberEntry>(entry).SetFormat(0, isInLitres ? kMostLitres : kMostGallons, decimals);
}

const tDataValue* AnyReading(const tN2kDevice& device, int type) {
  return device.values.Find(
      {type, tDataIdent::kAnyOne, tDataIdent::kAnyOne, tDataIdent::kWildcard});
}

tString DeviceStateText(tDeviceState state) {
  constexpr const char* kTexts[] = {"OK",       "Unconfigured", "Configuring", "Not Responding",
                                    "Pinging",  "Uncalibrated", "Calibrating", "Unknown",
                                    "Not Found"};
  return Tr(kTexts[static_cast<int>(state)]);
}
