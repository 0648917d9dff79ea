#include "services/eventgen/disclaimer.h"

#include "core/text/translate.h"
#include "services/alarms/alarm_id.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/system.h"

void ShowDisclaimer() {
  if (kTestsSetting.Load().on || kPageLayoutSettings.Load().gpsHidden) return;
  System().RaiseAlarm(
      kDisclaimerAlarm,
      Tr("Do not rely on this product as your primary source of navigation. The operator is "
         "responsible for using official government charts and prudent methods for safe "
         "navigation."));
}
