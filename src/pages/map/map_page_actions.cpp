#include "core/text/translate.h"
#include "dialogs/nav/common/boxes.h"
#include "dialogs/nav/map_dialogs.h"
#include "map/database/road_names.h"
#include "nav/gps/gps.h"
#include "nav/map_search.h"
#include "pages/map/map_page.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"

namespace {

using enum tMapMode;

/** Offered first for the next icon, on any map. Only the shell's task comes here. */
int gLastIconSymbol = tWaypoint::kDefaultSymbol;

/** The unit asks this by itself, and somebody may have gone overboard just then: WPT is for the map. */
class tCursorStillUpBox : public tMessageBox {
 public:
  using tMessageBox::tMessageBox;

  void OnWpt(bool pressed) override {
    if (pressed) return;
    Close();
    Parent()->OnWpt(false);
  }
};

}  // namespace

void tMapPage::HandleKey(int code) {
  const bool isKey = code >= kUpKey && code <= kLastKey;
  if (isKey) popupSinceMs.reset();
  if (isKey && code != kExitKey && code != KeyUp(kExitKey)) firstExitMs.reset();
  tWindow::HandleKey(code);
  if (isKey) TellShownMap();
}

void tMapPage::ShowStoreError(tStoreResult result) {
  const tDataStorageProxy store;
  if (result == kRefused && store->GetWaypointCount() < store->GetWaypointLimit()) return Beep();
  CheckStored(*this, result, tStoredItem::Waypoint);
}

// ---- MENU and PAGES

void tMapPage::OnMenu(bool pressed) {
  MenuServer().SetMenuHint(Tr(TraitsOf(state.mode).menuHint));
  tWindow::OnMenu(pressed);
}

void tMapPage::OnPages(bool pressed) {
  if (!HoldsUser()) return tWindow::OnPages(pressed);
  if (!pressed) BeepOnce();
}

// ---- ENT

void tMapPage::OnEnt(bool pressed) {
  if (pressed) return;
  switch (state.mode) {
    case InitialiseGps:
      GPS().InitializeReceiver({tLatLon(state.cursor), 0, tDateTime(GPS().Utc()), true});
      return LeaveMode();
    case DeleteIcons:
      return DeleteIcon();
    case FindDistance:
      state.origin = targets.PlaceToTake(state.cursor);
      state.originPicked = true;
      SaveState();
      WantTexts();
      return RequestRedraw();
    case PlanRoute:
      return AddRoutePoint();
    case ViewRoute:
      return Beep();
    case tMapMode::SelectPosition:
      return SelectPosition();
    default:
      return ChooseIcon();
  }
}

void tMapPage::ChooseIcon() {
  const tMercatorPoint place = state.cursorActive ? state.cursor : boat.place;
  const auto add = [page = tRef<tMapPage>(this), place](int symbol) {
    gLastIconSymbol = symbol;
    int position = 0;
    const tStoreResult result = tDataStorageProxy()->AddIcon({place, symbol}, position);
    result == kStored ? System().PostEvent(kUserDataEvent) : page->ShowStoreError(result);
  };
  OpenDialog(*this, kSymbolPickerDialog, tSymbolChoice{gLastIconSymbol, add});
}

void tMapPage::DeleteIcon() {
  if (!targets.icon) return ShowNote(*this, Tr("No icon found to delete."), kReadingMs);
  tDataStorageProxy()->DeleteIcon(targets.icon->position);
  targets.Clear();  // the next icon has its position now
  System().PostEvent(kUserDataEvent);
}

void tMapPage::AddRoutePoint() {
  const tStoreResult result = AddRoutePointAtCursor(state, targets);
  if (result == kRouteFull) LeaveMode();
  if (result != kStored) return ShowStoreError(result);

  // Into the picture that is shown, until the next one has them.
  const tRouteGap filled = gap;
  ++state.insertPosition;
  gap = tRouteGap(state);
  tViewTransform flat = Frame().view;
  flat.perspective = false;
  tCanvas old;
  old.Attach(picture.Surface());
  filled.DrawLegs(old, {flat, {}, {}}, gap.Before().value_or(state.cursor));

  SaveState();
  MapSearch().MarkDestination();
  Redraw(false);
  WantTexts();
  ShowNote(*this, Tr("Waypoint Added"), kGlanceMs);
}

