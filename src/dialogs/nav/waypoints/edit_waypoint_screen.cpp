#include "dialogs/nav/waypoints/edit_waypoint_screen.h"

#include <cmath>

#include "core/geo/rounding.h"
#include "core/unit_settings.h"
#include "dialogs/nav/common/boxes.h"
#include "dialogs/nav/common/new_waypoint.h"
#include "dialogs/nav/common/position_entries.h"
#include "dialogs/nav/common/show_on_map.h"
#include "dialogs/nav/common/waypoint_info.h"
#include "dialogs/nav/map_dialogs.h"
#include "graphics/colours.h"
#include "nav/gps/gps.h"
#include "nav/navigator/navigator.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/choices.h"
#include "userdata/user_symbols.h"

namespace {

using enum tControlKind;
enum {
  kName,
  kPosition1,
  kAltitude,
  kPosition2,
  kPosition3,
  kHemisphere,
  kSymbol,
  kMove,
  kTitle,
  kDepth
};

constexpr const char* kPositionHelp = "Enter the position of the waypoint.";
// clang-format off
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Edit Waypoint"},
    {NameEntry, kName, {24, 32, 201, 57}, "Name", "Enter a name for the waypoint.",
     {kName, kAltitude, kName, kPosition1}},
    {NumberEntry, kAltitude, {24, 96, 201, 57}, "Altitude", "Enter altitude of waypoint.",
     {kName, kDepth, kAltitude, kPosition2}},
    {NumberEntry, kDepth, {24, 156, 201, 57}, "Depth", "", {kAltitude, kSymbol, kDepth, kPosition2}},
    {PushButton, kSymbol, {24, 220, 201, 33}, "Choose Symbol",
     "Choose a symbol to represent the waypoint on the map.", {kDepth, kSymbol, kSymbol}},
    {PushButton, kMove, {240, 28, 201, 33}, "Move on Map", "", {kMove, kPosition1, kName, kMove}},
    {CoordinateEntry, kPosition1, {248, 64, 185, 57}, "", kPositionHelp,
     {kMove, kPosition2, kName, kPosition1}, 0},
    {CoordinateEntry, kPosition2, {248, 128, 185, 57}, "", kPositionHelp,
     {kPosition1, kPosition3, kAltitude, kPosition2}, 1},
    {CoordinateEntry, kPosition3, {248, 188, 185, 57}, "", kPositionHelp,
     {kPosition2, kHemisphere, kSymbol, kPosition3}, 2},
    {DropDownList, kHemisphere, {248, 248, 185, 57}, "Hemisphere",
     "Select the hemisphere the waypoint is in.", {kPosition3, kHemisphere, kMove, kHemisphere}},
};
// clang-format on

constexpr int kLongestName = 40;
constexpr int kLargestNumber = 99999;
constexpr double kWidestRangeForMoving = 10000;

