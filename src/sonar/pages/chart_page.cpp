#include <algorithm>

#include "core/text/translate.h"
#include "kernel/host/device_model.h"
#include "nav/store_error.h"
#include "sonar/pages/chart_panel.h"
#include "sonar/pages/depth_cursor.h"
#include "sonar/pages/sonar_page.h"
#include "sonar/pages/sonar_parameters.h"
#include "sonar/presets.h"
#include "sonar/sonar_manager.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

/** Of the page's height, above the scale and in all. */
constexpr int kRowsAbove = 40;
constexpr int kRowsAround = 58;

/** A held arrow moves by a quarter of this, which grows with every repeat. */
constexpr int kSlowest = 4;
constexpr int kFastest = 80;

/** Where figures are easily read: the top of a chart is dark with clutter. */
tRect BelowSurface(tRect panel) {
  panel.top += 12 + panel.Height() / 18;
  return panel;
}

/** The echoes of the last minute, the newest at the right: on one panel, zoomed beside the whole
 *  range, or both frequencies side by side. */
class tSonarChartPage : public tSonarPage {
 public:
  explicit tSonarChartPage(const tWindowOrder& order)
      : tSonarPage(order, {"Sonar Chart", "Sonar Chart - Stopped", true,
                           order.key == kDualFrequencySonarPage}),
        isSplit(order.key == kSplitZoomSonarPage) {
    events.push_back(kSonarPageSettingsEvent);
  }

  void OnDataChanged() override {
    tSonarPage::OnDataChanged();
    ReadView();
  }

  void OnTimer(int event) override {
    tSonarPage::OnTimer(event);
    if (event == kSonarPageSettingsEvent) ReadView();
  }

  /** Of the cursor. */
  tSize FiguresInCorner() const override { return {0, 75}; }

  void RegisterKeyRepeat() override {
    RepeatKeys(20, 20);
    Shell().EnableKeyRepeat(*this, true);
  }

  void OnUp(bool pressed) override {
    IsBeingResized() ? tWindow::OnUp(pressed) : OnArrow(0, -1, pressed);
  }
  void OnDown(bool pressed) override {
    IsBeingResized() ? tWindow::OnDown(pressed) : OnArrow(0, 1, pressed);
  }
  void OnLeft(bool pressed) override {
    IsBeingResized() ? tWindow::OnLeft(pressed) : OnArrow(1, 0, pressed);
  }
  void OnRight(bool pressed) override {
    IsBeingResized() ? tWindow::OnRight(pressed) : OnArrow(-1, 0, pressed);
  }

  void OnZoomIn(bool pressed) override {
    if (pressed) ZoomTo(StoredLevel() + 1);
  }
  void OnZoomOut(bool pressed) override {
    if (pressed) ZoomTo(Level() - 1);
  }

  void OnExit(bool pressed) override {
    if (!view.cursorOn) return tSonarPage::OnExit(pressed);
    if (pressed) return;
    view.cursorOn = false;
    KeepView();
  }

  void OnWpt(bool pressed) override {
    if (!view.cursorOn) return tSonarPage::OnWpt(pressed);
    if (!pressed) MarkWaypoint();
  }

 private:
  void OnServiceKeys() override {
    if (GetProductBrand() != tBrand::Velmarix) return;
    tGroupManagerProxy().SelectModeGroup(tPages::SonarService);
  }

  int Rows() const { return std::max(Place().Height() - kRowsAround, 1); }
  int LowestLevel() const { return isSplit ? 1 : 0; }
  int StoredLevel() const { return std::max(view.zoomLevel, LowestLevel()); }
  int Level() const { return shown.zoneAlarmAdjusting ? LowestLevel() : StoredLevel(); }
  tFrequency CursorFrequency() const { return kind.showsBothFrequencies ? k200kHz : selected; }
  double CursorDepth() const { return WindowOf(Level()).DepthAt(view.cursorRow); }

  tZoomWindow WindowOf(int level) const {
    return {scale, level, view.zoomOffset[level], Place().top + kRowsAbove, Rows()};
  }

  void ReadView() {
    view = kSonarChartViewState.Load();
    shown = kSonarChartDataShown.Load();
  }

  void KeepView() {
    kSonarChartViewState.Save(view);
    RequestRedraw();
  }

  // ---- keys

  void OnArrow(int columns, int rows, bool pressed) {
    const int step = speed / kSlowest;
    speed = pressed ? std::min(speed + 1, kFastest) : kSlowest;
    if (!pressed) return;
    columns != 0 ? MoveSideways(columns * step) : MoveDown(rows * step);
    KeepView();
  }

  void MoveSideways(int columns) {
    const int wanted = std::exchange(view.cursorOn, true) ? view.cursorColumn + columns : 0;
    view.cursorColumn = std::clamp(wanted, 0, lastColumn);
    if (view.cursorColumn != wanted) BeepOnce();
  }

  /** The cursor, and the zoom window when that meets its edge. */
  void MoveDown(int rows) {
    if (view.cursorOn) {
      const int wanted = view.cursorRow + rows;
      view.cursorRow = std::clamp(wanted, 0, Rows() - 1);
      rows = wanted - view.cursorRow;
    }
    if (rows == 0) return;
    if (range.autoRange && Level() > 0 && !shown.zoneAlarmAdjusting) return AskForAutoRange();
    if (!view.Scroll(Level(), rows)) BeepOnce();
  }

