#include "core/text/number_text.h"
#include "radar/dialogs/radar_dialog.h"
#include "radar/held_key.h"
#include "radar/radar_manager.h"
#include "ui/toolkit/level_bar.h"
#include "ui/toolkit/window_factory.h"

namespace {

struct tLevelKind {
  tWindowKey key;
  tRadarLevel level;
  const char* title;
  const char* warningTitle = nullptr;  // for what only an installer should touch
};

constexpr tLevelKind kKinds[] = {
    {kRadarGainDialog, kGain, "Gain"},
    {kSeaClutterDialog, kSeaClutter, "Anti-Sea Clutter (STC)"},
    {kRainClutterDialog, kRainClutter, "Anti-Rain Clutter (FTC)"},
    {kInterferenceRejectionDialog, kInterference, "Interference Rejection"},
    {kMainBangDialog, kMainBang, "Main Bang Suppression", "Warning:  Adjust Main Bang Suppression"},
    {kTriggerDelayDialog, kTriggerDelay, "Radar Trigger Delay", "Warning:  Trigger Delay"},
};

class tRadarLevelDialog : public tRadarDialog {
 public:
  tRadarLevelDialog(const tWindowOrder& order, const tLevelKind& kind)
      : tRadarDialog(order, AtLeftEdge({79, 176})), kind(kind) {}

  void BuildControls() override {
    constexpr int kCentred = 1, kSmallFont = 20;
    const tControlTemplate controls[] = {
        {tControlKind::LevelBar, kBar, {30, 8, 40, 142}},
        {tControlKind::Label, kPercent, {25, 155, 50, 16}, "", "", {}, kCentred, kSmallFont},
        {tControlKind::Title, kTitle, {}, kind.title, "", {}, kTitleAlongLeftEdge},
    };
    CreateControls(controls);
  }

  void Open() override {
    const int steps = model.steps[kind.level];
    if (steps == tScannerModel::kNoSteps) return TellThatNoRadarIsFound();
    Bar().SetRange(0, steps);
    Bar().SetMarkerLevel(1);
    Bar().SetValue(kRadarLevels.Load().of[kind.level]);
    ShowPercent();
    if (!kind.warningTitle) return;
    WarnFirst(kind.warningTitle,
              "Improper adjustment will cause your radar to function poorly.  Please consult "
              "owner's manual for instructions.");
  }

  void RegisterKeyRepeat() override {
    IsLong() ? RepeatArrowsQuickly(*this) : tWindow::RegisterKeyRepeat();
  }
  void OnUp(bool pressed) override {
    Hasten(pressed);
    tWindow::OnUp(pressed);
  }
  void OnDown(bool pressed) override {
    Hasten(pressed);
    tWindow::OnDown(pressed);
  }

  void OnControlChanged(int) override {
    if (model.steps[kind.level] == tScannerModel::kNoSteps) return;
    ChangeRadarSetting(kRadarLevels,
                       [&](auto& levels) { levels.of[kind.level] = Bar().GetValue(); });
    ShowPercent();
  }

 private:
  enum { kBar, kPercent, kTitle };

  tLevelBar& Bar() const { return Control<tLevelBar>(kBar); }
  void ShowPercent() {
    Control(kPercent).SetLabel(IntText(model.Percent(kind.level, Bar().GetValue())) + "%");
  }
  void TakeEntries() override { kRadarLevels.Commit(); }

  /** The others are over before a held key can be released. */
  bool IsLong() const { return model.steps[kind.level] > 10; }
  void Hasten(bool pressed) {
    if (!pressed) return held.Release();
    if (IsLong()) Bar().SetStep(held.Step());
    held.Repeat();
  }

  const tLevelKind& kind;
  const tScannerModel model = Radar().Status().model;
  tHeldKey held;
};

}  // namespace

void AddRadarLevelDialogs() {
  for (const tLevelKind& kind : kKinds) {
    AddWindow(kind.key, [&kind](const tWindowOrder& order) -> tRef<tWindow> {
      return MakeRef<tRadarLevelDialog>(order, kind);
    });
  }
}
