#include "core/text/translate.h"
#include "dialogs/network/network_dialog.h"
#include "dialogs/network/screens.h"
#include "n2k/data/catalogue.h"
#include "n2k/devices/device_names.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;

enum { kButton, kMessage, kDeviceName, kGroup, kTitle };
constexpr tControlTemplate kOfBus[] = {
    {Title, kTitle, {}, "Unconfigured Bus"},
    {GroupBox, kGroup, {8, 28, 357, 133}, "NMEA 2000 Bus Status"},
    {Label,
     kMessage,
     {16, 52, 341, 101},
     "The NMEA 2000 bus has not been configured.  Press the CONFIGURE BUS button to configure the "
     "bus."},
    {PushButton, kButton, {8, 168, 357, 45}, "Configure Bus"},
};
constexpr tControlTemplate kOfDevice[] = {
    {Label, kDeviceName, {8, 32, 353, 21}},
    {GroupBox, kGroup, {8, 60, 357, 97}, "Status"},
    {Label,
     kMessage,
     {16, 84, 345, 65},
     "This device has not been configured.  Press SETUP DEVICE button to configure device."},
    {PushButton, kButton, {8, 168, 357, 45}, "Setup Device"},
};

class tDeviceStatusWindow : public tWindow {
 public:
  explicit tDeviceStatusWindow(const tWindowOrder& order)
      : tWindow(order, tSize{373, 225}), item(order.data) {
    if (!IsOfBus()) events = {IsWaiting() ? kFrameEvent : kBlinkEvent};
  }

  void BuildControls() override { IsOfBus() ? CreateControls(kOfBus) : CreateControls(kOfDevice); }

  void Open() override {
    if (IsOfBus()) return;
    const tN2kDevice device = GetDataSource(item.device);
    const bool isNew = device.state == tDeviceState::Ok && device.LacksInstance();
    SetTitle(DeviceStateText(isNew ? tDeviceState::Unconfigured : device.state));
    Control(kDeviceName).SetLabel(GetDeviceDisplayName(device));
    Control(kButton).SetEnabled(!IsWaiting());
    Control(kButton).SetVisible(device.state != tDeviceState::Configuring &&
                                device.state != tDeviceState::NotResponding);
    if (IsWaiting()) Control(kMessage).SetLabel(Tr("Configuring Device: Please Wait."));
  }

  void OnTimer(int) override { IsWaiting() ? ShowProgress() : CloseWhenSetUp(); }

  void OnControlActivated(int) override {
    const tWindowOrder order{.key = IsOfBus() ? kBusSetupDialog : kDeviceConfigDialog,
                             .data = item,
                             .container = tRef<tWindow>(this)};
    OpenPopup(IsOfBus() ? MakeBusSetupPage(order) : MakeDeviceConfigScreen(order));
  }

 private:
  void ShowProgress() {
    constexpr int kFramesADot = 11;
    if (++frames % kFramesADot != 0) return;
    Control(kMessage).SetLabel(Control(kMessage).GetLabel() + ".");
    if (GetDataSource(item.device).state != tDeviceState::Configuring) Close();
  }

  /** Not while the user is at it: then the screen for that lies over this one. */
  void CloseWhenSetUp() {
    if (IsInFront() && !GetDataSource(item.device).LacksInstance()) Close();
  }

  bool IsOfBus() const { return Key() == kUnconfiguredBusDialog; }
  bool IsWaiting() const { return Key() == kConfiguringDeviceDialog; }

  const tDeviceDataIdent item;
  int frames = 0;
};

}  // namespace

tRef<tWindow> MakeDeviceStatusPopup(const tWindowOrder& order) {
  return MakeRef<tDeviceStatusWindow>(order);
}
