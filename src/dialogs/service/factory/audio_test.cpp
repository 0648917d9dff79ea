#include "dialogs/service/factory/test_screen.h"
#include "dialogs/service/factory/test_screens.h"
#include "graphics/graphics.h"
#include "kernel/host/lcd.h"
#include "ui/toolkit/slider.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/settings/sounds.h"

namespace {

enum { kVolume, kTitle };
constexpr tControlTemplate kControls[] = {
    {tControlKind::Slider, kVolume, {92, 216, 617, 53}, "Audio Volume"},
    {tControlKind::Title, kTitle, {}, "Backlight/Audio Test"},
};

constexpr int kVolumeStep = 102;
constexpr int kFullLight = 10;

class tAudioTestScreen : public tTestScreen {
 public:
  using tTestScreen::tTestScreen;

  void BuildControls() override { CreateControls(kControls); }
  void Open() override {
    SetLcdBrightness(kFullLight);
    Volume().SetRange(0, tAudioSettings::kFullVolume);
    Volume().SetStep(kVolumeStep);
    Volume().SetValue(kAudioSettings.Load().volume);
    OnControlChanged(kVolume);
  }
  /** With all sounds on, so that the key's own click is what is heard. */
  void OnControlChanged(int) override { kAudioSettings.Save({.volume = Volume().GetValue()}); }

  void OnUp(bool) override {}
  void OnDown(bool) override {}
  void OnMenu(bool) override {}
  void OnEnt(bool pressed) override {
    if (!pressed) tGraphics::ToggleDisplayPower();
  }
  void OnExit(bool pressed) override {
    if (pressed) return;
    tGraphics::SetDisplayPower(true);
    tScreenOptions options = tGraphics::GetScreenOptions();
    options.brightness = kFullLight;
    tGraphics::SetScreenOptions(options);
    tTestScreen::OnExit(pressed);
  }

 private:
  tSlider& Volume() const { return Control<tSlider>(kVolume); }
};

}  // namespace

void AddAudioTest() { AddWindow<tAudioTestScreen>(kBacklightAudioTestDialog); }
