#pragma once

#include "instruments/overlays/data_boxes.h"
#include "pages/map/cursor_targets.h"
#include "pages/map/cursor_texts.h"
#include "pages/map/map_cursor.h"
#include "pages/map/map_layout.h"
#include "pages/map/map_picture.h"
#include "pages/map/north_indicator.h"
#include "pages/map/route_planning.h"
#include "pages/map/speedometer.h"
#include "pages/map/status_bar.h"
#include "ui/toolkit/window.h"
#include "userdata/settings/map_modes.h"

/** The map, with the boat on it. It follows the boat until an arrow key brings up the cursor, and
 *  again after EXIT.
 *
 *  Other screens borrow it by way of kMapViewState: they store a mode and what to come back to, and
 *  show the page. The page keeps that record up to date in turn. */
class tMapPage : public tWindow {
 public:
  explicit tMapPage(const tWindowOrder& order);

  // ---- map_page.cpp
  void Open() override;
  void OnDataChanged() override;
  void OnHide() override;
  void OnTimer(int event) override;
  void BuildPageMenu() override;
  /** The range. */
  tSize FiguresInCorner() const override { return {0, 30}; }
  bool Calculate() override;

  // ---- map_page_view.cpp
  void RegisterKeyRepeat() override;
  void OnUp(bool pressed) override;
  void OnDown(bool pressed) override;
  void OnLeft(bool pressed) override;
  void OnRight(bool pressed) override;
  void OnZoomIn(bool pressed) override { OnZoomKey(tZoom::In, pressed); }
  void OnZoomOut(bool pressed) override { OnZoomKey(tZoom::Out, pressed); }

  // ---- map_page_actions.cpp
  void HandleKey(int code) override;
  void OnEnt(bool pressed) override;
  void OnExit(bool pressed) override;
  void OnPages(bool pressed) override;
  void OnMenu(bool pressed) override;
  void OnWpt(bool pressed) override;

  // ---- map_page_drawing.cpp
  void Draw() override;

 private:
  static std::int64_t NowMs();
  tMapFrame Frame() const { return picture.Frame(layout.area); }

  // ---- map_page.cpp
  void ReloadSettings();
  void ReadGap();
  void SaveState();
  void LayOut();
  void ReadBoat();
  void OnPosition();
  void OnSecond();
  void OnPlotDone();
  void WantTexts();
  void TellShownMap() const;

  // ---- map_page_view.cpp
  bool IsMapAvailable() const { return IsOnMap(state.centre); }
  tMapOrientation Orientation() const;
  void UpdateRotation();
  /** True when the range has changed. */
  bool SetScale(tZoom zoom);
  tMapScale ScaleAfter(tZoom zoom) const;
  tMapAim Aim() const;
  void RequestPlot();
  /** Auto zoom chooses the range, on the way to a destination. */
  bool ZoomsByItself() const;
  void AutoZoom();
  void Redraw(bool fromScratch);

  bool IsMovingSplit();
  void OnArrowKey(tArrow arrow, bool pressed);
  void OnZoomKey(tZoom zoom, bool pressed);
  void Zoom(tZoom zoom);
  void RaiseCursor();
  void ActivateCursor();
  void TakeCursorDown();
  void CentreOnCursor(bool fromScratch = false);
  void KeepCursorInView();
  void OnCursorMoved();

  // ---- map_page_actions.cpp
  /** The user has to leave the mode before he gets to the main menu or to another page. */
  bool HoldsUser() const { return *TraitsOf(state.mode).menuHint; }
  void ChooseIcon();
  void DeleteIcon();
  void AddRoutePoint();
  void SelectPosition();
  void LeaveMode();
  void ToggleCursor();
  void CountExit();
  void AskAboutCursor();
  bool OpenInformation();
  void ShowStoreError(tStoreResult result);

  // ---- map_page_drawing.cpp
  void DrawMap(tCanvas& canvas);
  void DrawUnavailable(tCanvas& canvas);
  void DrawBoat(tCanvas& canvas);
  int DrawNotes(tCanvas& canvas);
  void DrawCorners(tCanvas& canvas);
  void DrawCursor(tCanvas& canvas);
  void DrawTarget(tCanvas& canvas);
  bool IsPopupDue();
  void DrawPopup(tCanvas& canvas);

  const int window;  // the sub-record of its settings
  tMapViewState state;
  tMapOptions options;
  tMapLayers layers;
  bool showsCharts = false;
  tMapWording wording;
  tMapLayout layout;
  tBoat boat;

  tMapScale scale;
  int rotation = 0;
  tMapPicture picture;
  bool plotsWhenSeen = false;
  std::optional<std::int64_t> zoomRepeatsMs, autoZoomAgainMs;

  tMapCursor cursor;
  /** The view is still the one in which the cursor came up. */
  bool isViewKept = false;
  std::int64_t cursorRaisedMs = 0;
  bool hasAskedAboutCursor = false;
  tCursorTargets targets;
  tRouteGap gap;

  bool wantsTexts = false;
  tString wayText;
  std::optional<std::int64_t> popupSinceMs;
  tStatusBar statusBar;
  tNorthIndicator north;
  tDataBoxes boxes{*this};

  std::optional<std::int64_t> firstExitMs;
  std::optional<tSpeedometer> speedometer;  // while it takes the map's place
};
