#include "kernel/host/lcd.h"

#include "dialogs/service/factory/lcd_patterns.h"
#include "dialogs/service/factory/test_screen.h"
#include "dialogs/service/factory/test_screens.h"
#include "graphics/graphics.h"
#include "nav/serial/serial_server.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

constexpr int kPhaseMs = 100;
constexpr int kPlainContrast = 5;
constexpr int kPotLimit = 300;

/** The steps of a held key grow. Kept from one round of the tests to the next. */
struct tTrimPace {
  int step = 10;
  int direction = 0;

  int Next(int towards) {
    const bool hasTurned = std::exchange(direction, towards) == -towards;
    step = hasTurned ? 3 : step < 10 ? step + 3 : step;
    return step * direction;
  }
} pace;

class tLcdTestScreen : public tTestScreen {
 public:
  using tTestScreen::tTestScreen;

  void Open() override {
    // For this run only: on board, the unit needs its own receiver again.
    tSerialPortSettings ports = kSerialPortSettings.Load();
    ports.port1.nmeaOut = ports.port1.nmeaIn = ports.port1GpsIn = true;
    SerialServer().ApplyPortSettings(ports);
    SetLcdContrast(kPlainContrast);
    StartTimer(kPhaseMs);
  }
  void OnTimer(int) override {
    ++phase;
    StartTimer(kPhaseMs);
  }
  void Draw() override { DrawLcdPattern(Canvas(), static_cast<tLcdPattern>(pattern), phase); }

  void OnUp(bool pressed) override { Turn(pattern - 1, pressed); }
  void OnDown(bool pressed) override { Turn(pattern + 1, pressed); }
  void OnMenu(bool pressed) override { Turn(0, pressed); }
  void OnLeft(bool pressed) override { Trim(-1, pressed); }
  void OnRight(bool pressed) override { Trim(1, pressed); }
  void OnEnt(bool pressed) override {
    if (!pressed) tGraphics::ToggleDisplayPower();
  }
  void OnPages(bool) override {}
  void OnZoomIn(bool) override {}
  void OnZoomOut(bool) override {}
  void OnWpt(bool) override {}

 private:
  void Turn(int to, bool pressed) {
    if (pressed) return;
    pattern = (to + kLcdPatterns) % kLcdPatterns;
    RequestFullRedraw();
  }

  void Trim(int direction, bool pressed) {
    if (!pressed) {
      pace.step = 0;
      return;
    }
    const int pot = GetContrastPot() + pace.Next(direction);
    if (std::abs(pot) < kPotLimit) SetContrastPot(static_cast<std::int16_t>(pot));
    tScreenOptions options = tGraphics::GetScreenOptions();
    options.contrast = kPlainContrast;
    tGraphics::SetScreenOptions(options);
    RequestFullRedraw();
  }

  int pattern = static_cast<int>(tLcdPattern::TestCard);
  std::uint16_t phase = 0;
};

}  // namespace

void AddLcdTest() { AddWindow<tLcdTestScreen>(kLcdTestDialog); }
