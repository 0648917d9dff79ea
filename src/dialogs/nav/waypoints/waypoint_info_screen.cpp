#include "dialogs/nav/waypoints/waypoint_info_screen.h"

#include "core/text/translate.h"
#include "dialogs/nav/common/show_on_map.h"
#include "dialogs/nav/common/waypoint_info.h"
#include "dialogs/nav/common/wpt_again.h"
#include "dialogs/nav/map_dialogs.h"
#include "dialogs/nav/waypoints/edit_waypoint_screen.h"
#include "dialogs/nav/waypoints/place_description.h"
#include "map/database/road_names.h"
#include "nav/navigator/navigator.h"
#include "nav/route_points.h"
#include "ui/shell/modes/default_pages.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/text_view.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/user_symbols.h"

namespace {

using enum tControlKind;
enum { kGoTo, kFind, kEdit, kDelete, kTitle, kText };

// clang-format off
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Waypoint Information"},
    {PushButton, kGoTo, {424, 32, 201, 33}, "Go To Waypoint", "Navigate to this waypoint.",
     {kGoTo, kFind, kText, kGoTo}},
    {PushButton, kFind, {424, 88, 201, 33}, "Find On Map", "Find this waypoint on the map.",
     {kGoTo, kEdit, kText, kFind}},
    {PushButton, kEdit, {424, 144, 201, 33}, "Edit Waypoint",
     "Edit this waypoint's name, position, or symbol.", {kFind, kDelete, kText, kEdit}},
    {PushButton, kDelete, {424, 200, 201, 33}, "Delete Waypoint",
     "Delete this waypoint from storage.", {kEdit, kDelete, kText, kDelete}},
    {TextView, kText, {8, 28, 393, 440}, "", "", {kText, kText, kText}, 1},
};
// clang-format on

tPlaceInfo InfoIn(const tWindowOrder& order) {
  const auto* onMap = std::any_cast<tPlaceToShow>(&order.subject);
  if (!onMap) return SubjectOf<tPlaceInfo>(order);
  return {.waypoint = onMap->waypoint,
          .object = onMap->object,
          .choice = {.active = !onMap->isForChoosing}};
}

class tWaypointInfoScreen : public tWindow {
 public:
  explicit tWaypointInfoScreen(const tWindowOrder& order)
      : tWindow(order, tSize{640, 480}), info(InfoIn(order)) {
    // The way there is told anew once a second, however often the receiver has a fix.
    events = {kUserDataEvent, kBlinkEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    if (info.choice.IsPicker()) {
      Control(kGoTo).SetLabel(info.choice.label);
      SetHelp(kGoTo, info.choice.help);
    }
    if (info.isRecent) {
      Control(kDelete).SetLabel(Tr("Remove"));
      SetHelp(kDelete, {});
    }
    const bool hasMap = ShowsGpsFeatures();
    Control(kGoTo).SetEnabled(info.choice.active && (hasMap || info.choice.IsPicker()));
    Control(kFind).SetEnabled(info.choice.active && hasMap);
  }

  void OnDataChanged() override {
    if (IsClosing()) return;
    auto& view = Control<tTextView>(kText);
    const int firstLine = view.FirstLine();
    tPlaceDescription text(view, compass);
    bool isUsers = false;
    if (const auto waypoint = Waypoint()) {
      text.Write(*waypoint, info.isRecent);
      place = {waypoint->name, waypoint->position};
      isUsers = waypoint->kind == tWaypointKind::User;
    } else if (const auto object = Object()) {
      text.Write(*object);
      place = info.place.value_or(tRecentFind{InOneLine(object->name), object->position});
    } else {
      return Close();
    }
    view.SetFirstLine(firstLine);
    Control(kEdit).SetEnabled(isUsers);
    Control(kDelete).SetEnabled(isUsers || info.isRecent);
  }

  void OnTimer(int) override { OnDataChanged(); }

  void OnControlActivated(int id) override {
    switch (id) {
      case kGoTo:
        if (!info.choice.IsPicker()) return GoThere();
        return AnswerChoice(*this, info.choice, {place.position, place.name, info.waypoint});
      case kFind:
        return ShowOnMap(*this, info.choice, place.position, info.object, info.waypoint);
      case kEdit:
        return EditWaypoint(*this, info.waypoint, info.choice);
      case kDelete:
        return AskFirst(*this, Question(), [this] { Delete(); });
    }
  }

 private:
  /** A place that nobody knows reads like an object whose map is gone. Of recent finds many are none:
   *  addresses, crossings, points of a list. */
  std::optional<tWaypoint> Waypoint() const {
    if (info.waypoint != kNoItem) return tDataStorageProxy()->GetWaypoint(info.waypoint);
    if (info.object || !info.place) return std::nullopt;
    tWaypoint unknown;
    unknown.position = info.place->position;
    unknown.name = info.place->name;
    unknown.symbol = kNoUserSymbol;
    unknown.kind = tWaypointKind::MapObject;
    return unknown;
  }

  std::optional<tMapObjectInfo> Object() const {
    const auto object = GetObjectInfo(info.object);
    const bool hasPosition =
        object && (object->kind == tMapObjectKind::Point || object->kind == tMapObjectKind::Exit);
    return hasPosition ? object : std::nullopt;
  }

  void GoThere() {
    info.closeCallers ? CloseDialogChain() : Close();
    if (info.waypoint != kNoItem) {
      Navigator().GoToWaypoint(info.waypoint);
    } else {
      Navigator().GoToMapObject(tLatLon(place.position), place.name);
    }
    Shell().NotifyDisplaySettingsChanged();
  }

  tString Question() const {
    if (info.isRecent) {
      return Tr("Are you sure you want to remove this recent destination?");
    }
    return tDataStorageProxy()->CountRoutesWithWaypoint(info.waypoint) > 0
               ? Tr("Waypoint exists in a route. Delete this waypoint?")
               : Tr("Delete this waypoint?");
  }

  void Delete() {
    Close();
    if (info.isRecent) {
      tRecentDestinations recent = kRecentDestinations.Load();
      if (info.place) recent.Remove(*info.place);
      recent.Remove(place);  // it may have been renamed here
      kRecentDestinations.Save(recent);
    } else {
      DeleteWaypointEverywhere(info.waypoint);
    }
    System().PostEvent(kUserDataEvent);
  }

  const tPlaceInfo info;
  tRecentFind place;
  tCompass compass;
};

}  // namespace

void AddWaypointInfoScreen() { AddWindow<tWptAgain<tWaypointInfoScreen>>(kWaypointInfoDialog); }
