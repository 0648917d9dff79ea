#include "radar/pages/radar_page.h"

#include <cmath>

#include "core/text/translate.h"
#include "radar/held_key.h"
#include "radar/logs/radar_log_recorder.h"
#include "radar/picture/plan_drawing.h"
#include "radar/picture/readouts.h"
#include "radar/radar_manager.h"
#include "radar/radar_page_mode.h"
#include "recordings/log_title.h"
#include "services/eventgen/event_generator.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/menu_item_names.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_manager.h"

namespace {

using enum tRadarPageMode;

constexpr struct {
  int item, order;
} kMenu[] = {{kRadarGainItem, 400},
             {kSeaClutterItem, 410},
             {kRainClutterItem, 420},
             {kInterferenceRejectionItem, 430},
             {kRadarRangeItem, 440},
             {kRadarEchoExpansionItem, 450},
             {kEchoTrailIntervalItem, 460},
             {kClearRadarTrailsItem, 470},
             {kAdjustRadarPpiOffsetItem, 480},
             {kRecenterRadarPpiItem, 490},
             {kLogRadarDataItem, 500},
             {kRadarSetupItem, 530},
             {kRadarInformationItem, 550},
             {kRadarPowerItem, 560}};

constexpr double kLastBearing = 359.9;

bool BlinkPhase() { return EventGenerator().listeners.BlinkPhase(); }

class tRadarPage : public tWindow {
 public:
  explicit tRadarPage(const tWindowOrder& order) : tWindow(order) {
    events = {kFrameEvent, kBlinkEvent};
    SetRadarPageMode(Normal);
  }

  void OnDataChanged() override {
    const tRadarLogSettings log = kRadarLogSettings.Load();
    const tRadarSimulator simulator = kRadarSimulator.Load();
    SetTitle(Tr("Radar") + LogNote(simulator, log.on, log.file, RadarLogRecorder()));
    statusIcon = simulator.on ? kPlayingIcon : log.on ? kRecordingIcon : tIconSet::kNoIcon;
  }

  void OnTimer(int event) override {
    if (event == kBlinkEvent) OnDataChanged();
  }

  void BuildPageMenu() override {
    for (const auto& row : kMenu) Shell().AddPageMenuItem({kMenuItemWindow, row.item}, row.order);
  }

  /** Of the range markers. */
  tSize FiguresInCorner() const override { return {150, 0}; }

  void RegisterKeyRepeat() override {
    RepeatArrowsQuickly(*this);
    Shell().EnableKeyRepeat(*this, true);
  }

  void OnUp(bool pressed) override {
    IsBeingResized() ? tWindow::OnUp(pressed) : Adjust({0, -1}, pressed);
  }
  void OnDown(bool pressed) override {
    IsBeingResized() ? tWindow::OnDown(pressed) : Adjust({0, 1}, pressed);
  }
  void OnLeft(bool pressed) override {
    IsBeingResized() ? tWindow::OnLeft(pressed) : Adjust({-1, 0}, pressed);
  }
  void OnRight(bool pressed) override {
    IsBeingResized() ? tWindow::OnRight(pressed) : Adjust({1, 0}, pressed);
  }

  void OnEnt(bool pressed) override {
    if (!pressed) EndMode();
  }

  void OnExit(bool pressed) override {
    if (pressed) return;
    if (GetRadarPageMode() == MovePicture) CentreRadarPicture();
    if (GetRadarPageMode() == MoveMarkers) {
      const int selected = Radar().Look().selectedMarker;
      const auto remove = [&](tRadarMarkers& all) { all.markers[selected] = {}; };
      ChangeRadarSetting(kRadarEbls, remove);
      ChangeRadarSetting(kRadarVrms, remove);
    }
    EndMode();
  }

  void OnZoomIn(bool pressed) override {
    if (!pressed) StepRange(true);
  }
  void OnZoomOut(bool pressed) override {
    if (!pressed) StepRange(false);
  }

