#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "dialogs/network/network_dialog.h"
#include "dialogs/network/screens.h"
#include "dialogs/network/service_keys.h"
#include "n2k/can/standard_messages.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/device_manager.h"
#include "n2k/traffic_log.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/percent_bar.h"

namespace {

using enum tControlKind;

// A count has its total under its id, and its rate under the next.
// clang-format off
enum {
  kPing, kRecord, kAddress, kLoad,
  kRxErrors, kTxErrors = kRxErrors + 2, kRx = kTxErrors + 2, kTx = kRx + 2, kFixed = kTx + 2
};
// clang-format on
constexpr tControlTemplate kControls[] = {
    {Title, kFixed, {}, "NMEA Diagnostics"},
    {GroupBox, kFixed + 1, {8, 32, 464, 187}, "Controller Status"},
    {Label, kFixed + 2, {26, 66, 103, 19}, "Mode:"},
    {Label, kFixed + 3, {134, 66, 100, 19}, "Normal"},
    {Label, kFixed + 4, {26, 93, 103, 19}, "Status:"},
    {Label, kFixed + 5, {134, 93, 76, 19}, "0x00"},  // adapters have no status register
    {Label, kFixed + 6, {236, 93, 117, 25}, "Address:"},
    {Label, kAddress, {360, 93, 109, 25}},
    {Label, kFixed + 7, {188, 123, 97, 22}, "Total"},
    {Label, kFixed + 8, {290, 123, 142, 22}, "Per Second"},
    {Label, kFixed + 9, {26, 153, 142, 22}, "Rx Errors:"},
    {Label, kRxErrors, {188, 153, 97, 22}},
    {Label, kRxErrors + 1, {290, 153, 97, 22}},
    {Label, kFixed + 10, {26, 183, 142, 22}, "Tx Errors:"},
    {Label, kTxErrors, {188, 183, 97, 22}},
    {Label, kTxErrors + 1, {290, 183, 97, 22}},
    {GroupBox, kFixed + 11, {8, 225, 464, 187}, "Bus Traffic"},
    {Label, kFixed + 12, {188, 258, 97, 22}, "Total"},
    {Label, kFixed + 13, {290, 258, 142, 22}, "Per Second"},
    {Label, kFixed + 14, {26, 288, 142, 22}, "Rx Messages:"},
    {Label, kRx, {188, 288, 97, 22}},
    {Label, kRx + 1, {290, 288, 97, 22}},
    {Label, kFixed + 15, {26, 318, 142, 22}, "Tx Messages:"},
    {Label, kTx, {188, 318, 97, 22}},
    {Label, kTx + 1, {290, 318, 97, 22}},
    {PercentBar, kLoad, {23, 351, 433, 49}, "Bus Load"},
    {PushButton, kPing, {8, 423, 232, 40}, "Ping All Devices"},
    {CheckBox, kRecord, {260, 432, 208, 22}, "Record Bus Traffic"},
};

/** 250 kbit/s in frames of 128 bits. */
constexpr int kMostFramesASecond = 1953;

tString AddressText(std::uint8_t address) {
  if (address == kNullAddress) return Tr("No Address");
  return address == kEverybody ? Tr("Broadcast") : IntText(address);
}

class tDiagnosticsPage : public tNetworkDialog {
 public:
  explicit tDiagnosticsPage(const tWindowOrder& order) : tNetworkDialog(order, {480, 480}) {
    events = {kBlinkEvent};
  }

  void BuildControls() override { CreateControls(kControls); }
  void OnZoomIn(bool pressed) override { OnZoom(kZoomInKey, pressed); }
  void OnZoomOut(bool pressed) override { OnZoom(kZoomOutKey, pressed); }
  void OnControlActivated(int) override { N2kSend(IsoRequest(kAddressClaimPgn)); }

  void OnControlChanged(int) override {
    if (!Control<tCheckBox>(kRecord).IsChecked()) return EnableN2kTrafficLog(false);
    Ask(Tr("Recording the NMEA 2000 bus traffic will record to the hard drive, and should only be "
           "used by a professional technician.  Are you sure you wish to continue?"),
        [] {
          EnableN2kTrafficLog(true);
          // Without a card the box stays empty, and so the next start must not record either.
          if (!IsN2kTrafficLogOpen()) EnableN2kTrafficLog(false);
        });
  }

 private:
  void OnZoom(int key, bool pressed) {
    if (!serviceKeys.Take(key, pressed)) return;
    Update();
    RequestRedraw();
  }

  void Update() override {
    const tBusStatistics frames = BusData()->statistics;
    for (const auto& [id, count] : {std::pair{kRxErrors, frames.receiveErrors},
                                    {kTxErrors, frames.sendErrors},
                                    {kRx, frames.received},
                                    {kTx, frames.sent}}) {
      SetText(id, IntText(count.total));
      SetText(id + 1, IntText(count.perSecond));
    }
    const int framesASecond = frames.received.perSecond + frames.sent.perSecond;
    Control<tPercentBar>(kLoad).SetValue(framesASecond * 100 / kMostFramesASecond);
    SetText(kAddress, AddressText(N2kOwnAddress()));
    SetVisible({kRecord}, serviceKeys.AreUnlocked());
    Control<tCheckBox>(kRecord).SetChecked(IsN2kTrafficLogOpen());
  }

  tServiceKeys serviceKeys;
};

}  // namespace

tRef<tWindow> MakeDiagnosticsPage(const tWindowOrder& order) {
  return MakeRef<tDiagnosticsPage>(order);
}
