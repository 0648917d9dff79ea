#include "pages/map/map_page.h"

#include <mutex>

#include "host/clock.h"
#include "map/database/map_draw_job.h"
#include "map/plotter/shown_map.h"
#include "nav/gps/gps.h"
#include "nav/map_search.h"
#include "services/plotjobs/draw_job_tracker.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/toolkit/menu_item_names.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_calculation.h"
#include "ui/toolkit/window_names.h"

tMapPage::tMapPage(const tWindowOrder& order)
    : tWindow(order), window(order.key == kMapPage ? 0 : 1), picture(window) {
  events = {kBlinkEvent,         kNavigationEvent,     kPlotPartEvent,
            kPlotDoneEvent,      kPlotIdleEvent,       kUserDataEvent,
            kMapContentEvent,    kObjectAtCursorEvent, kWaypointAtCursorEvent,
            kTrailAtCursorEvent, kIconAtCursorEvent,   kTargetAtCursorEvent,
            kSelectedItemEvent};
}

std::int64_t tMapPage::NowMs() { return host::TheClock().Milliseconds(); }

// ---- coming and going

void tMapPage::Open() {
  DrawJobs().Hold();
  tWindowCalculation::Join(tRef<tWindow>(this));
  const tMapMode mode = kMapViewState.Load(window).mode;
  if (mode == tMapMode::PlanRoute || mode == tMapMode::ViewRoute) MapSearch().MarkDestination();
}

void tMapPage::OnHide() {
  LeaveShownMap(window);
  if (HoldsUser()) MenuServer().SetMenuHint({});
  picture.End();
  targets.Clear();
  DrawJobs().Release();
}

void tMapPage::OnDataChanged() {
  ReloadSettings();
  if (state.mode != tMapMode::Normal) speedometer.reset();
  boxes.Reload();
  popupSinceMs.reset();
  ReadGap();
  ReadBoat();
  UpdateRotation();
  LayOut();
  if (state.mode != tMapMode::Normal && !state.cursorActive) {
    if (!IsMapAvailable()) return LeaveMode();
    ActivateCursor();
  }
  SaveState();
  TellShownMap();
}

void tMapPage::ReadGap() {
  const bool isPlanning = state.mode == tMapMode::PlanRoute;
  if (isPlanning) state.insertPosition = gap.Index().value_or(state.insertPosition);
  gap = isPlanning ? tRouteGap(state) : tRouteGap();
}

void tMapPage::ReloadSettings() {
  // While the user works with the cursor, only a screen that borrows the map takes it from him.
  const tMapViewState stored = kMapViewState.Load(window);
  if (!state.cursorActive || stored.mode != state.mode) {
    state = stored;
    cursorRaisedMs = NowMs();
  }
  state.originPicked = stored.originPicked;  // measures from the boat when it is chosen again
  options = LoadMapOptions(window);
  layers = kMapLayers.Load(window);
  showsCharts = kMapData.Load(window).source == kVectorCharts;
  wording = tMapWording::Load();
}

void tMapPage::SaveState() {
  tMapViewState kept = state;
  // What auto zoom has chosen is not the user's range.
  if (ZoomsByItself()) kept.range = kMapViewState.Load(window).range;
  kMapViewState.Save(kept, window);
}

void tMapPage::LayOut() {
  layout = tMapLayout(tMapSeat::At(Place()), state.mode, boat.isSimulated);
  SetTitle(layout.title);
  statusBar.isTooNarrow = false;
  picture.Begin(layout.AreaSize());
  SetScale(tZoom::Keep);
  Redraw(true);
  if (state.cursorActive && IsMapAvailable()) KeepCursorInView();
  WantTexts();
}

void tMapPage::TellShownMap() const {
  if (!tMapSeat::At(Place()).isSelected) return;
  SetShownMap({window, state.cursorActive, state.cursor});
}

