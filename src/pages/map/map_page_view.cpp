#include "core/lengths.h"
#include "core/text/translate.h"
#include "host/device_key.h"
#include "pages/map/map_page.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_manager.h"
#include "userdata/settings/choices.h"

// ---- what the map shows

tMapOrientation tMapPage::Orientation() const {
  return TraitsOf(state.mode).turns ? options.orientation : tMapOrientation::NorthUp;
}

void tMapPage::UpdateRotation() {
  using enum tMapOrientation;
  constexpr double kWidestTurnedMetres = 643738;  // 400 statute miles
  const bool turns =
      state.range <= kWidestTurnedMetres || options.compassOverlay || options.autoZoom;
  const tMapOrientation orientation = turns ? Orientation() : NorthUp;
  if (orientation == Fixed) return;
  rotation = orientation == TrackUp || orientation == Perspective ? boat.heading
             : orientation == CourseUp                            ? boat.legCourse
                                                                  : 0;
}

tMapScale tMapPage::ScaleAfter(tZoom zoom) const {
  tMapScale now = scale;
  now.rangeMetres = state.range;
  if (showsCharts && IsMapAvailable()) {
    const auto native = AskChartScale(now, zoom, state.centre, layout.area.Width(), wording.units);
    if (native) return *native;
  }
  return now.Stepped(zoom, state.centre, wording.units);
}

bool tMapPage::SetScale(tZoom zoom) {
  scale = ScaleAfter(zoom);
  statusBar.range = scale.Text(wording.units);
  statusBar.unit = Tr(scale.isChartNative ? "nm" : wording.units.Distance().name);
  statusBar.isChartScale = scale.isChartNative;
  return std::exchange(state.range, scale.rangeMetres) != scale.rangeMetres;
}

tMapAim tMapPage::Aim() const {
  const tSize area = layout.AreaSize();
  const bool followsBoat = !options.viewDestination && !state.cursorActive;
  tMapAim aim;
  aim.centre = state.centre;
  aim.anchor = {area.width / 2, area.height / 2};
  aim.worldWidth = scale.worldWidth;
  aim.rotation = rotation;
  aim.isPerspective = Orientation() == tMapOrientation::Perspective;
  aim.speed = followsBoat && boat.hasFix ? boat.MapMetresPerSecond() : 0;
  aim.course = boat.course;
  aim.isUrgent = state.cursorActive;
  aim.showsTrail = layers.trails && !layers.trailsOnPictures;
  if (aim.isPerspective) {
    constexpr int kRowsBehindBoat = 290;  // of the flat picture; the tilted one begins at 250
    aim.anchor.y = static_cast<std::int16_t>(std::max(area.height - kRowsBehindBoat, 0));
  } else if (Orientation() == tMapOrientation::TrackUp && !options.viewDestination &&
             (!state.cursorActive || isViewKept)) {
    aim.anchor.y = static_cast<std::int16_t>(area.height * 5 / 8);  // more of what lies ahead
  }
  return aim;
}

void tMapPage::RequestPlot() {
  plotsWhenSeen = ShownAs() == kCovered;
  if (plotsWhenSeen || !IsMapAvailable()) return;
  if (!picture.IsAwaited()) AutoZoom();
  picture.Request(Aim());
}

void tMapPage::Redraw(bool fromScratch) {
  fromScratch ? picture.Forget() : picture.Outdate();
  targets.Clear();
  RequestPlot();
}

bool tMapPage::ZoomsByItself() const {
  return options.autoZoom && wording.use != tPageLayoutSettings::kDirectionsOnly &&
         !state.cursorActive && boat.destination;
}

void tMapPage::AutoZoom() {
  constexpr double kClosestRange = 0.0999;  // in the user's unit
  constexpr int kMostSteps = 50;
  if (!ZoomsByItself() || autoZoomAgainMs) return;

  const tMercatorPoint kept = options.viewDestination ? boat.place : *boat.destination;
  const tSize area = layout.AreaSize();
  bool wentOut = false;
  for (int step = 0; step < kMostSteps; ++step) {
    const auto at = Aim().View(area, area, {}).WorldToScreenIfNear(kept);
    const tZoom zoom = at ? ZoomToKeepInView(*at, area) : tZoom::Out;
    if (zoom == tZoom::Keep) return;
    if (zoom == tZoom::In) {
      const double closer =
          wording.units.Distance().Shown(ScaleAfter(zoom).rangeMetres / kMetresPerNauticalMile);
      if (wentOut || closer < kClosestRange) return;
    }
    wentOut = zoom == tZoom::Out;
    if (!SetScale(zoom)) return;
  }
}

// ---- the cursor

void tMapPage::RaiseCursor() {
  state.cursorActive = true;
  cursorRaisedMs = NowMs();
  wayText.Clear();
}

void tMapPage::ActivateCursor() {
  RaiseCursor();
  isViewKept = true;
  state.cursor = state.centre;
  KeepCursorInView();
}

