#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "dialogs/network/network_dialog.h"
#include "dialogs/network/screens.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/fuel_commands.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/number_entry.h"
#include "userdata/data_type.h"

namespace {

using enum tControlKind;

// clang-format off
enum {
  kTank, kFuelAdded, kAddFuel, kFillTank, kEngine, kResetCalibration, kResetTrip, kResetSeason,
  kAddedUnit, kCapacityCaption, kCapacity, kConstantCaption,
  kConstants, kFixed = kConstants + kBoatPlaces
};
// clang-format on
constexpr int kSmall = 11;
constexpr tControlTemplate kControls[] = {
    {Title, kFixed, {}, "Fuel Management"},
    {GroupBox, kFixed + 1, {9, 30, 376, 166}, "Tank Operations"},
    {DropDownList, kTank, {18, 57, 175, 57}, "Tank Location"},
    {NumberEntry, kFuelAdded, {201, 57, 133, 57}, "Fuel Added"},
    {Label, kAddedUnit, {339, 89, 40, 25}},
    {Label, kCapacityCaption, {18, 122, 128, 19}, "Tank Capacity:", "", {}, 0, kSmall},
    {Label, kCapacity, {150, 122, 120, 19}, "", "", {}, 0, kSmall},
    {PushButton, kAddFuel, {18, 150, 175, 38}, "Add Fuel"},
    {PushButton, kFillTank, {201, 150, 175, 38}, "Fill Tank"},
    {GroupBox, kFixed + 2, {9, 201, 376, 244}, "Engine Operations"},
    {DropDownList, kEngine, {18, 228, 358, 56}, "Engine Select"},
    {Label, kConstantCaption, {18, 290, 150, 19}, "Calibration Const:", "", {}, 0, kSmall},
    {Label, kConstants, {171, 290, 67, 19}, "", "", {}, 0, kSmall},
    {Label, kConstants + 1, {240, 290, 67, 19}, "", "", {}, 0, kSmall},
    {Label, kConstants + 2, {309, 290, 67, 19}, "", "", {}, 0, kSmall},
    {PushButton, kResetCalibration, {18, 315, 358, 38}, "Reset Calibration"},
    {PushButton, kResetTrip, {18, 357, 358, 38}, "Reset Trip"},
    {PushButton, kResetSeason, {18, 399, 358, 38}, "Reset Seasonal"},
};

/** "1.25 (P)", or "--- (P)" while the sensor is silent. */
tString ConstantText(tBoatPlace engine) {
  const auto bus = BusData();
  const tN2kDevice* sensor = bus->fuel.FlowSensor(engine, bus->devices);
  const tDataValue* constant = sensor ? AnyReading(*sensor, kKValueData) : nullptr;
  return (constant ? FormatDoubleFitted(constant->value, 4, 2) : "---") + PlaceMark(engine);
}

/** It only counts what engines say they burn, so there is nothing to calibrate. */
bool IsCountedByStorageModule(tBoatPlace place) {
  const auto bus = BusData();
  const tN2kDevice* sensor = bus->fuel.FlowSensor(place, bus->devices);
  return sensor && sensor->ident.devicetype == kStorageDevice;
}

class tFuelManagementWindow : public tNetworkDialog {
 public:
  explicit tFuelManagementWindow(const tWindowOrder& order) : tNetworkDialog(order, {393, 453}) {
    events.push_back(kBlinkEvent);  // constants change without news
  }

  void BuildControls() override { CreateControls(kControls); }
  void Open() override { PrepareVolume(kFuelAdded, 2); }
  void OnControlChanged(int id) override {
    if (id == kTank) ShowCapacity();
  }
  void OnControlActivated(int id) override;
  /** EXIT takes what was entered, like everywhere. */
  void TakeEntries() override {
    if (Gallons() > 0) OnControlActivated(kAddFuel);
  }

 private:
  void Update() override;
  void ListPlaces();
  void ShowCapacity();

  void AddFuel();
  void FillTank();
  void FillTankToCalibrate(const std::function<void()>& fillOnly);
  void Reset(int button);
  /** Fuel that the sensors have been told of is not to be told again. */
  void Refuel(tBoatPlace place, tRefuelling how) {
    const bool isHeard = N2kSendFuelCalibration(place, Gallons(), how);
    if (isHeard) Control<tNumberEntry>(kFuelAdded).SetValue(0);
    Check(isHeard);
  }
  /** Ignition off, most of them are silent: what was entered stays, for when they are back. */
  void Check(bool isHeard) {
    if (!isHeard) ShowWarning(*this, Tr("The device does not respond."));
  }

