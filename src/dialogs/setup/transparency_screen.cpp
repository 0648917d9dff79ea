#include "dialogs/setup/transparency_screen.h"

#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "graphics/graphics.h"
#include "ui/toolkit/level_bar.h"
#include "ui/toolkit/shell.h"

namespace {

enum { kBar, kTitle, kPercent };
constexpr int kAlongLeftEdge = 1;
constexpr tControlTemplate kControls[] = {
    {tControlKind::LevelBar, kBar, {28, 8, 40, 142}},
    {tControlKind::Label, kPercent, {24, 156, 44, 16}, "", "", {}, 1, 20},
    {tControlKind::Title, kTitle, {}, "Transparency", "", {}, kAlongLeftEdge},
};

constexpr double kStepsOfPercent = 0.64;  // the options count in sixty-fourths

}  // namespace

tTransparencyScreen::tTransparencyScreen(const tWindowOrder& order)
    : tSettingsDialog(order, {73, 176}, tScreenOptions::kRecord) {}

void tTransparencyScreen::BuildControls() { CreateControls(kControls); }

void tTransparencyScreen::Open() {
  const int transparency = tGraphics::GetScreenOptions().transparency;
  Control<tLevelBar>(kBar).SetValue(RoundToInt32(transparency / kStepsOfPercent));
  OnControlChanged(kBar);
}

void tTransparencyScreen::OnControlChanged(int) {
  const int percent = Control<tLevelBar>(kBar).GetValue();
  Control(kPercent).SetLabel(IntText(percent) + "%");
  tScreenOptions options = tGraphics::GetScreenOptions();
  options.transparency = RoundToInt32(percent * kStepsOfPercent);
  tGraphics::SetScreenOptions(options);
  Shell().NotifyDisplaySettingsChanged();
}
