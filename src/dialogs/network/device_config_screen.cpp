#include <cstdio>

#include "core/geo/position_format.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "dialogs/network/device_changes.h"
#include "dialogs/network/network_dialog.h"
#include "dialogs/network/screens.h"
#include "dialogs/network/service_keys.h"
#include "instruments/screens/data_information.h"
#include "n2k/can/standard_messages.h"
#include "n2k/data/catalogue.h"
#include "n2k/data/data_names.h"
#include "n2k/data/value_text.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/device_manager.h"
#include "n2k/devices/device_names.h"
#include "nav/gps/gps.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/list_box.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_type.h"
#include "userdata/settings/gps_receiver.h"

namespace {

using enum tControlKind;

// clang-format off
enum {
  kName, kLocation, kKind, kTankSize, kDisableWaas, kSetActive, kAdvanced, kCalibrate, kInstanceEntry,
  kRestore, kResetTrim, kReadings, kSerialEntry, kSendSerial, kSerialCaption, kVolumeUnit,
  kMaker, kSoftware, kModel, kAddress, kSerial, kInstance, kState, kFixed
};
// clang-format on
constexpr tControlTemplate kControls[] = {
    {GroupBox, kFixed, {9, 27, 244, 226}, "Device Information"},
    {Label, kMaker, {18, 57, 232, 19}},
    {Label, kFixed + 1, {18, 84, 109, 19}, "Software:"},
    {Label, kSoftware, {132, 84, 118, 19}},
    {Label, kFixed + 2, {18, 111, 109, 19}, "Model:"},
    {Label, kModel, {132, 111, 118, 19}},
    {Label, kFixed + 3, {18, 138, 109, 19}, "Address:"},
    {Label, kAddress, {132, 138, 118, 19}},
    {Label, kFixed + 4, {18, 165, 109, 19}, "S/N:"},
    {Label, kSerial, {132, 165, 118, 19}},
    {Label, kFixed + 5, {18, 192, 109, 19}, "Instance:"},
    {Label, kInstance, {132, 192, 118, 19}},
    {Label, kFixed + 6, {18, 219, 109, 19}, "Status:"},
    {Label, kState, {132, 219, 118, 19}},
    {NameEntry, kName, {261, 30, 213, 53}, "Device Name"},
    {DropDownList, kLocation, {261, 87, 213, 53}, "Location"},
    {DropDownList, kKind, {261, 144, 213, 53}, "Fluid Type"},
    {NumberEntry, kTankSize, {261, 201, 166, 53}, "Tank Size"},
    {Label, kVolumeUnit, {432, 231, 37, 22}},
    {CheckBox, kDisableWaas, {264, 90, 205, 23}, "Disable WAAS"},
    {CheckBox, kSetActive, {264, 120, 205, 23}, "Set Active"},
    {PushButton, kAdvanced, {9, 258, 244, 41}, "Advanced Options"},
    {PushButton, kCalibrate, {261, 258, 211, 41}, "Calibrate"},
    {NumberEntry, kInstanceEntry, {9, 306, 243, 53}, "Instance"},
    {PushButton, kRestore, {261, 318, 211, 41}, "Restore Defaults"},
    {PushButton, kResetTrim, {261, 378, 211, 41}, "Reset Trim Calib."},
    {ListBox, kReadings, {12, 309, 457, 161}, "Device Data"},
    {Label, kSerialCaption, {12, 361, 181, 21}, "Serial Number:"},
    {NumberEntry, kSerialEntry, {12, 385, 165, 37}},
    {PushButton, kSendSerial, {12, 426, 193, 41}, "Send Serial"},
};

constexpr const char* kEngineModels[] = {"DF40",      "DF50",  "DF60",  "DF70",
                                         "DF90/115",  "DF140", "DF150", "DF175",
                                         "DF200/225", "DF250", "DF300"};
/** Its trim needs no calibration. */
constexpr int kSelfTrimmingModel = 10;
constexpr int kTemperaturePlaces = 9;
constexpr int kNumberedTanks = 3;
constexpr int kNoInstance = 255;
/** The receivers of this maker take our WAAS command, too. */
constexpr int kFriendlyGpsMaker = 135;

bool CanSwitchWaas(const tString& softwareVersion) {
  std::array<int, 3> version{};
  std::sscanf(softwareVersion.ToUtf8().c_str(), "%4d.%4d.%4d", &version[0], &version[1],
              &version[2]);
  return version >= std::array{1, 7, 3};
}

class tDeviceConfigWindow : public tNetworkDialog {
 public:
  explicit tDeviceConfigWindow(const tWindowOrder& order)
      : tNetworkDialog(order, {480, 480}), ident(order.data.device) {
    events.push_back(kBlinkEvent);  // readings change without news
  }

