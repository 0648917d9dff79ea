#include "dialogs/nav/waypoints/edit_waypoint_screen.h"

#include "core/geo/rounding.h"
#include "core/unit_settings.h"
#include "dialogs/nav/common/boxes.h"
#include "dialogs/nav/common/new_waypoint.h"
#include "dialogs/nav/common/position_entries.h"
#include "dialogs/nav/common/show_on_map.h"
#include "dialogs/nav/common/waypoint_info.h"
#include "dialogs/nav/finds/user_waypoints.h"
#include "dialogs/nav/map_dialogs.h"
#include "graphics/colours.h"
#include "nav/change_waypoint.h"
#include "nav/gps/gps.h"
#include "ui/shell/modes/default_pages.h"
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
        opened(start ? *start : NewWaypoint({})),
        symbol(opened.symbol),
        hasPosition(start.has_value()),
        choice(choice) {
    events = {kMapViewEvent, kUserDataEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    auto& name = Control<tNameEntry>(kName);
    name.SetFormat(kLongestName);
    name.SetText(opened.name);
    shownName = name.GetText();
    position.Show(hasPosition ? std::optional(tLatLon(opened.position)) : std::nullopt);

    auto& altitude = Control<tNumberEntry>(kAltitude);
    auto& depth = Control<tNumberEntry>(kDepth);
    altitude.SetFormat(-kLargestNumber, kLargestNumber, 0, true);
    depth.SetFormat(0, kLargestNumber, 2);
    if (opened.altitude == tWaypoint::kNoAltitude) {
      altitude.ShowInstead({});
    } else {
      altitude.SetValue(RoundToInt32(units.Altitude().Shown(opened.altitude)));
      shownAltitude = altitude.GetValue();
    }
    if (opened.depth < 0 || opened.depth >= tWaypoint::kNoDepth) {
      depth.ShowInstead({});
    } else {
      depth.SetFloat(units.Depth().Shown(opened.depth));
      shownDepth = depth.GetFloat();
    }
    Control(kMove).SetEnabled(ShowsGpsFeatures() && !IsMapBorrowed());
  }

  /** A waypoint that has been deleted takes its screen along, once the map is back. */
  void OnDataChanged() override {
    if (isGone && !IsMapBorrowed()) Discard();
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
    if (IsClosing()) return;
    if (event == kUserDataEvent) {
      // Its number may soon be another's.
      isGone |= id != kNoItem && !tDataStorageProxy()->GetWaypoint(id);
      return OnDataChanged();
    }
    if (!isOnMap) return;
    Discard();
    if (!choice.IsPicker()) CloseDialogChain();
    ReturnFromMap();
    const bool isNew = id == kNoItem;
    if (Store(kMapViewState.Load().selected) && isNew && choice.IsPicker()) OpenInfo();
  }

  tString Complaint() const override { return position.Complaint(); }

  void TakeEntries() override {
    const bool isNew = id == kNoItem;
    if (Store(tMercatorPoint(*position.Read())) && isNew) OpenInfo();
  }

  void Draw() override {
    Paint();
    const tRect preview = tRect::At({Place().left + 101, Place().top + 260}, {37, 37});
    Canvas().SetLogicalColor(kSlotFill, kColourPage);
    Canvas().DrawBox(preview, kBoxSunken);
    Canvas().SetLogicalColor(kSlotFill, kColourWindow);
    Canvas().DrawIcon(preview.left + 6, preview.top + 6, ShownSymbol(symbol));
    DrawControls();
  }

 private:
  void OpenInfo() { OpenWaypointInfo(*this, {.waypoint = id, .choice = choice}); }

  void ChooseSymbol() {
    const auto take = [this](int chosen) {
      symbol = static_cast<std::uint16_t>(chosen);
      kLastSymbol.Save({chosen});
    };
    OpenDialog(*this, kSymbolPickerDialog, tSymbolChoice{symbol, take});
  }

  void MoveOnMap() {
    isOnMap = true;
    const auto typed = position.Read();
    BorrowMap({tMapMode::SelectPosition,
               typed ? std::optional(tMercatorPoint(*typed)) : std::nullopt,
               kWidestRangeForMoving});
  }

  /** What the user has changed, and nothing else: a vessel that calls may have moved meanwhile. Entries
   *  show rounded values. */
  tWaypoint Edited(const tWaypoint& stored, const tMercatorPoint& place) const {
    tWaypoint edited = stored;
    if (place != opened.position) edited.position = place;
    const auto& altitude = Control<tNumberEntry>(kAltitude);
    const auto& depth = Control<tNumberEntry>(kDepth);
    if (altitude.HasNumber() && altitude.GetValue() != shownAltitude) {
      edited.altitude = RoundToInt32(units.Altitude().Stored(altitude.GetValue()));
    }
    if (depth.HasNumber() && depth.GetFloat() != shownDepth) {
      edited.depth =
          std::min(static_cast<float>(units.Depth().Stored(depth.GetFloat())), tWaypoint::kNoDepth);
    }
    if (edited != stored) edited.time = GPS().Utc();
    if (symbol != opened.symbol) edited.symbol = symbol;
    const tString name = Control<tNameEntry>(kName).GetText();
    if (name != shownName) edited.name = name;
    return edited;
  }

  /** Under the name that it was offered, unless another has taken that meanwhile. */
  bool StoreNew(const tMercatorPoint& place) {
    tWaypoint draft = opened;
    if (place != opened.position) {  // where nobody has measured them
      draft.altitude = tWaypoint::kNoAltitude;
      draft.depth = tWaypoint::kNoDepth;
    }
    tWaypoint added = Edited(draft, place);
    const auto isNamesake = [&](int, const tWaypoint& other) { return other.name == opened.name; };
    if (added.name == opened.name && FindUserWaypoint(isNamesake) != kNoItem) {
      added.name = tDataStorageProxy()->GetDefaultWaypointName();
    }
    id = AddUserWaypoint(*this, added);
    return id != kNoItem;
  }

  bool Store(const tMercatorPoint& place) {
    if (id == kNoItem) return StoreNew(place);
    const auto stored = tDataStorageProxy()->GetWaypoint(id);
    if (isGone || !stored) return false;
    const tWaypoint edited = Edited(*stored, place);
    if (edited == *stored) return true;
    if (!CheckStored(*this, ChangeWaypoint(id, edited), tStoredItem::Waypoint)) return false;
    System().PostEvent(kUserDataEvent);
    return true;
  }

  int id;
  const tWaypoint opened;
  std::uint16_t symbol;
  const bool hasPosition;
  const tCategoryChoice choice;
  const tUnitSettings units = kUnitSettings.Load();
  tPositionEntries position{*this, {kPosition1, kPosition2, kPosition3}, kHemisphere};
  tString shownName;
  std::optional<int> shownAltitude;
  std::optional<double> shownDepth;
  bool isOnMap = false;
  bool isGone = false;
};

}  // namespace

void EditWaypoint(tWindow& parent, int waypoint, const tCategoryChoice& choice) {
  if (const auto stored = tDataStorageProxy()->GetWaypoint(waypoint)) {
    OpenPopup<tEditWaypointScreen>(parent, waypoint, stored, choice);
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
