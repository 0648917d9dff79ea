#include <array>
#include <optional>

#include "core/geo/rounding.h"
#include "core/text/translate.h"
#include "dialogs/nav/common/category_choice.h"
#include "dialogs/nav/common/position_entries.h"
#include "dialogs/setup/gps/gps_dialogs.h"
#include "dialogs/setup/gps/shown_motion.h"
#include "dialogs/setup/settings_dialog.h"
#include "kernel/host/device_model.h"
#include "nav/gps/gps.h"
#include "nav/navigation/navigation.h"
#include "nav/present.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/page_container.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/settings/nav_destination.h"

namespace {

using enum tControlKind;

// clang-format off
enum {
  kOn, kSteer, kTrack, kSpeed, kAltitude, kPickStart, kLine1, kLine2, kLine3, kHemisphere,
  kTitle, kTrackUnit, kSpeedUnit, kAltitudeUnit, kStartBox
};
constexpr const char* kPositionHelp = "Sets the simulated GPS position.";
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "GPS Simulator"},
    {CheckBox, kOn, {24, 40, 281, 25}, "GPS Simulator On", "Simulates a GPS position.",
     {.down = kSteer}},
    {PushButton, kSteer, {24, 80, 217, 33}, "Steer With Arrows",
     "Steer the simulated GPS position with the arrow keys."},
    {NumberEntry, kTrack, {24, 160, 161, 57}, "Track", "Sets the simulated GPS track."},
    {Label, kTrackUnit, {192, 192, 64, 25}},
    {NumberEntry, kSpeed, {24, 232, 161, 57}, "Speed", "Sets the simulated GPS speed."},
    {Label, kSpeedUnit, {192, 264, 64, 25}},
    {NumberEntry, kAltitude, {24, 304, 161, 57}, "Altitude", "Sets the simulated GPS altitude."},
    {Label, kAltitudeUnit, {192, 336, 64, 25}},
    {PushButton, kPickStart, {264, 80, 257, 33}, "Select Starting Waypoint",
     "Sets the simulated GPS position to a waypoint."},
    {GroupBox, kStartBox, {264, 128, 265, 329}, "Starting Position"},
    {CoordinateEntry, kLine1, {288, 160, 209, 57}, "", kPositionHelp, {}, 0},
    {CoordinateEntry, kLine2, {288, 232, 209, 57}, "", kPositionHelp, {}, 1},
    {CoordinateEntry, kLine3, {288, 304, 209, 57}, "", kPositionHelp, {}, 2},
    {DropDownList, kHemisphere, {288, 376, 209, 57}, "Hemisphere", kPositionHelp},
};
// clang-format on

/** A simulated boat neither leaves its anchor nor runs over somebody in the water. */
bool HasWayToFollow() {
  const tNavDestination destination = kNavDestination.Load();
  return destination.isActive && !destination.isAnchor && !destination.isManOverboard;
}

