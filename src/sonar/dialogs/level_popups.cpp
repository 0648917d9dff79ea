#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "kernel/host/frame_buffer.h"
#include "sonar/dialogs/sonar_dialog.h"
#include "sonar/page_settings.h"
#include "sonar/presets.h"
#include "sonar/sonar_manager.h"
#include "ui/toolkit/level_bar.h"
#include "ui/toolkit/message_box.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

enum { kBar, kPercent, kTitle };

constexpr tSize kSize{79, 176};

/** One upright bar at the left edge of the screen, where it hides only the oldest echoes. */
class tLevelPopup : public tSonarDialog {
 public:
  struct tKind {
    const char* title;
    int highest;
    int step = 1;
    /** For a level that each frequency has of its own: asked when both are on the screen. */
    const char* question = nullptr;
  };

  tLevelPopup(const tWindowOrder& order, const tKind& kind)
      : tSonarDialog(order, tRect::At({0, (kScreenHeight - kSize.height) / 2}, kSize)),
        kind(kind) {}

  void BuildControls() override {
    constexpr int kCentred = 1, kAlongLeftEdge = 1;
    const tControlTemplate controls[] = {
        {tControlKind::LevelBar, kBar, {30, 8, 40, 142}},
        {tControlKind::Label, kPercent, {25, 155, 50, 16}, "", "", {}, kCentred, 20},
        {tControlKind::Title, kTitle, {}, kind.title, "", {}, kAlongLeftEdge},
    };
    CreateControls(controls);
  }

  void Open() override {
    Bar().SetRange(0, kind.highest);
    Bar().SetStep(kind.step);
    ShowLevel();
    if (!kind.question || !(AreBothFrequenciesShown() || Sonar().IsAlternating())) return;
    Show({.title = Tr("Question"),
          .text = Tr(kind.question),
          .icon = kQuestionIcon,
          .buttons = {Tr("50 kHz"), Tr("200 kHz")},
          .standard = frequency == k50kHz ? 1 : 2});
  }

  void OnMessageBoxResult(int answer) override {
    if (answer == 0) return Close();
    frequency = answer == 1 ? k50kHz : k200kHz;
    ShowLevel();
  }

  void OnControlChanged(int) override {
    SetLevel(Bar().GetValue());
    ShowLevel();
  }

  void OnTimer(int) override { ShowLevel(); }

 protected:
  virtual int Level() const = 0;
  virtual void SetLevel(int level) = 0;

  tFrequency frequency = SelectedFrequency(LoadOfPreset(kSonarFeatures));
  const tDisplayKind display = GetDisplayKind();

 private:
  tLevelBar& Bar() const { return Control<tLevelBar>(kBar); }

  void ShowLevel() {
    Bar().SetValue(Level());
    Control(kPercent).SetLabel(IntText(Bar().GetValue() * 100 / kind.highest) + "%");
  }

  const tKind kind;
};

class tChartSpeedPopup : public tLevelPopup {
 public:
  explicit tChartSpeedPopup(const tWindowOrder& order)
      : tLevelPopup(order, {"Chart Speed", tSonarRange::kFastestChart}) {}

 private:
  int Level() const override { return LoadOfPreset(kSonarRange).chartSpeed; }
  void SetLevel(int level) override {
    ChangeOfPreset(kSonarRange, [&](tSonarRange& range) { range.chartSpeed = level; });
  }
  void TakeEntries() override { CommitOfPreset(kSonarRange); }
};

class tPingSpeedPopup : public tLevelPopup {
 public:
  explicit tPingSpeedPopup(const tWindowOrder& order)
      : tLevelPopup(order, {"Ping Speed", 100, 25}) {}

 private:
  int Level() const override {
    return RoundToInt32((LoadOfPreset(kSonarRange).pingSpeed + 1) * 50);
  }
  void SetLevel(int level) override {
    ChangeOfPreset(kSonarRange, [&](tSonarRange& range) {
      range.pingSpeed = static_cast<float>(level - 50) / 50;
    });
  }
  void TakeEntries() override { CommitOfPreset(kSonarRange); }
};

class tColorlinePopup : public tLevelPopup {
 public:
  explicit tColorlinePopup(const tWindowOrder& order)
      : tLevelPopup(order, {"Colorline", tSonarGrayline::kHighest, 1,
                            "Adjust colorline for which frequency?"}) {}

 private:
  int Level() const override { return LoadOfPreset(GraylineRecord(frequency)).levels[display]; }
  void SetLevel(int level) override {
    ChangeOfPreset(GraylineRecord(frequency), [&](auto& line) { line.levels[display] = level; });
  }
  void TakeEntries() override { CommitOfPreset(GraylineRecord(frequency)); }
};

class tSensitivityPopup : public tLevelPopup {
 public:
  explicit tSensitivityPopup(const tWindowOrder& order)
      : tLevelPopup(order, {"Sensitivity", 100, 1, "Adjust sensitivity for which frequency?"}) {
    events = {kSonarGainEvent};
  }

 private:
  int Level() const override {
    return shown = Sonar().Look(frequency).channel.sensitivities[display].level;
  }
  void SetLevel(int level) override {
    if (!Sonar().AdjustGain(display, frequency, level - shown)) BeepOnce();
  }
  void TakeEntries() override { CommitOfPreset(kSonarSensitivities); }

  mutable int shown =
      0;  // the user's step counts from here, though the automatic gain has moved on
};

}  // namespace

void AddLevelPopups() {
  AddWindow<tChartSpeedPopup>(kChartSpeedDialog);
  AddWindow<tPingSpeedPopup>(kPingSpeedDialog);
  AddWindow<tColorlinePopup>(kColorlineDialog);
  AddWindow<tSensitivityPopup>(kSensitivityDialog);
}
