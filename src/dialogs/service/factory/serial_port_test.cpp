#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "core/trace.h"
#include "dialogs/service/factory/test_screen.h"
#include "dialogs/service/factory/test_screens.h"
#include "graphics/graphics.h"
#include "kernel/host/hardware.h"
#include "nav/serial/serial_server.h"
#include "services/testservice/tests.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;

/** The field of a port has its number. */
enum { kPort0, kPort1, kPort2, kVoltage, kTitle };
constexpr tControlTemplate kControls[] = {
    {NameEntry, kPort0, {56, 152, 209, 57}, "Port 0"},
    {NameEntry, kPort1, {336, 152, 209, 57}, "Port 1"},
    {NameEntry, kPort2, {200, 280, 209, 57}, "Port 2"},
    {NameEntry, kVoltage, {200, 376, 209, 57}, "Voltage"},
    {Title, kTitle, {}, "Serial Port Test"},
};

class tSerialPortTestScreen : public tTestScreen {
 public:
  explicit tSerialPortTestScreen(const tWindowOrder& order) : tTestScreen(order) {
    events = {kBlinkEvent};
  }

  void BuildControls() override { CreateReadouts(kControls); }
  void Open() override;
  void Draw() override {
    SetField(kVoltage, DecimalText(Tests().Supply().centivolts / 100.0, 2));
    tTestScreen::Draw();
  }

  void OnUp(bool pressed) override { OnMenu(!pressed); }
  void OnDown(bool pressed) override { OnMenu(!pressed); }
  void OnMenu(bool pressed) override {
    if (!pressed) TestPorts();
  }
  void OnZoomOut(bool pressed) override {
    if (!pressed) tGraphics::ToggleDisplayPower();
  }
  void OnLeft(bool) override {}
  void OnRight(bool) override {}
  void OnEnt(bool) override {}

 private:
  void TestPorts();
};

void tSerialPortTestScreen::Open() {
  for (const int port : {kPort0, kPort1, kPort2}) {
    Control(port).SetVisible(HasSerialPort(port));
    SetVerdict(port, false);
  }
  // A unit with a sonar has had its voltage checked with that.
  Control(kVoltage).SetVisible(!ModelHasSonar());
  const int centivolts = Tests().Supply().centivolts;
  if (!ModelHasSonar() && !IsBenchVoltage(centivolts)) {
    ShowError(*this, "Voltage out of spec\n" + IntText(RoundToInt32(centivolts / 10.0)));
  }
  TestPorts();
}

/** The bench has loopback plugs for two of them. */
void tSerialPortTestScreen::TestPorts() {
  for (const int port : {kPort0, kPort1}) {
    if (!HasSerialPort(port)) continue;
    const bool hasPassed = SerialServer().TestPort(port);
    DbgPrintf("SerPort %i: %s", port, hasPassed ? "Passed" : "Failed");
    SetVerdict(port, hasPassed);
  }
  RequestFullRedraw();
}

}  // namespace

void AddSerialPortTest() { AddWindow<tSerialPortTestScreen>(kSerialPortTestDialog); }