class tEditWaypointScreen : public tWindow {
 public:
  tEditWaypointScreen(tWindow& parent, int id, const std::optional<tWaypoint>& start,
                      const tCategoryChoice& choice)
      : tWindow(tRef<tWindow>(&parent), kEditWaypointDialog, tSize{457, 329}),
        id(id),
        waypoint(start ? *start : NewWaypoint({})),
        hasPosition(start.has_value()),
        choice(choice) {
    events = {kMapViewEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    auto& name = Control<tNameEntry>(kName);
    name.SetFormat(kLongestName);
    name.SetText(waypoint.name);
    position.Show(hasPosition ? std::optional(tLatLon(waypoint.position)) : std::nullopt);

    auto& altitude = Control<tNumberEntry>(kAltitude);
    auto& depth = Control<tNumberEntry>(kDepth);
    altitude.SetFormat(-kLargestNumber, kLargestNumber, 0, true);
    depth.SetFormat(0, kLargestNumber, 2);
    if (waypoint.altitude == tWaypoint::kNoAltitude) {
      altitude.ShowInstead({});
    } else {
      altitude.SetValue(TruncateToInt32(units.Altitude().Shown(waypoint.altitude)));
      shownAltitude = altitude.GetValue();
    }
    if (waypoint.depth < 0 || waypoint.depth >= tWaypoint::kNoDepth) {
      depth.ShowInstead({});
    } else {
      depth.SetFloat(units.Depth().Shown(waypoint.depth));
      shownDepth = depth.GetFloat();
    }
    Control(kMove).SetEnabled(!IsMapBorrowed());
  }

  /** The symbol lies under its button. */
  void OnDown(bool pressed) override {
    if (Focus() != kSymbol) return tWindow::OnDown(pressed);
    if (pressed) ChooseSymbol();
  }

  void OnControlActivated(int control) override {
    if (control == kSymbol) ChooseSymbol();
    if (control == kMove) MoveOnMap();
  }

  void OnTimer(int event) override {
    if (event != kMapViewEvent || !isOnMap || IsClosing()) return;
    Discard();
    CloseDialogChain();
    ReturnFromMap();
    Store(kMapViewState.Load().selected);
  }

  tString Complaint() const override { return position.Complaint(); }

  void TakeEntries() override {
    const tLatLon typed = *position.Read();
    const bool isNew = id == kNoItem;
    const bool isUnmoved = hasPosition && typed == tLatLon(waypoint.position);
    if (Store(isUnmoved ? waypoint.position : tMercatorPoint(typed)) && isNew) {
      OpenWaypointInfo(*this, {.waypoint = id, .choice = choice});
    }
  }

  void Draw() override {
    Paint();
    const tRect preview = tRect::At({Place().left + 101, Place().top + 260}, {37, 37});
    Canvas().SetLogicalColor(kSlotFill, kColourPage);
    Canvas().DrawBox(preview, kBoxSunken);
    Canvas().SetLogicalColor(kSlotFill, kColourWindow);
    Canvas().DrawIcon(preview.left + 6, preview.top + 6, ShownSymbol(waypoint.symbol));
    DrawControls();
  }

 private:
  void ChooseSymbol() {
    const auto take = [this](int symbol) {
      waypoint.symbol = static_cast<std::uint16_t>(symbol);
      kLastSymbol.Save({symbol});
    };
    OpenDialog(*this, kSymbolPickerDialog, tSymbolChoice{waypoint.symbol, take});
  }

  void MoveOnMap() {
    isOnMap = true;
    const auto typed = position.Read();
    BorrowMap({tMapMode::SelectPosition,
               typed ? std::optional(tMercatorPoint(*typed)) : std::nullopt,
               kWidestRangeForMoving});
  }

  /** Entries show rounded values: one that the user left alone keeps what is stored. */
  tWaypoint Edited(const tMercatorPoint& at) const {
    tWaypoint edited = waypoint;
    edited.position = at;
    const auto& altitude = Control<tNumberEntry>(kAltitude);
    const auto& depth = Control<tNumberEntry>(kDepth);
    if (altitude.HasNumber() && altitude.GetValue() != shownAltitude) {
      // Away from zero, so that it reads the same when it is shown again.
      const double feet = units.Altitude().Stored(altitude.GetValue());
      edited.altitude = TruncateToInt32(feet < 0 ? std::floor(feet) : std::ceil(feet));
    }
    if (depth.HasNumber() && depth.GetFloat() != shownDepth) {
      edited.depth =
          std::min(static_cast<float>(units.Depth().Stored(depth.GetFloat())), tWaypoint::kNoDepth);
    }
    if (edited != waypoint) edited.time = GPS().Utc();
    edited.name = Control<tNameEntry>(kName).GetText();
    return edited;
  }

  bool Store(const tMercatorPoint& at) {
    if (id == kNoItem) {
      id = AddUserWaypoint(*this, Edited(at));
      return id != kNoItem;
    }
    const tStoreResult result = tDataStorageProxy()->SetWaypoint(id, Edited(at));
    if (!CheckStored(*this, result, tStoredItem::Waypoint)) return false;
    Navigator().OnWaypointChanged(id);
    System().PostEvent(kUserDataEvent);
    return true;
  }

  int id;
  tWaypoint waypoint;
  const bool hasPosition;
  const tCategoryChoice choice;
  const tUnitSettings units = kUnitSettings.Load();
  tPositionEntries position{*this, {kPosition1, kPosition2, kPosition3}, kHemisphere};
  std::optional<int> shownAltitude;
  std::optional<double> shownDepth;
  bool isOnMap = false;
};

}  // namespace

void EditWaypoint(tWindow& parent, int waypoint) {
  if (const auto stored = tDataStorageProxy()->GetWaypoint(waypoint)) {
    OpenPopup<tEditWaypointScreen>(parent, waypoint, stored, tCategoryChoice());
  }
}

void EditNewWaypoint(tWindow& parent, const std::optional<tWaypoint>& draft,
                     const tCategoryChoice& choice) {
  const tDataStorageProxy store;
  if (store->GetWaypointCount() < store->GetWaypointLimit()) {
    OpenPopup<tEditWaypointScreen>(parent, kNoItem, draft, choice);
  } else {
    CheckStored(parent, kRefused, tStoredItem::Waypoint);
  }
}
