#include "sonar/page_settings.h"
#include "sonar/pages/flasher_dial.h"
#include "sonar/pages/sonar_page.h"
#include "sonar/sonar_manager.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

constexpr int kAllCorners = 4;

/** One dial, or one for each frequency. The arrows change the sensitivity. */
class tFlasherPage : public tSonarPage {
 public:
  explicit tFlasherPage(const tWindowOrder& order)
      : tSonarPage(order, {"Flasher", "Flasher - Stopped", false, order.key == kDualFlasherPage}) {}

  void OnDataChanged() override {
    tSonarPage::OnDataChanged();
    display = FlasherKind();
    options = kFlasherOptions.Load();
  }

  void RegisterKeyRepeat() override { RepeatKeys(20, 200); }

  void OnUp(bool pressed) override {
    IsBeingResized() ? tWindow::OnUp(pressed) : Adjust(1, pressed);
  }
  void OnDown(bool pressed) override {
    IsBeingResized() ? tWindow::OnDown(pressed) : Adjust(-1, pressed);
  }
  void OnLeft(bool pressed) override {
    IsBeingResized() ? tWindow::OnLeft(pressed) : Adjust(-1, pressed);
  }
  void OnRight(bool pressed) override {
    IsBeingResized() ? tWindow::OnRight(pressed) : Adjust(1, pressed);
  }

  void OnExit(bool pressed) override {
    if (!isBlank) return tSonarPage::OnExit(pressed);
    if (pressed) return;
    isBlank = false;
    OnDataChanged();
    RequestRedraw();
  }

  void Paint() override {
    if (isBlank) SetTitle({});
    tSonarPage::Paint();
  }

 private:
  void OnServiceKeys() override { isBlank = true; }

  void Adjust(int percent, bool pressed) {
    if (!pressed || isBlank) return;
    if (!Sonar().AdjustGain(display, selected, percent)) BeepOnce();
    RequestRedraw();
  }

  void DrawDial(tFrequency frequency, const tRect& panel) {
    const bool isLabelled = kind.showsBothFrequencies || !simulator.on;
    dials[frequency].Draw(Canvas(),
                          {.panel = panel,
                           .frequency = frequency,
                           .kind = display,
                           .magnifiesBottom = options.magnifiesBottom,
                           .scale = scale,
                           .depth = depth,
                           .showsNumber = depth.isValid || depth.value == 0 || BlinkPhase(),
                           .frequencyLabel = isLabelled ? FrequencyLabel(frequency) : tString()},
                          range);
  }

  void DrawPanels() override {
    if (isBlank) return;
    if (!kind.showsBothFrequencies) {
      DrawDial(selected, WholePanel());
      return boxes.Draw(WholePanel(), kAllCorners);
    }
    for (const auto& [frequency, panel] :
         {std::pair(k50kHz, LeftPanel()), {k200kHz, RightPanel()}}) {
      DrawDial(frequency, panel);
      DrawBoxesOf(frequency, panel);
    }
    DrawSeparator();
  }

  tDisplayKind display = kFlasherDisplay;
  tFlasherOptions options;
  tPerFrequency<tFlasherDial> dials;
  /** For the service department; until EXIT, or until the page is opened anew. */
  bool isBlank = false;
};

}  // namespace

void AddFlasherPages() {
  AddWindow<tFlasherPage>(kFlasherPage);
  AddWindow<tFlasherPage>(kDualFlasherPage);
}