  void Draw() override {
    SetTitleIcon(statusIcon == tIconSet::kNoIcon || BlinkPhase() ? statusIcon : statusIcon + 1);
    Paint();
    const tRect box = PictureBox();
    if (box.IsEmpty()) return;
    tCanvas& canvas = Canvas();
    canvas.PushState();
    canvas.DrawBox(box.Shrunk(-2), kBoxInnerFrame);
    canvas.SetClipRect(box);
    const tRadarSight radar = Radar().Look();
    const tRadarPageMode mode = GetRadarPageMode();
    DrawRadarPlan(canvas, box, radar, scale,
                  {.moveArrows = mode == MovePicture && BlinkPhase(),
                   .headingMarker = mode == AlignHeading,
                   .headingArrows = BlinkPhase()});
    DrawRadarReadouts(canvas, box, radar);
    canvas.PopState();
  }

 private:
  tRect PictureBox() const {
    tRect box = Place().Shrunk(5);
    box.top = Place().top + 27;
    return box;
  }

  bool IsBeingResized() const { return tWindowManager::IsResizing() && Shell().IsSplitPage(*this); }

  void Adjust(tScreenPoint way, bool pressed) {
    tHeldKey& key = way.x != 0 ? across : upright;
    if (!pressed) return key.Release();
    switch (GetRadarPageMode()) {
      case Normal:
        SetRadarPageMode(MoveMarkers);
        return Shell().OpenWindow(kEblVrmSelectorDialog);
      case MoveMarkers:
        way.x != 0 ? TurnBearingLine(way.x) : MoveRangeMarker(-way.y);
        break;
      case MovePicture:
        MoveBoat(way.x * key.Step(), way.y * key.Step());
        break;
      case AlignHeading:
        ChangeRadarSetting(kRadarInstallation, [&](tRadarInstallation& installation) {
          installation.alignment = FoldedDegrees(installation.alignment - way.x);
        });
        break;
    }
    key.Repeat();
    RequestRedraw();
  }

  void TurnBearingLine(int sign) {
    const double degrees = std::min(0.1 + 0.4 * across.Repeats(), 12.0);
    ChangeRadarSetting(kRadarEbls, [&](tRadarEbls& all) {
      double& bearing = all.markers[Radar().Look().selectedMarker].value;
      bearing = std::round((bearing + sign * degrees) * 10) / 10;
      if (bearing < 0) bearing = kLastBearing;
      if (bearing > kLastBearing) bearing = 0;
    });
  }

  void MoveRangeMarker(int sign) {
    const tRadarSight radar = Radar().Look();
    const int radius = std::max(std::min(PictureBox().Width(), PictureBox().Height()) / 2, 1);
    const double pixels = sign * std::min(1 + upright.Repeats(), 4);
    ChangeRadarSetting(kRadarVrms, [&](tRadarVrms& all) {
      double& nm = all.markers[radar.selectedMarker].value;
      nm = std::clamp(nm + pixels * radar.range.nauticalMiles / radius, 0.0, radar.range.FarNm());
    });
  }

  static void MoveBoat(int x, int y) {
    tRadarRange range = kRadarRange.Load();
    range.offsetX += x;
    range.offsetY += y;
    if (range.IsOffsetAllowed()) kRadarRange.Save(range);
  }

  void EndMode() {
    const tRadarPageMode mode = GetRadarPageMode();
    SetRadarPageMode(Normal);
    if (mode == MoveMarkers) {
      kRadarVrms.Commit();
      kRadarEbls.Commit();
    }
    if (mode == MovePicture) kRadarRange.Commit();
    if (mode == AlignHeading) kRadarInstallation.Commit();
    RequestRedraw();
  }

  static void StepRange(bool down) {
    if (kDemoModeSetting.Load().on) return;
    ChangeRadarSetting(kRadarRange, [&](tRadarRange& range) {
      range.nauticalMiles = Radar().Status().model.StepRange(range.nauticalMiles, down);
    });
    kRadarRange.Commit();
    Shell().NotifyDisplaySettingsChanged();
  }

  tBearingScale scale;
  tHeldKey across, upright;
  int statusIcon = tIconSet::kNoIcon;
};

}  // namespace

void AddRadarPage() { AddWindow<tRadarPage>(kRadarPage); }