void tMapPage::TakeCursorDown() {
  state.cursorActive = false;
  wayText.Clear();
  ReadBoat();
  UpdateRotation();
  SetScale(tZoom::Keep);
  Redraw(false);
  WantTexts();
}

void tMapPage::CentreOnCursor(bool fromScratch) {
  state.cursor.y = std::clamp(state.cursor.y, -kLastMapY, kLastMapY);
  state.centre = state.cursor;
  isViewKept = false;
  const bool hasNewRange = SetScale(tZoom::Keep);
  Redraw(fromScratch || hasNewRange);
  const tMapAim aim = Aim();
  cursor.at = aim.anchor;
  aim.View(layout.AreaSize(), layout.AreaSize(), {}).FlatToPerspective(cursor.at);
  cursor.at += Frame().Corner();
  OnCursorMoved();
}

void tMapPage::KeepCursorInView() {
  const auto at = plotsWhenSeen ? std::nullopt : Frame().ToScreen(state.cursor);
  if (at) cursor.at = *at;
  !at || cursor.IsNearEdge(layout.area) ? CentreOnCursor() : OnCursorMoved();
}

void tMapPage::OnCursorMoved() {
  WantTexts();
  if (!picture.IsSettled()) return targets.Clear();  // searched when the picture is there
  const tMapFrame frame = Frame();
  targets.Search({window, state.cursor, frame.view, tScreenPoint() - frame.scroll}, state.mode);
}

// ---- keys

void tMapPage::RegisterKeyRepeat() {
  using enum tDeviceKey;
  for (const tDeviceKey key : {Up, Down, Left, Right, ZoomOut, ZoomIn}) {
    Shell().SetKeyRepeat(*this, static_cast<int>(key), key == ZoomOut || key == ZoomIn ? 200 : 50);
  }
  Shell().EnableKeyRepeat(*this, true);
}

bool tMapPage::IsMovingSplit() {
  return tWindowManager::IsResizing() && Shell().IsSplitPage(*this);
}

void tMapPage::OnUp(bool pressed) {
  IsMovingSplit() ? tWindow::OnUp(pressed) : OnArrowKey(tArrow::Up, pressed);
}
void tMapPage::OnDown(bool pressed) {
  IsMovingSplit() ? tWindow::OnDown(pressed) : OnArrowKey(tArrow::Down, pressed);
}
void tMapPage::OnLeft(bool pressed) {
  IsMovingSplit() ? tWindow::OnLeft(pressed) : OnArrowKey(tArrow::Left, pressed);
}
void tMapPage::OnRight(bool pressed) {
  IsMovingSplit() ? tWindow::OnRight(pressed) : OnArrowKey(tArrow::Right, pressed);
}

void tMapPage::OnArrowKey(tArrow arrow, bool pressed) {
  if (!pressed) return cursor.Release(arrow);
  if (!IsMapAvailable()) return BeepOnce();
  speedometer.reset();
  if (!state.cursorActive) ActivateCursor();
  tRect room = layout.area;
  if (!layout.title.IsEmpty()) room.top += tMapLayout::kTitleHeight;
  const bool isAtEdge = cursor.Move(arrow, room);
  state.cursor = Frame().ToWorld(cursor.at);
  isAtEdge ? CentreOnCursor() : OnCursorMoved();
  SaveState();
  RequestRedraw();
}

void tMapPage::OnZoomKey(tZoom zoom, bool pressed) {
  constexpr int kBeforeRepeatsMs = 1000, kAutoZoomPauseMs = 5000;
  if (!pressed) return zoomRepeatsMs.reset();
  if (speedometer) {
    const int highest = kSpeedometerScale.Load().highest;
    kSpeedometerScale.Save(
        {zoom == tZoom::In ? SmallerSpeedScale(highest) : LargerSpeedScale(highest)});
    return RequestRedraw();
  }
  if (!IsMapAvailable()) return BeepOnce();
  if (options.autoZoom) autoZoomAgainMs = NowMs() + kAutoZoomPauseMs;
  if (zoomRepeatsMs && NowMs() <= *zoomRepeatsMs) return;
  if (!zoomRepeatsMs) zoomRepeatsMs = NowMs() + kBeforeRepeatsMs;
  Zoom(zoom);
}

void tMapPage::Zoom(tZoom zoom) {
  const tMercatorPoint before = state.centre;
  if (state.cursorActive)
    state.centre = {std::clamp(state.cursor.y, -kLastMapY, kLastMapY), state.cursor.x};
  if (!SetScale(zoom)) {
    state.centre = before;
    SetScale(tZoom::Keep);
    return BeepOnce();
  }
  UpdateRotation();
  state.cursorActive ? CentreOnCursor(true) : Redraw(true);
  SaveState();
  // Most pictures are there by then, and the empty map never shows.
  constexpr int kPatienceMs = 20;
  StartTimer(kPatienceMs);
}
