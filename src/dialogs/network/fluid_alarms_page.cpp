#include "core/text/translate.h"
#include "dialogs/network/device_changes.h"
#include "dialogs/network/network_dialog.h"
#include "dialogs/network/screens.h"
#include "n2k/can/maker_messages.h"
#include "n2k/data/catalogue.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/device_names.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/number_entry.h"
#include "userdata/data_type.h"

namespace {

using enum tControlKind;

enum { kDevice, kFullOn, kFullPercent, kEmptyOn, kEmptyPercent, kSet, kFixed };
constexpr tControlTemplate kControls[] = {
    {Title, kFixed, {}, "NMEA 2000 Alarms"},
    {DropDownList, kDevice, {12, 30, 333, 57}, "Fluid Level Device", "", {.down = kFullOn}},
    {GroupBox, kFixed + 1, {8, 96, 337, 107}, "Full Alarm"},
    {CheckBox, kFullOn, {28, 155, 150, 21}, "Enabled"},
    {NumberEntry, kFullPercent, {196, 123, 105, 57}, "Percent"},
    {Label, kFixed + 2, {308, 155, 33, 19}, "%"},
    {GroupBox, kFixed + 3, {8, 216, 337, 107}, "Empty Alarm"},
    {CheckBox, kEmptyOn, {28, 278, 150, 21}, "Enabled"},
    {NumberEntry, kEmptyPercent, {196, 246, 105, 57}, "Percent"},
    {Label, kFixed + 4, {308, 278, 33, 19}, "%"},
    {PushButton, kSet, {8, 333, 337, 41}, "Set Configuration", "", {.up = kEmptyOn}},
};

constexpr struct {
  int box, entry, alarm, limit;
} kWarnings[] = {{kFullOn, kFullPercent, tDeviceAlarm::kHighLevel, kFullLimitData},
                 {kEmptyOn, kEmptyPercent, tDeviceAlarm::kLowLevel, kEmptyLimitData}};

tString SourceName(const tDeviceDataIdent& source) {
  const tN2kDevice device = GetDataSource(source.device);
  const tString name = GetDeviceDisplayName(device);
  if (device.ident.devicetype != kStorageDevice) return name;
  // One module watches the fuel of all engines.
  const auto place = PlaceOfInstance(source.data.datainstance, BusData()->fuel.Layout().Engines());
  return name + " " + (place ? PlaceLabel(*place) : Tr("Unconfigured"));
}

void SendWarnings(const tDeviceDataIdent& source, const tFluidWarnings& warnings) {
  const tN2kDevice device = GetDataSource(source.device);
  const int type = device.ident.devicetype;
  const tCommandHead to{kAdjustCommand, device.ident.address, source.data.datainstance};
  if (type == kEngineDevice || type == kStorageDevice) {
    SendToDevice(device, tEngineCommand{.to = to, .warnings = warnings}.Message());
  } else if (type == kFuelFlowDevice) {
    SendToDevice(device, tFuelFlowCommand{.to = to, .warnings = warnings}.Message());
  } else if (type == kFluidLevelDevice) {
    SendToDevice(device, tTankCommand{.to = to, .warnings = warnings}.Message());
  }
}

/** The levels at which a tank's sensor gives its own warnings. */
class tN2kAlarmsPage : public tNetworkDialog {
 public:
  explicit tN2kAlarmsPage(const tWindowOrder& order) : tNetworkDialog(order, {353, 382}) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    sources = CollectDataSources({kFullLimitData, tDataIdent::kAnyOne, tDataIdent::kAnyOne,
                                  tDataIdent::kWildcard | tDataIdent::kAutomatic});
    for (const tDeviceDataIdent& source : sources) Devices().AddItem(SourceName(source));
    if (sources.empty()) Devices().AddItem(Tr("No network devices..."));
    Devices().SetSelection(0);
    SetEnabled({kFullOn, kFullPercent, kEmptyOn, kEmptyPercent, kSet}, !sources.empty());
    for (const auto& warning : kWarnings) Control<tNumberEntry>(warning.entry).SetFormat(0, 100);
    known = Entered();
  }

  void OnControlChanged(int id) override {
    if (id != kDevice) return;
    if (Entered() == known) return Update();
    if (!IsEditing() && Devices().GetSelection() != shown) AskToSend();
  }

  void OnControlActivated(int id) override {
    if (id == kSet) AskToSend();
  }

  /** EXIT takes what was entered, like everywhere. */
  void TakeEntries() override {
    if (Entered() != known) AskToSend();
  }

 private:
  tDropDownList& Devices() const { return Control<tDropDownList>(kDevice); }
  bool IsBeingChanged() const override {
    return Entered() != known || tNetworkDialog::IsBeingChanged();
  }

  /** The question stands over the tank that it is about; then the one is shown that was chosen. */
  void AskToSend() {
    const auto goOn = [this, chosen = Devices().GetSelection()] { Devices().SetSelection(chosen); };
    Devices().SetSelection(shown);
    known = Entered();
    const auto send = [=, this, wanted = known] {
      SendWarnings(sources[shown], wanted);
      goOn();
    };
    AskToChange(send, goOn);
  }

  tFluidWarnings Entered() const {
    const auto state = [this](int box) {
      return Control<tCheckBox>(box).IsChecked() ? tFluidWarnings::On : tFluidWarnings::Off;
    };
    return {state(kEmptyOn), state(kFullOn), Control<tNumberEntry>(kEmptyPercent).GetValue(),
            Control<tNumberEntry>(kFullPercent).GetValue()};
  }

  void Update() override {
    if (sources.empty()) return;
    shown = Devices().GetSelection();
    const tN2kDevice device = GetDataSource(sources[shown].device);
    const int instance = sources[shown].data.datainstance;
    for (const auto& warning : kWarnings) {
      Control<tCheckBox>(warning.box)
          .SetChecked(device.FindAlarm(warning.alarm, instance).isEnabled);
      const auto percent = device.values.Reading(DataIdent(warning.limit, 0, instance));
      Control<tNumberEntry>(warning.entry).SetValue(static_cast<int>(percent.value_or(0)));
    }
    known = Entered();
  }

  std::vector<tDeviceDataIdent> sources;
  int shown = 0;         // of them
  tFluidWarnings known;  // to its device
};

}  // namespace

tRef<tWindow> MakeFluidAlarmsPage(const tWindowOrder& order) {
  return MakeRef<tN2kAlarmsPage>(order);
}