  void BuildControls() override { CreateControls(kControls); }
  void Open() override;
  void OnHide() override { N2kOpenDevice(tN2kName::Any()); }
  void OnEnt(bool pressed) override;
  void OnExit(bool pressed) override;
  void OnZoomIn(bool pressed) override { OnZoom(kZoomInKey, pressed); }
  void OnZoomOut(bool pressed) override { OnZoom(kZoomOutKey, pressed); }
  void OnControlChanged(int id) override;
  void OnControlActivated(int id) override;
  void OnItemChosen(int id) override;

 private:
  void Update() override;
  void ShowIdentity(const tDeviceDetails& details);
  void ShowButtons();
  void ShowReceiver(const tDeviceDetails& details);
  void ShowKind();
  void ShowLocation();
  void ShowReadings();

  void OnZoom(int key, bool pressed) {
    if (!serviceKeys.Take(key, pressed)) return;
    OnDataChanged();
    RequestRedraw();
  }
  void OnChoice(int list);
  tN2kDevice DeviceNow() const;
  void OnSetActive();
  bool Is(tDeviceType type) const { return device.ident.devicetype == type; }
  bool IsActiveReceiver() const { return GPS().GetGpsSource().name.IsSameDevice(ident.name); }
  int EngineModel() const {
    const auto model = device.values.Reading(DataIdent(kEngineSettingData));
    return static_cast<int>(model.value_or(0));
  }

