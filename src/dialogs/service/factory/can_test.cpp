#include "core/text/translate.h"
#include "dialogs/service/factory/test_screen.h"
#include "dialogs/service/factory/test_screens.h"
#include "graphics/graphics.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;

enum { kTest, kStatus, kTitle, kTransmit, kReceive, kTx0, kTx1, kTx2, kRx0, kRx1 };
constexpr tControlTemplate kControls[] = {
    {PushButton, kTest, {20, 48, 137, 45}, "Test"},
    {NameEntry, kStatus, {20, 124, 389, 61}, "CAN Status"},
    {GroupBox, kTransmit, {16, 204, 613, 121}, "Transmit Buffers"},
    {NameEntry, kTx0, {32, 240, 165, 61}, "Tx0"},
    {NameEntry, kTx1, {252, 240, 165, 61}, "Tx1"},
    {NameEntry, kTx2, {456, 240, 165, 61}, "Tx2"},
    {GroupBox, kReceive, {16, 344, 417, 117}, "Recieve Buffers"},
    {NameEntry, kRx0, {32, 380, 165, 61}, "Rx0"},
    {NameEntry, kRx1, {252, 380, 165, 61}, "Rx1"},
    {Title, kTitle, {}, "CAN Test Page"},
};

/** A PC's adapter has no buffers to look into, so the fields stay empty. */
class tCanTestScreen : public tTestScreen {
 public:
  using tTestScreen::tTestScreen;

  void BuildControls() override { CreateReadouts(kControls); }
  void Open() override { SetField(kStatus, Tr("Press ENT Key")); }

  void OnUp(bool) override {}
  void OnDown(bool) override {}
  void OnMenu(bool) override {}
  void OnEnt(bool) override {}
  void OnZoomOut(bool pressed) override {
    if (!pressed) tGraphics::ToggleDisplayPower();
  }
};

}  // namespace

void AddCanTest() { AddWindow<tCanTestScreen>(kCanTestDialog); }
