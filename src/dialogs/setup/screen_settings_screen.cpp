#include "dialogs/setup/screen_settings_screen.h"

#include "graphics/graphics.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/slider.h"

namespace {

using enum tControlKind;

enum {
  kContrast,
  kBrightness,
  kDisplayMode,
  kTitle,
  kBrightnessHigh,
  kBrightnessLow,
  kContrastHigh,
  kContrastLow
};
constexpr tControlTemplate kControls[] = {
    {Slider, kContrast, {80, 40, 169, 49}, "Contrast", "Sets the display contrast."},
    {Slider, kBrightness, {80, 120, 169, 49}, "Brightness", "Sets the display brightness."},
    {DropDownList,
     kDisplayMode,
     {16, 200, 305, 57},
     "Display Mode",
     "Use different display modes for different viewing situations."},
    {Label, kContrastLow, {8, 64, 65, 25}, "Low##end of a scale", "", {}, 2},
    {Label, kContrastHigh, {264, 64, 65, 25}, "High##end of a scale"},
    {Label, kBrightnessLow, {8, 144, 65, 25}, "Low##end of a scale", "", {}, 2},
    {Label, kBrightnessHigh, {264, 144, 65, 25}, "High##end of a scale"},
    {Title, kTitle, {}, "Screen"},
};

}  // namespace

tScreenSettingsScreen::tScreenSettingsScreen(const tWindowOrder& order)
    : tSettingsDialog(order, {337, 273}, tScreenOptions::kRecord) {}

void tScreenSettingsScreen::BuildControls() { CreateControls(kControls); }

void tScreenSettingsScreen::Open() {
  const tScreenOptions options = tGraphics::GetScreenOptions();
  Control<tSlider>(kContrast).SetValue(options.contrast);
  Offer(kDisplayMode, {"Normal", "High Contrast", "Night Viewing"});
  if (tGraphics::GetUserColourScheme()) Offer(kDisplayMode, {"User"});
  Control<tDropDownList>(kDisplayMode).SetSelection(options.displayMode);
}

void tScreenSettingsScreen::OnDataChanged() {
  Control<tSlider>(kBrightness).SetValue(tGraphics::GetScreenOptions().brightness);
}

void tScreenSettingsScreen::OnControlChanged(int id) {
  // A list that is still open only shows what there is.
  if (Control(id).IsEditing()) return;
  tScreenOptions options = tGraphics::GetScreenOptions();
  switch (id) {
    case kContrast:
      options.contrast = static_cast<std::int16_t>(Control<tSlider>(kContrast).GetValue());
      break;
    case kBrightness:
      options.brightness = static_cast<std::int16_t>(Control<tSlider>(kBrightness).GetValue());
      break;
    case kDisplayMode:
      options.displayMode = Control<tDropDownList>(kDisplayMode).GetSelection();
      break;
  }
  tGraphics::SetScreenOptions(options);
  // The lamp alone changes no picture.
  if (id != kBrightness) Shell().NotifyDisplaySettingsChanged();
}
