#include <gtest/gtest.h>

#include "bench/window_bench.h"
#include "radar/radar_items.h"
#include "services/sensors/radar_control.h"
#include "ui/shell/menus/menu_item_window.h"

namespace {

class tScanner : public tRadarControl {
 public:
  tScanner() { SetRadarControl(this); }
  ~tScanner() override { SetRadarControl(nullptr); }
  tRadarState GetState() override { return state; }
  void PowerOn() override { orders += "on "; }
  void PowerOff() override { orders += "off "; }

  tRadarState state = tRadarState::Off;
  std::string orders;
};

TEST(RadarPower, AnswerGoesByWhatWasAsked) {
  using enum tRadarState;
  struct {
    tRadarState asked, answered;
    const char* keys;
    const char* orders;
  } const cases[] = {
      {Off, Off, "LEFT ENT", "on "},
      {Off, Off, "ENT", ""},
      {Off, Off, "EXIT", ""},
      {WarmingUp, WarmingUp, "ENT", "off "},
      {Transmitting, Off, "ENT", "off "},  // not on again
      {Off, Standby, "LEFT ENT", "on "},
      {Standby, Off, "RIGHT ENT", ""},
  };
  AddRadarItems();
  for (const auto& c : cases) {
    tWindowBench bench;
    tScanner scanner;
    scanner.state = c.asked;
    bench.Open<tMenuItemWindow>({kMenuItemWindow, 3016});
    bench.Press("ENT");
    scanner.state = c.answered;
    bench.Press(c.keys);
    EXPECT_EQ(scanner.orders, c.orders) << c.keys;
  }
}

}  // namespace