/** Nothing that the user enters counts before he leaves. */
class tGpsSimulatorScreen : public tSettingsDialog {
 public:
  explicit tGpsSimulatorScreen(const tWindowOrder& order)
      : tSettingsDialog(order, {537, 464}, kGpsSimulator.number) {
    events = {kNavigationEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    tGpsSimulator boat = kGpsSimulator.Load();
    const tPresent present = PresentNow();
    const tGpsFix& fix = present.nav.fix;
    boatPlace = fix.Position();
    const tUsersBoat users = kUsersBoat.Load();
    const tLatLon place = users.isWaiting ? users.position : boatPlace;
    boat.latitude = place.lat;
    boat.longitude = place.lon;
    // One that follows a route has long left the course that it was given.
    if (fix.valid && (!boat.simulating || present.hasLeg)) boat.course = fix.course;
    kGpsSimulator.Save(boat);

    const tUnitSettings& units = motion.units;
    ShowNumber(kTrack, 399, motion.Track(boat));
    ShowNumber(kSpeed, tShownMotion::kFastest, motion.Speed(boat));
    ShowNumber(kAltitude, 99999, RoundToInt32(units.Altitude().Shown(boat.altitude)));
    Control(kTrackUnit).SetLabel(motion.compass.Name());
    Control(kSpeedUnit).SetLabel(Tr(units.Speed().name));
    Control(kAltitudeUnit).SetLabel(Tr(units.Altitude().name));
    start.Show(place);
  }

  void OnTimer(int) override { OnDataChanged(); }

  /** Checked beside a recording, too. The user's own mark stays. */
  void OnDataChanged() override {
    if (!overruled) Control<tCheckBox>(kOn).SetChecked(GPS().Mover() != tBoatMover::Receiver);
  }

  /** Whoever enters something beside a recording wants to sail himself. */
  void OnControlChanged(int id) override {
    const tBoatMover mover = GPS().Mover();
    if (id == kOn || (IsOn() && mover != tBoatMover::User)) overruled = mover;
  }

  void OnControlActivated(int id) override {
    if (id == kSteer) Steer();
    if (id != kPickStart) return;
    OpenPlacePicker({.requester = tRef<tWindow>(this),
                     .label = Tr("Set As Start"),
                     .help = Tr("Sets the selected waypoint as the simulator starting point."),
                     .onChoosePlace = [this](const tChosenPlace& place) {
                       start.Show(tLatLon(place.position));
                       OnControlChanged(kLine1);
                     }});
  }

  tString Complaint() const override { return start.Complaint(); }

 private:
  bool IsOn() const { return Control<tCheckBox>(kOn).IsChecked(); }
  int Number(int id) const { return Control<tNumberEntry>(id).GetValue(); }
  bool HasNew(int id) const { return Number(id) != shown[id]; }

  void ShowNumber(int id, int highest, int value) {
    Control<tNumberEntry>(id).SetFormat(0, highest);
    Control<tNumberEntry>(id).SetValue(value);
    shown[id] = Number(id);
  }

  void TakeChoices() override {
    tGpsSimulator boat = kGpsSimulator.Load();
    const tLatLon place = *start.Read();
    const bool isPut = place != boatPlace;
    boat.latitude = place.lat;
    boat.longitude = place.lon;
    if (HasNew(kTrack)) {
      motion.SetTrack(boat, Number(kTrack));
      Navigation().SetLegSequencing(false);
    } else if ((isPut || !boat.simulating) && HasWayToFollow()) {
      Navigation().SetLegSequencing(true);
    }
    if (HasNew(kSpeed)) motion.SetSpeed(boat, Number(kSpeed));
    if (HasNew(kAltitude)) boat.altitude = motion.units.Altitude().Stored(Number(kAltitude));
    const bool isFirstWanted = overruled && IsOn() && !boat.simulating;
    if (overruled) boat.simulating = IsOn();
    const tBoatMover before = GPS().Mover();
    const tBoatMover next = IsOn() ? tBoatMover::User : tBoatMover::Receiver;
    kGpsSimulator.Save(boat);
    // A recording that was switched on after that has the boat first.
    if (overruled == before && next != before) GPS().LetMove(next);
    if (isFirstWanted || isPut) GPS().PutUsersBoat(place);
  }

  void Steer() {
    Control<tCheckBox>(kOn).SetChecked(true);
    OnControlChanged(kOn);
    Close();
    if (!IsClosing()) return;
    Shell().CloseAllMenus();
    Navigation().SetLegSequencing(false);
    Shell().CloseWindow(kSimulatorSteering);
    Shell().OpenWindow(kSimulatorSteering);
  }

  tPositionEntries start{*this, {kLine1, kLine2, kLine3}, kHemisphere};
  tShownMotion motion;
  std::optional<tBoatMover> overruled;  // who moved the boat when the user last had a say in that
  std::array<int, kAltitude + 1> shown = {};
  tLatLon boatPlace;  // when this was opened
};

class tSimulatorsScreen : public tPageContainer {
 public:
  using tPageContainer::tPageContainer;

  static tRef<tWindow> Make(const tWindowOrder& order) {
    const auto screen = MakeRef<tSimulatorsScreen>(order, tSize{});
    if (!screen) return nullptr;
    if (ModelHasGps()) screen->Add(order, kGpsSimulatorDialog);
    if (ModelHasSonar()) screen->Add(order, kSonarSimulatorDialog);
    screen->Add(order, kRadarSimulatorDialog);
    return screen;
  }

 private:
  void Add(tWindowOrder order, const tWindowKey& page) {
    order.key = page;
    order.container = tRef<tWindow>(this);
    AddPage(BuildWindow(order));
  }
};

}  // namespace

void AddGpsSimulatorScreens() {
  AddWindow<tGpsSimulatorScreen>(kGpsSimulatorDialog);
  AddWindow(kSimulatorsDialog, tSimulatorsScreen::Make);
}