  tDropDownList& List(int id) const { return Control<tDropDownList>(id); }
  tBoatPlace Tank() const {
    return PlaceOfInstance(List(kTank).GetSelection(), layout.Tanks()).value_or(kCentrePlace);
  }
  /** Nothing for all of them. */
  std::optional<tBoatPlace> Engine() const {
    return PlaceOfInstance(List(kEngine).GetSelection() - 1, layout.Engines());
  }
  double Gallons() const {
    return kUnitSettings.Load().Volume().Stored(Control<tNumberEntry>(kFuelAdded).GetFloat());
  }

  tVesselLayout layout{-1};
};

void tFuelManagementWindow::Update() {
  const tVesselLayout now = BusData()->fuel.Layout();
  if (std::exchange(layout, now) != now) ListPlaces();
  ShowCapacity();
  for (int instance = 0; instance < kBoatPlaces; ++instance) {
    const auto engine = PlaceOfInstance(instance, layout.Engines());
    SetText(kConstants + instance, engine ? ConstantText(*engine) : tString());
  }
}

void tFuelManagementWindow::ListPlaces() {
  List(kTank).Clear();
  OfferPlaces(kTank, layout.Tanks());
  if (layout.Tanks() == 0) List(kTank).AddItem(Tr("No devices..."));
  List(kTank).SetSelection(0);
  SetEnabled({kFuelAdded, kAddedUnit, kCapacityCaption, kCapacity, kAddFuel, kFillTank},
             layout.Tanks() > 0);

  List(kEngine).Clear();
  List(kEngine).AddItem(Tr("All Engines"));
  OfferPlaces(kEngine, layout.Engines());
  List(kEngine).SetSelection(0);
  SetEnabled({kConstantCaption, kResetCalibration, kResetTrip, kResetSeason}, layout.Engines() > 0);
}

void tFuelManagementWindow::ShowCapacity() {
  const tMeasure unit = kUnitSettings.Load().Volume();
  const double gallons = BusData()->fuel.Capacity(Tank());
  SetText(kCapacity, FormatDoubleFitted(unit.Shown(gallons), 4, 1) + " " + Tr(unit.name));
  SetText(kAddedUnit, Tr(unit.name));
}

void tFuelManagementWindow::OnControlActivated(int id) {
  if (id == kFuelAdded) return;
  Ask(Tr("Are you sure you wish to %s?", {Control(id).GetLabel()}), [=, this] {
    if (id == kAddFuel) return AddFuel();
    id == kFillTank ? FillTank() : Reset(id);
  });
}

void tFuelManagementWindow::AddFuel() {
  if (Gallons() <= 0) return ShowWarning(*this, Tr("Fuel Added must be greater than 0.0."));
  Refuel(Tank(), tRefuelling::Added);
}

void tFuelManagementWindow::FillTank() {
  const auto fill = [this] { Refuel(Tank(), tRefuelling::FilledUp); };
  if (IsCountedByStorageModule(Tank())) return fill();
  Ask(
      Tr("Do you wish to re-calibrate the device?"), [=, this] { FillTankToCalibrate(fill); },
      fill);
}

void tFuelManagementWindow::FillTankToCalibrate(const std::function<void()>& fillOnly) {
  if (Gallons() <= 0) {
    return ShowWarning(*this, Tr("Fuel Added must be greater than 0.0 to calibrate the device."));
  }
  const auto calibrate = [this](tBoatPlace engine) {
    Refuel(engine, tRefuelling::FilledUpToCalibrate);
  };
  if (layout.Tanks() == layout.Engines()) return calibrate(Tank());
  // A single engine has one count for its two tanks, and nobody knows how much of that each of them gave.
  if (layout.Tanks() > 1) {
    return Ask(
        Tr("Have both tanks been filled, and is Fuel Added the total of both?"),
        [calibrate] { calibrate(kCentrePlace); }, fillOnly);
  }
  if (!Engine())
    return ShowWarning(*this, Tr("You must select a specific Engine before calibrating."));
  Ask(
      Tr("To calibrate the Fuel Rate in a Multiple Engine - Single Tank configuration, you must "
         "run the calibration process on each Engine separately.  Are you sure you wish to "
         "continue?"),
      [calibrate, engine = *Engine()] { calibrate(engine); },
      [this] {
        ShowWarning(*this, Tr("The Fill Tank process has been canceled.  Please try again."));
      });
}

void tFuelManagementWindow::Reset(int button) {
  bool isHeard = true;
  for (int instance = 0; instance < layout.Engines(); ++instance) {
    const tBoatPlace engine = *PlaceOfInstance(instance, layout.Engines());
    if (Engine().value_or(engine) != engine) continue;
    isHeard &= button == kResetCalibration ? N2kResetFuelTotal(engine)
                                           : N2kResetFuelUsed(engine, button == kResetSeason);
  }
  Check(isHeard);
}

}  // namespace

tRef<tWindow> MakeFuelManagementScreen(const tWindowOrder& order) {
  return MakeRef<tFuelManagementWindow>(order);
}