  void AskForAutoRange() {
    speed = kSlowest;
    if (std::exchange(isAsking, true)) return;
    const auto switchOff = [this] {
      isAsking = false;
      SwitchAutoRangeOff();
      Shell().NotifyDisplaySettingsChanged();
    };
    AskFirst(
        *this,
        {.text = Tr("Auto range must be off to manually adjust zoomed views. Disable auto range?"),
         .title = Tr("Question"),
         .beginsWithYes = true},
        switchOff, [this] { isAsking = false; });
  }

  void ZoomTo(int level) {
    if (level < LowestLevel() || level > tSonarChartViewState::kClosestZoom) return BeepOnce();
    view.zoomLevel = level;
    KeepView();
  }

  void MarkWaypoint() {
    // Where the cursor begins there is nothing to mark but the place, as deep as it is.
    const auto depth = view.cursorRow > 0 ? std::optional(CursorDepth()) : std::nullopt;
    const auto result = MarkWaypointAtColumn(CursorFrequency(), view.cursorColumn, scale, depth);
    if (!result) return tSonarPage::OnWpt(false);
    if (result == kStored) {
      System().PostEvent(kUserDataEvent);
      return Shell().OpenWindow(kWaypointAddedNote);
    }
    ShowError(*this, StoreErrorText(*result, tStoredItem::Waypoint));
  }

  // ---- drawing

  void FollowBottom() {
    const tReading bottom = Sonar().GetDepth();  // as drawn, whatever another sounder says
    if (!range.autoRange || !bottom.isValid) return;
    const tSonarChartViewState before = view;
    view.FollowBottom((scale.Shown(bottom.value) - scale.top) / scale.span, kScaleRows / 5);
    if (view != before) kSonarChartViewState.Save(view);
  }

  /** With all that a chart may have beside it. */
  tChartPanel::tOrder OrderOf(const tRect& place, int level, tFrequency frequency) const {
    return {.place = place,
            .window = WindowOf(level),
            .frequency = frequency,
            .isMain = true,
            .scope = shown.amplitudeScope,
            .zoomBar = shown.zoomBar,
            .zoneBar = shown.zoneAlarmBar || shown.zoneAlarmAdjusting,
            .frequencyLabel = FrequencyLabel(frequency)};
  }

  /** From left to right. */
  std::vector<tChartPanel::tOrder> Orders() const {
    if (!isSplit && !kind.showsBothFrequencies) return {OrderOf(WholePanel(), Level(), selected)};
    auto left = OrderOf(LeftPanel(), Level(), isSplit ? selected : k50kHz);
    auto right = OrderOf(RightPanel(), isSplit ? 0 : Level(), isSplit ? selected : k200kHz);
    left.zoomBar = left.zoneBar = right.zoomLabel = false;
    if (isSplit) {
      left.scope = right.isMain = false;
      left.frequencyLabel = {};
    }
    return {left, right};
  }

  void DrawCursor(const std::vector<tChartPanel::tOrder>& orders) {
    lastColumn = std::max(panels[orders.size() - 1].Chart().Width() - 1, 0);
    if (!view.cursorOn || shown.zoneAlarmAdjusting) return;
    view.cursorColumn = std::min(view.cursorColumn, lastColumn);
    view.cursorRow = std::min(view.cursorRow, Rows() - 1);
    int x = 0;
    for (std::size_t i = 0; i < orders.size(); ++i) {
      x = panels[i].Chart().right - view.cursorColumn;
      Canvas().SetClipRect(orders[i].place);
      DrawDepthCursor(Canvas(), orders[i].place, {x, orders[i].window.YOf(CursorDepth())},
                      CursorDepth());
    }
    Canvas().SetClipRect(Place());
    DrawColumnInfo(Canvas(), WholePanel(), x, CursorFrequency(), view.cursorColumn, scale);
  }

  void DrawPanels() override {
    FollowBottom();
    const std::vector<tChartPanel::tOrder> orders = Orders();
    for (std::size_t i = 0; i < orders.size(); ++i)
      panels[i].Draw(Canvas(), orders[i], range, view);
    if (orders.size() > 1) DrawSeparator();
    DrawCursor(orders);

    if (kind.showsBothFrequencies) {
      for (const auto& order : orders) DrawBoxesOf(order.frequency, BelowSurface(order.place));
    } else {
      boxes.Draw(BelowSurface(orders.front().place));
    }
    Canvas().SetClipRect(Place());
    DrawSonarParameters(Canvas(), Place().left + 10, Place().top + 70);
  }

  const bool isSplit;
  tSonarChartViewState view;
  tSonarChartDataShown shown;
  std::array<tChartPanel, 2> panels;
  int lastColumn = 0;  // that the cursor can reach
  int speed = kSlowest;
  bool isAsking = false;
};

}  // namespace

void AddSonarChartPages() {
  for (const tWindowKey& key : {kSonarChartPage, kSecondSonarChartPage, kThirdSonarChartPage,
                                kSplitZoomSonarPage, kDualFrequencySonarPage}) {
    AddWindow<tSonarChartPage>(key);
  }
}