  const tDeviceIdent ident;
  tN2kDevice device;  // as it is shown, which stands still while the user writes or is asked
  std::vector<tDataIdent> readings;  // of the list's rows
  tServiceKeys serviceKeys;
  bool showsAdvanced = false;
  bool hasSwitchedWaas = false;
};

void tDeviceConfigWindow::Open() {
  device = GetDataSource(ident);
  Control<tNameEntry>(kName).SetFormat(32);
  Control<tNumberEntry>(kInstanceEntry).SetFormat(0, kNoInstance);
  PrepareVolume(kTankSize, 1);
  Control<tNumberEntry>(kSerialEntry).SetFormat(0, 1 << 21);
  Control<tNumberEntry>(kSerialEntry).SetValue(ident.name.UniqueNumber());
  Control<tListBox>(kReadings).SetChoosable(true);
  N2kOpenDevice(ident.name);
  if (ident.deviceclass != tDeviceClass::N2kDevice) return;
  if (Is(kGpsDevice)) N2kSend(IsoRequest(kGpsSettingsPgn, device.ident.address));
  if (Is(kEngineDevice)) N2kSend(IsoRequest(kEngineSettingsPgn, device.ident.address));
}

// ---- what it shows

tN2kDevice tDeviceConfigWindow::DeviceNow() const {
  tN2kDevice now = GetDataSource(ident);
  if (now.ident.devicetype == kFluidLevelDevice) now.instance &= 0x0F;
  // The catalogue has one record for the fix, whichever receiver it is from.
  if (ident.deviceclass == tDeviceClass::Gps) {
    now.ident = ident;
    now.values = {};
  }
  if (now.ident.devicetype == kGpsDevice && IsActiveReceiver()) {
    const tN2kDevice fix = GetDataSource(tDeviceIdent(tDeviceClass::Gps));
    for (const tDataValue& value : fix.values) now.values.Touch(value.ident) = value;
  }
  return now;
}

void tDeviceConfigWindow::Update() {
  device = DeviceNow();
  const tDeviceDetails details = BusData()->details;
  ShowIdentity(details);
  ShowButtons();
  ShowReceiver(details);
  ShowKind();
  ShowLocation();
  ShowReadings();
}

void tDeviceConfigWindow::ShowIdentity(const tDeviceDetails& details) {
  SetTitle(Tr("%s: %s", {Tr("Device Configuration"), device.ShownName()}));
  Control<tNameEntry>(kName).SetText(device.ShownName());
  Control(kName).SetEnabled(device.ident.deviceclass == tDeviceClass::N2kDevice);
  SetText(kMaker, GetManufacturerName(ident.name.Manufacturer()));
  SetText(kSoftware, details.softwareVersion);
  SetText(kModel, details.modelVersion);
  SetText(kAddress, IntText(device.ident.address));
  SetText(kSerial, IntText(ident.name.UniqueNumber()));
  SetText(kInstance, IntText(device.instance));
  SetText(kState, DeviceStateText(device.state));
  Control<tNumberEntry>(kInstanceEntry).SetValue(device.instance);
}

void tDeviceConfigWindow::ShowButtons() {
  const bool isOurs = device.IsOwnProduct();
  const bool trimsItself = Is(kEngineDevice) && EngineModel() == kSelfTrimmingModel;
  const bool showsSerial = serviceKeys.AreUnlocked() && isOurs && !showsAdvanced;
  SetEnabled({kLocation, kAdvanced, kInstanceEntry, kRestore}, isOurs);
  SetEnabled({kCalibrate}, IsCalibratableDevice(device));
  SetVisible({kCalibrate}, !trimsItself);
  SetVisible({kInstanceEntry, kRestore}, showsAdvanced);
  SetVisible({kResetTrim}, showsAdvanced && Is(kEngineDevice) && !trimsItself);
  SetVisible({kSerialCaption, kSerialEntry, kSendSerial}, showsSerial);
  SetVisible({kReadings}, !showsAdvanced && !showsSerial);
  SetText(kCalibrate, Is(kEngineDevice) ? Tr("Calibrate Trim") : Tr("Calibrate"));
  SetText(kRestore, Is(kTrimTabDevice) ? Tr("Reset Calibration") : Tr("Restore Defaults"));
}

void tDeviceConfigWindow::ShowReceiver(const tDeviceDetails& details) {
  SetVisible({kSetActive}, Is(kGpsDevice));
  SetVisible({kDisableWaas}, Is(kGpsDevice) && !showsAdvanced);
  Control<tCheckBox>(kSetActive).SetChecked(IsActiveReceiver());
  const bool obeys = device.IsOwnProduct() || ident.name.Manufacturer() == kFriendlyGpsMaker;
  SetEnabled({kDisableWaas}, obeys && CanSwitchWaas(details.softwareVersion) && !hasSwitchedWaas);
  if (hasSwitchedWaas) return;
  Control<tCheckBox>(kDisableWaas).SetChecked(details.waas == tDeviceDetails::Off);
}

void tDeviceConfigWindow::ShowKind() {
  auto& list = Control<tDropDownList>(kKind);
  list.Clear();
  if (Is(kTemperatureDevice)) {
    list.SetLabel(Tr("Temp Type"));
    for (int place = 0; place < kTemperaturePlaces; ++place) {
      list.AddItem(Tr(TemperaturePlaceName(place)));
    }
    list.AddItem(Tr("Unknown"));
    const tDataValue* reading = AnyReading(device, kTemperatureData);
    list.SetSelection(reading ? std::min<int>(reading->ident.datamodifier, kTemperaturePlaces)
                              : kTemperaturePlaces);
  } else if (Is(kEngineDevice)) {
    list.SetLabel(Tr("Engine Type"));
    for (const char* model : kEngineModels) list.AddItem(model);
    list.SetSelection(EngineModel() < list.GetCount() ? EngineModel() : 1);
  } else if (Is(kFluidLevelDevice)) {
    for (int fluid = 0; fluid <= kUnknownFluid; ++fluid) list.AddItem(Tr(FluidName(fluid)));
    const int fluid = GetDeviceFluidType(device);
    list.SetSelection(fluid);
    const auto gallons = device.values.Reading(DataIdent(kCapacityData, fluid, device.instance));
    const tMeasure unit = kUnitSettings.Load().Volume();
    Control<tNumberEntry>(kTankSize).SetFloat(unit.Shown(gallons.value_or(0)));
    SetText(kVolumeUnit, Tr(unit.name));
    // The sizes of fuel tanks belong to the boat's layout.
    SetEnabled({kTankSize}, fluid != kFuelFluid);
  }
  SetVisible({kKind}, device.IsOwnProduct() && list.GetCount() > 0);
  SetVisible({kTankSize, kVolumeUnit}, device.IsOwnProduct() && Is(kFluidLevelDevice));
}

void tDeviceConfigWindow::ShowLocation() {
  auto& list = Control<tDropDownList>(kLocation);
  list.Clear();
  list.SetVisible(IsPerEngineDevice(device) || Is(kFluidLevelDevice));
  if (IsPerEngineDevice(device) || IsFuelTankDevice(device)) {
    const tVesselLayout layout = BusData()->fuel.Layout();
    list.SetLabel(Tr("Location"));
    OfferPlaces(kLocation, IsPerEngineDevice(device) ? layout.Engines() : layout.Tanks());
  } else {
    list.SetLabel(Tr("Tank Instance"));
    for (int tank = 1; tank <= kNumberedTanks; ++tank)
      list.AddItem(Tr("Tank") + " " + IntText(tank));
  }
  list.AddItem(Tr("Unknown"));
  list.SetSelection(std::min<int>(device.instance, list.GetCount() - 1));
}

void tDeviceConfigWindow::ShowReadings() {
  auto& list = Control<tListBox>(kReadings);
  const int selected = list.Selection(), top = list.TopRow();
  list.Clear();
  readings.clear();
  const tValueStyle style = tValueStyle::OfUser();
  for (const tDataValue& value : device.values) {
    const int type = value.ident.datatype;
    if (value.Has(tDataIdent::kNotOffered) || type == kTrimTabsData) continue;
    readings.push_back(value.ident);
    if (type == kLatitudeData || type == kLongitudeData) {
      const tPositionFormat format(kPositionSettings.Load());
      list.AddItem(FormatPositionValue(ident, format).lines[type == kLongitudeData]);
    } else {
      const tDeviceDataIdent item(device.ident, value.ident);
      const tFormattedValue text = FormatDataValue(item, style);
      const tString name = GetDataDisplayName(GetDataValue(item));
      list.AddItem(Tr("%s: %s", {name, text.value + " " + text.unit}));
    }
  }
  list.SetTopRow(top);
  list.SetSelection(std::min(std::max(selected, 0), list.GetCount() - 1));
}

// ---- what the user does

void tDeviceConfigWindow::OnEnt(bool pressed) {
  const bool wasChoosing = IsEditing() && (Focus() == kLocation || Focus() == kKind);
  tWindow::OnEnt(pressed);
  if (wasChoosing && !IsEditing()) OnChoice(Focus());
}

void tDeviceConfigWindow::OnExit(bool pressed) {
  tWindow::OnExit(pressed);
  if (!pressed && !IsClosing()) OnDataChanged();
}

void tDeviceConfigWindow::OnChoice(int list) {
  const int row = Control<tDropDownList>(list).GetSelection();
  if (list == kKind) return AskToChange([=, this] { ChangeKind(DeviceNow(), row); });
  const bool isUnknown = row == Control<tDropDownList>(list).GetCount() - 1;
  AskToChange([=, this] { ChangeInstance(DeviceNow(), isUnknown ? kNoInstance : row); });
}

void tDeviceConfigWindow::OnSetActive() {
  const auto choose = [this, isWanted = Control<tCheckBox>(kSetActive).IsChecked()] {
    ChooseReceiver(ident, isWanted);
  };
  if (!kAutoGpsSelection.Load().on) return choose();
  Ask(Tr("The Auto GPS Select feature must be disabled before continuing.  Do you wish to disable "
         "Auto GPS Select and continue?"),
      choose);
}

void tDeviceConfigWindow::OnControlChanged(int id) {
  if (id == kSetActive) return OnSetActive();
  if (id != kDisableWaas) return;
  hasSwitchedWaas = SwitchWaas(DeviceNow(), !Control<tCheckBox>(id).IsChecked());
  Update();
}

void tDeviceConfigWindow::OnControlActivated(int id) {
  const auto entered = [=, this] { return Control<tNumberEntry>(id).GetFloat(); };
  const auto restore = [this] { RestoreDefaults(DeviceNow()); };
  switch (id) {
    case kName: {
      // A name of the user's stands alone, without "PORT": looking at the device's own makes none.
      const tString name = Control<tNameEntry>(id).GetText();
      if (name != device.ShownName()) RenameDevice(device, name);
      return;
    }
    case kTankSize:
      return AskToChange([=, this] {
        ChangeTankSize(DeviceNow(), kUnitSettings.Load().Volume().Stored(entered()));
      });
    case kInstanceEntry:
      return AskToChange([=, this] { ChangeInstance(DeviceNow(), static_cast<int>(entered())); });
    case kAdvanced:
      showsAdvanced = !showsAdvanced;
      return Update();
    case kCalibrate:
      OpenPopup(MakeCalibrationScreen({.key = kDeviceCalibrationDialog,
                                       .data = {ident, {}},
                                       .container = tRef<tWindow>(this)}));
      return;
    case kRestore:
      if (!Is(kTrimTabDevice)) return AskToChange(restore);
      return Ask(Tr("Are you sure you wish to reset the calibration of this device?"), restore);
    case kResetTrim:
      return Ask(Tr("Do you wish to re-calibrate the device?"),
                 [this] { ResetTrimCalibration(DeviceNow()); });
    case kSendSerial:
      device = DeviceNow();
      SendToDevice(device, SerialNumberMessage(device.ident.address,
                                               Control<tNumberEntry>(kSerialEntry).GetValue()));
  }
}

void tDeviceConfigWindow::OnItemChosen(int id) {
  OpenDataInformation(tRef<tWindow>(this),
                      {device.ident, readings[Control<tListBox>(id).Selection()]});
}

}  // namespace

tRef<tWindow> MakeDeviceConfigScreen(const tWindowOrder& order) {
  return MakeRef<tDeviceConfigWindow>(order);
}
