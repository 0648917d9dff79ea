#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "dialogs/network/network_dialog.h"
#include "dialogs/network/screens.h"
#include "dialogs/network/service_keys.h"
#include "kernel/host/device_model.h"
#include "n2k/can/standard_messages.h"
#include "n2k/data/data_types.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/device_manager.h"
#include "n2k/devices/device_names.h"
#include "n2k/devices/fuel_commands.h"
#include "nav/gps/gps.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/list_box.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/window_names.h"
#include "userdata/settings/network.h"

namespace {

using enum tControlKind;

enum { kDevices, kOwnDevice, kOwnSystem, kLayout, kSet, kTank, kTankSize, kVolumeUnit, kTitle };
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "NMEA 2000 Bus Configuration"},
    {ListBox, kDevices, {12, 32, 457, 301}, "NMEA 2000 Devices", "", {.down = kLayout}},
    {NumberEntry, kOwnDevice, {12, 32, 226, 55}, "Device Instance"},
    {NumberEntry, kOwnSystem, {243, 32, 226, 55}, "System Instance"},
    {DropDownList, kLayout, {12, 344, 253, 57}, "Engine & Tank Config."},
    {PushButton, kSet, {270, 356, 200, 45}, "Set Configuration"},
    {DropDownList, kTank, {12, 410, 253, 57}, "Tank Select"},
    {NumberEntry, kTankSize, {270, 410, 156, 57}, "Tank Size"},
    {Label, kVolumeUnit, {432, 442, 40, 22}},
};

/** A gateway may tell of the wind and of the engines: what it measures counts, not what it is. */
bool HasFuelSystem(const tN2kDeviceList& devices) {
  const auto isOfFuelSystem = [](const tDataValue& value) {
    const tSubject subject = SubjectOf(value.ident);
    return subject == tSubject::Engine || subject == tSubject::Tank;
  };
  return std::ranges::any_of(devices, [&](const tN2kDevice& device) {
    return KeepsVesselLayout(device) || std::ranges::any_of(device.values, isOfFuelSystem);
  });
}

/** The devices that the unit knows, and how many engines and tanks the boat has. */
class tN2kBusConfigPage : public tNetworkDialog {
 public:
  explicit tN2kBusConfigPage(const tWindowOrder& order) : tNetworkDialog(order, {480, 480}) {}

  void BuildControls() override { CreateControls(kControls); }
  void Open() override;
  void OnHide() override { SetEdited(false); }
  void OnZoomIn(bool pressed) override { OnZoom(kZoomInKey, pressed); }
  void OnZoomOut(bool pressed) override { OnZoom(kZoomOutKey, pressed); }
  void OnControlChanged(int id) override;
  void OnControlActivated(int id) override;
  void OnItemChosen(int id) override;
  tString Complaint() const override;
  /** EXIT takes what was entered, like everywhere. */
  void TakeEntries() override {
    if (isEdited) AskToSetLayout();
  }

 private:
  void Update() override;
  void ListDevices(const tN2kDeviceList& devices);
  void TakeLayout();
  void ListTanks(int selected);
  void ShowTankSize();

  void OnZoom(int key, bool pressed) {
    if (!serviceKeys.Take(key, pressed)) return;
    OnDataChanged();
    SetFocus(kOwnDevice);  // the list, which had it, is hidden now
    RequestRedraw();
  }
  void SetEdited(bool on) { BusData()->isLayoutBeingEdited = isEdited = on; }
  bool HasSizes() const;
  void AskToSetLayout();
  void SendLayout();
  tDropDownList& List(int id) const { return Control<tDropDownList>(id); }
  std::optional<tBoatPlace> ChosenTank() const {
    return PlaceOfInstance(List(kTank).GetSelection(), layout.Tanks());
  }

  std::vector<tDeviceIdent> rows;
  tServiceKeys serviceKeys;
  // The network's, until the user has changed them.
  tVesselLayout layout;
  std::array<double, kBoatPlaces> gallons{};
  bool isEdited = false;
  double shownSize = 0;
};

void tN2kBusConfigPage::Open() {
  if (!BusData()->isLayoutReceived) N2kSend(IsoRequest(kVesselLayoutPgn));
  Control<tListBox>(kDevices).SetChoosable(true);
  PrepareVolume(kTankSize, 1);
  Control<tNumberEntry>(kOwnDevice).SetFormat(0, 255);
  Control<tNumberEntry>(kOwnSystem).SetFormat(0, 15);
  for (tVesselLayout each; each.code < tVesselLayout::kCodes; ++each.code) {
    List(kLayout).AddItem(IntText(each.Engines()) + " " + Tr("Engine(s)") + " / " +
                          IntText(each.Tanks()) + " " + Tr("Tank(s)"));
  }
  List(kLayout).AddItem(Tr("Unconfigured Bus"));
}

void tN2kBusConfigPage::Update() {
  const tN2kDeviceList devices = BusData()->devices;
  const bool hasLayout = HasFuelSystem(devices);
  SetVisible({kLayout, kSet, kTank, kTankSize, kVolumeUnit}, hasLayout);
  SetVisible({kOwnDevice, kOwnSystem}, serviceKeys.AreUnlocked());
  SetVisible({kDevices}, !serviceKeys.AreUnlocked());
  Control<tNumberEntry>(kOwnDevice).SetValue(kDeviceInstance.Load().value);
  Control<tNumberEntry>(kOwnSystem).SetValue(kSystemInstance.Load().value);

  constexpr int kGap = 11;
  tRect place = Control(kDevices).GetRect();
  place.bottom = (hasLayout ? Control(kLayout).GetRect().top : Place().bottom) - kGap;
  Control(kDevices).SetRect(place);
  ListDevices(devices);
  if (!isEdited) TakeLayout();
}

