#include "dialogs/service/factory/test_screen.h"
#include "dialogs/service/factory/test_screens.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/toolkit/push_button.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;

/** A button has the code of its key for its id. */
constexpr tControlTemplate kControls[] = {
    {Title, 0, {}, "Key Test"},
    {PushButton, kUpKey, {360, 72, 89, 41}, "Up##key"},
    {PushButton, kLeftKey, {288, 132, 89, 41}, "Left##key"},
    {PushButton, kRightKey, {432, 132, 89, 41}, "Right##key"},
    {PushButton, kDownKey, {360, 192, 89, 41}, "Down##key"},
    {PushButton, kZoomOutKey, {304, 272, 89, 41}, "ZOUT"},
    {PushButton, kZoomInKey, {416, 272, 89, 41}, "ZIN"},
    {PushButton, kPagesKey, {304, 336, 89, 41}, "PAGES"},
    {PushButton, kWptKey, {416, 336, 89, 41}, "WPT"},
    {PushButton, kMenuKey, {304, 400, 89, 41}, "MENU"},
    {PushButton, kExitKey, {416, 400, 89, 41}, "EXIT"},
    {PushButton, kEntKey, {304, 464, 89, 41}, "ENT"},
    {PushButton, kPwrKey, {416, 464, 89, 41}, "PWR"},
};

class tKeyTestScreen : public tTestScreen {
 public:
  using tTestScreen::tTestScreen;

  void BuildControls() override { CreateReadouts(kControls); }
  void Open() override { tGroupManagerProxy().SetKeyTestMode(true); }
  void OnHide() override { tGroupManagerProxy().SetKeyTestMode(false); }
  void RegisterKeyRepeat() override { Shell().EnableKeyRepeat(*this, true); }

  void HandleKey(int code) override {
    if (code < kUpKey || code > kLastKey) return tTestScreen::HandleKey(code);
    const bool pressed = code % 2 != 0;
    const int key = pressed ? code : code - 1;
    if (FindControl(key)) Control<tPushButton>(key).SetPressed(pressed);
    RequestFullRedraw();
    if (key == kExitKey) OnExit(pressed);
  }
};

}  // namespace

void AddKeyTest() { AddWindow<tKeyTestScreen>(kKeyTestDialog); }