void tMapPage::SelectPosition() {
  tMapViewState first = kMapViewState.Load(0);
  first.mode = Normal;
  first.selected = state.cursor;
  kMapViewState.Save(first, 0);
  state.selected = state.cursor;
  System().PostEvent(kMapViewEvent);
  state.mode = Normal;  // the screen that asked leads on from here
  LeaveMode();
}

// ---- EXIT

void tMapPage::OnExit(bool pressed) {
  if (pressed) return;
  if (state.mode != Normal) return LeaveMode();
  ToggleCursor();
  SaveState();
  RequestRedraw();
}

void tMapPage::ToggleCursor() {
  speedometer.reset();
  if (state.cursorActive) return TakeCursorDown();
  if (state.cursor == tMercatorPoint()) {
    BeepOnce();
  } else {
    RaiseCursor();
    CentreOnCursor();
  }
  CountExit();
}

void tMapPage::CountExit() {
  constexpr int kDoublePressMs = 1000;
  if (!layout.IsFullScreen()) return;
  if (!firstExitMs || NowMs() - *firstExitMs > kDoublePressMs) {
    firstExitMs = NowMs();
    return;
  }
  firstExitMs.reset();
  speedometer.emplace();
}

void tMapPage::LeaveMode() {
  const tMapModeTraits left = TraitsOf(state.mode);
  state.LeaveMode();
  cursorRaisedMs = NowMs();
  MenuServer().SetMenuHint({});
  SaveState();
  OnDataChanged();
  RequestRedraw();

  tGroupManagerProxy shell;
  if (left.lender != tMapModeTraits::User)
    shell.SelectModeGroup(state.returnMode, state.returnGroup);
  if (!left.IsBorrowed()) return;
  shell.SetPopupsInputEnabled(true);
  shell.NotifyDisplaySettingsChanged();
  MapSearch().MarkDestination();
}

void tMapPage::AskAboutCursor() {
  constexpr int kForgottenMs = 300000;
  if (hasAskedAboutCursor || !state.cursorActive || state.mode != Normal || !boat.hasFix) return;
  if (NowMs() - cursorRaisedMs <= kForgottenMs) return;
  if (!IsInFront()) return;
  hasAskedAboutCursor = true;
  const auto lower = [this](int answer) {
    if (answer != 1 || !state.cursorActive || state.mode != Normal) return;
    OnExit(false);
    ShowNote(*this, Tr("You can press the exit key to take down the cursor."), kReadingMs);
  };
  OpenPopup<tCursorStillUpBox>(
      tRef<tWindow>(this),
      tNotice{
          .title = Tr("Question"),
          .text = Tr("The cursor is still up so you are not seeing your present position. Would "
                     "you like to see your present position?"),
          .icon = kQuestionIcon,
          .buttons = {Tr("Yes"), Tr("No")},
          .onAnswer = lower});
}

// ---- WPT

void tMapPage::OnWpt(bool pressed) {
  if (pressed || (targets.IsAnyFound() && OpenInformation())) return;
  tWindow::OnWpt(pressed);
}

bool tMapPage::OpenInformation() {
  using enum tMapObjectKind;
  const auto open = [this](const tWindowKey& key, auto subject) {
    OpenDialog(*this, key, std::move(subject));
    return true;
  };
  if (targets.waypoint) {
    return open(kWaypointInfoDialog, tPlaceToShow{targets.waypoint->id, {}, HoldsUser()});
  }
  if (targets.radarTarget) return open(kRadarTargetDialog, targets.radarTarget->label);
  if (targets.trail) return !HoldsUser() && open(kEditTrailDialog, tTrailToShow{targets.trail->id});

  const tMapFeature& feature = *targets.feature;
  if (feature.kind == Point) {
    // The search knows more of it than the picture did.
    const auto found = CursorSearch().FindMapObject(*feature.place, InOneLine(feature.name));
    return open(kWaypointInfoDialog,
                tPlaceToShow{kNoItem, found ? found : feature.object, HoldsUser()});
  }
  if (HoldsUser()) return false;
  if (feature.kind == Exit && feature.exit) {
    return open(kExitInfoDialog, tExitToShow{feature.exit->details});
  }
  const std::pair<tMapObjectKind, tWindowKey> screens[] = {{TideStation, kTideStationDialog},
                                                           {CurrentStation, kCurrentStationDialog},
                                                           {ChartPort, kPortInfoDialog},
                                                           {ChartList, kObjectInfoDialog}};
  for (const auto& [kind, key] : screens) {
    if (feature.kind == kind) return open(key, tObjectToShow{feature.object});
  }
  return false;
}