void tN2kBusConfigPage::ListDevices(const tN2kDeviceList& devices) {
  auto& list = Control<tListBox>(kDevices);
  const int selected = list.Selection(), top = list.TopRow();
  const tDeviceIdent device =
      selected >= 0 && selected < std::ssize(rows) ? rows[selected] : tDeviceIdent();
  list.Clear();
  rows.clear();
  const auto add = [&](const tString& name, const tDeviceIdent& ident) {
    rows.insert(rows.begin() + list.AddItem(name, 1, true), ident);
  };
  if (GetModelGpsOption() == tGpsOption::BuiltIn) {
    const tDeviceIdent own(tDeviceClass::Gps);
    const bool isActive = GPS().GetGpsSource().name.IsSameDevice(own.name);
    add(Tr("Internal GPS (Non-Network)") + (isActive ? " (" + Tr("Active") + ")" : tString()), own);
  }
  for (const tN2kDevice& device : devices) add(GetDeviceDisplayName(device), device.ident);
  for (int row = 0; row < list.GetCount(); ++row) {
    list.SetItemText(row, IntText(row + 1) + ".) " + list.GetItemText(row));
  }
  if (rows.empty()) list.AddItem(Tr("No network devices..."));
  // Rows come, go and are sorted anew while the user looks: he has chosen a device.
  const auto same = std::ranges::find_if(rows, [&](const tDeviceIdent& row) {
    return row.deviceclass == device.deviceclass && row.name.IsSameDevice(device.name);
  });
  const int row = same == rows.end() ? selected : static_cast<int>(same - rows.begin());
  list.SetTopRow(top);
  list.SetSelection(std::clamp(row, 0, list.GetCount() - 1));
}

void tN2kBusConfigPage::TakeLayout() {
  {
    const auto bus = BusData();
    layout = bus->fuel.Layout();
    for (int place = 0; place < kBoatPlaces; ++place) {
      gallons[place] = bus->fuel.Capacity(static_cast<tBoatPlace>(place));
    }
    bus->isLayoutReceived = false;  // so that the unit keeps asking
  }
  List(kLayout).SetSelection(std::min(layout.code, tVesselLayout::kCodes));
  ListTanks(List(kTank).GetSelection());
}

void tN2kBusConfigPage::ListTanks(int selected) {
  List(kTank).Clear();
  OfferPlaces(kTank, layout.Tanks());
  if (layout.Tanks() == 0) List(kTank).AddItem(Tr("No network devices..."));
  List(kTank).SetSelection(std::clamp(selected, 0, List(kTank).GetCount() - 1));
  ShowTankSize();
}

void tN2kBusConfigPage::ShowTankSize() {
  const tMeasure unit = kUnitSettings.Load().Volume();
  SetText(kVolumeUnit, Tr(unit.name));
  auto& size = Control<tNumberEntry>(kTankSize);
  size.SetFloat(ChosenTank() ? unit.Shown(gallons[*ChosenTank()]) : 0);
  shownSize = size.GetFloat();
}

void tN2kBusConfigPage::OnControlChanged(int id) {
  if (id == kTank) ShowTankSize();
  if (id != kLayout || List(kLayout).GetSelection() == layout.code) return;
  SetEdited(true);
  layout.code = List(kLayout).GetSelection();
  ListTanks(0);
}

void tN2kBusConfigPage::OnControlActivated(int id) {
  if (id == kSet) return AskToSetLayout();
  const double entered = Control<tNumberEntry>(id).GetFloat();
  if (id == kTankSize) {
    if (entered == shownSize) return;
    SetEdited(true);
    shownSize = entered;
    if (ChosenTank()) gallons[*ChosenTank()] = kUnitSettings.Load().Volume().Stored(entered);
    return;
  }
  AskToChange([=] {
    const auto& record = id == kOwnDevice ? kDeviceInstance : kSystemInstance;
    record.Save({static_cast<std::uint8_t>(entered)});
    record.Commit();
  });
}

bool tN2kBusConfigPage::HasSizes() const {
  bool hasSizes = layout.Tanks() > 0;
  for (int tank = 0; tank < layout.Tanks(); ++tank) {
    hasSizes &= gallons[*PlaceOfInstance(tank, layout.Tanks())] > 0;
  }
  return hasSizes;
}

tString tN2kBusConfigPage::Complaint() const {
  return isEdited && !HasSizes() ? Tr("Tank Size must be greater than zero.") : tString();
}

void tN2kBusConfigPage::AskToSetLayout() {
  if (!HasSizes()) return ShowWarning(*this, Tr("Tank Size must be greater than zero."));
  Ask(
      Tr("Are you sure you wish to change the bus configuration?"), [this] { SendLayout(); },
      [this] { SetEdited(false); });
}

void tN2kBusConfigPage::SendLayout() {
  const auto bus = BusData();
  SetEdited(false);
  bus->fuel.SetLayout(layout);
  for (int place = 0; place < kBoatPlaces; ++place) {
    bus->fuel.SetCapacity(static_cast<tBoatPlace>(place), gallons[place]);
  }
  N2kSendVesselLayout();
}

void tN2kBusConfigPage::OnItemChosen(int id) {
  if (rows.empty()) return;
  OpenPopup(MakeDeviceConfigScreen({.key = kDeviceConfigDialog,
                                    .data = {rows[Control<tListBox>(id).Selection()], {}},
                                    .container = tRef<tWindow>(this)}));
}

}  // namespace

tRef<tWindow> MakeBusSetupPage(const tWindowOrder& order) {
  return MakeRef<tN2kBusConfigPage>(order);
}
