#include "services/eventgen/disclaimer.h"

#include <atomic>

#include "core/text/translate.h"
#include "services/alarms/alarm_id.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/system.h"

namespace {
std::atomic<bool> waitsForLanguage = false;
}

void ShowDisclaimer() {
  if (kTestsSetting.Load().on || kPageLayoutSettings.Load().gpsHidden) return;
  const tLanguageSetting user = kLanguageSetting.Load();
  waitsForLanguage = user.language == tLanguage::NotSet && !kDemoModeSetting.Load().on;
  if (waitsForLanguage) return;
  System().RaiseAlarm(
      kDisclaimerAlarm,
      Tr("Do not rely on this product as your primary source of navigation. The operator is "
         "responsible for using official government charts and prudent methods for safe "
         "navigation.",
         user.Used()));
}

void StartDisclaimer() {
  WhenSaved<tLanguageSetting>([](const tLanguageSetting&) {
    if (waitsForLanguage) ShowDisclaimer();
  });
}