void tMapPage::BuildPageMenu() {
  struct {
    int item, order;
    bool isOffered = true;
  } const entries[] = {
      {kGoToCursorItem, 99},
      {kFindDistanceItem, 101},
      {kRecentFindsItem, 102},
      {kFindStreetsItem, 103, MapSearch().HasStreets()},
      {kFindAddressItem, 104, MapsHaveAddresses()},
      {kHighwayExitsItem, 105, CursorSearch().HasExits()},
      {kMapOrientationItem, 109},
      {kAutoZoomItem, 110},
      {kViewDestinationItem, 112, window == 1},
      {kMapDataItem, 310},
      {kMapCategoriesDrawnItem, 311},
      {kDeleteMyIconsItem, 312},
  };
  for (const auto& entry : entries) {
    if (entry.isOffered) Shell().AddPageMenuItem({kMenuItemWindow, entry.item}, entry.order);
  }
  constexpr int kOverlayDataOrder = 114;
  boxes.AddToPageMenu(kOverlayDataOrder);
  TellShownMap();
}

// ---- events

void tMapPage::OnTimer(int event) {
  switch (event) {
    case kTimerEvent:
      return RequestRedraw();
    case kBlinkEvent:
      return OnSecond();
    case kNavigationEvent:
      return OnPosition();
    case kPlotPartEvent:
      return picture.OnPart();
    case kPlotDoneEvent:
      return OnPlotDone();
    case kPlotIdleEvent:
      picture.OnIdle();
      if (picture.IsWanted()) RequestPlot();
      return;
    case kUserDataEvent:
      ReadGap();
      if (state.mode == tMapMode::PlanRoute) SaveState();  // a find goes on from there
      return Redraw(false);
    case kSelectedItemEvent:
      if (ShownMap().window == window && targets.IsAnyFound()) OpenInformation();
      return;
    case kMapContentEvent:
      SetScale(tZoom::Keep);  // charts have ranges of their own
      return Redraw(false);
    default:
      if (targets.OnEvent(event)) WantTexts();
  }
}

void tMapPage::ReadBoat() {
  boat = tBoat::Now();
  if (state.cursorActive) return;
  state.centre = options.viewDestination ? boat.destination.value_or(boat.place) : boat.place;
}

void tMapPage::OnPosition() {
  const bool wasSimulated = boat.isSimulated;
  ReadBoat();
  if (!state.cursorActive) UpdateRotation();
  if (boat.isSimulated != wasSimulated) return LayOut();
  picture.FollowBoat(boat);
  WantTexts();
  if (state.cursorActive) return;
  SetScale(tZoom::Keep);
  RequestPlot();
}

void tMapPage::OnSecond() {
  constexpr int kStaleMs = 300000, kStaleDistancesMs = 10000, kStaleWithRadarMs = 2000;
  if (autoZoomAgainMs && NowMs() > *autoZoomAgainMs && !state.cursorActive) {
    autoZoomAgainMs.reset();
    return Redraw(false);
  }
  const int staleMs = RadarOnMap().IsOverlayOn()           ? kStaleWithRadarMs
                      : layers.distances && boat.knots > 0 ? kStaleDistancesMs
                                                           : kStaleMs;
  if (picture.IsAwaited() || picture.AgeMs() <= staleMs) return;
  picture.Outdate();
  RequestPlot();
}

void tMapPage::OnPlotDone() {
  if (!picture.OnDone()) return;
  picture.FollowBoat(boat);
  if (state.cursorActive) OnCursorMoved();
}

// ---- texts

void tMapPage::WantTexts() {
  if (!state.cursorActive && !layout.hasStatusBar) return;
  wantsTexts = true;
  tWindowCalculation::Wake();
}

bool tMapPage::Calculate() {
  std::unique_lock lock(Mutex());
  if (!std::exchange(wantsTexts, false)) return false;
  const tMapWording words = wording;
  const bool hasCursor = state.cursorActive;
  const tLatLon place = hasCursor ? tLatLon(state.cursor) : boat.position;
  const tLatLon to(targets.PlaceToTell(state.cursor));
  const bool hasOrigin = state.mode == tMapMode::FindDistance && state.originPicked;
  const auto origin = hasOrigin ? state.origin : gap.Before();
  const auto runPoint = targets.runPoint;
  const tLatLon from = origin ? tLatLon(*origin) : boat.position;
  lock.unlock();

  const tString position = words.PositionText(place);
  tString way = hasCursor ? words.WayText(from, to, GPS().Utc()) : tString();
  if (hasCursor && runPoint) way += "\n" + words.RunText(*runPoint);

  lock.lock();
  if (position == statusBar.position && way == wayText) return false;
  statusBar.position = position;
  wayText = way;
  Shell().RequestRedraw(*this, hasCursor ? tRedraw::Soon : tRedraw::Lazy);
  return false;
}
