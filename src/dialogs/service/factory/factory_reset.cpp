#include "dialogs/service/factory/factory_reset.h"

#include "graphics/graphics.h"
#include "kernel/host/hardware.h"
#include "kernel/host/lcd.h"
#include "kernel/start.h"
#include "sonar/presets.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/system.h"
#include "userdata/data_storage_proxy.h"

void RunFactoryReset() {
  constexpr int kToggles = 4;
  constexpr int kToggleUs = 500'000;

  SetContrastPot(GetContrastPot());
  kDemoModeSetting.Save({false});
  ChangeOfPreset(kSonarRange, [](tSonarRange& range) { range.sonarOn = false; });
  tDataStorageProxy()->EraseAll();
  kDemoModeSetting.Save({true});
  kDemoModeSetting.Commit();

  for (int toggle = 0; toggle < kToggles; ++toggle) {
    tGraphics::ToggleDisplayPower();
    DelayMicroseconds(kToggleUs);
  }
  // Not the user's power-off, in which the services would store what they remember.
  System().PowerOff();
  SetQuitFlag();
}
