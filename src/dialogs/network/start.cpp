#include "dialogs/network/start.h"

#include "dialogs/network/screens.h"
#include "kernel/host/device_model.h"
#include "ui/toolkit/page_container.h"
#include "ui/toolkit/window_factory.h"

namespace {

/** No menu lists it. */
constexpr tWindowKey kDeviceInfoWindow{kMenuItemWindow, 55};

struct tPage {
  tWindowKey key;
  /** Null for one of another area, which the window factory knows. */
  tRef<tWindow> (*make)(const tWindowOrder&) = nullptr;
};

tRef<tWindow> MakeContainer(const tWindowOrder& order, const std::vector<tPage>& pages) {
  const auto container = MakeRef<tPageContainer>(order, tSize{});
  if (!container) return nullptr;
  for (const tPage& page : pages) {
    const tWindowOrder inside{.key = page.key, .container = container};
    if (page.make) {
      container->AddPage(page.make(inside));
    } else if (HasWindow(page.key)) {
      container->AddPage(BuildWindow(inside));
    }
  }
  return container;
}

tRef<tWindow> MakeBusSetup(const tWindowOrder& order) {
  return MakeContainer(order, {{kBusSetupDialog, MakeBusSetupPage},
                               {kNetworkDiagnosticsDialog, MakeDiagnosticsPage},
                               {kEthernetDiagnosticsDialog}});
}

tRef<tWindow> MakeNetworkAlarms(const tWindowOrder& order) {
  return MakeContainer(order, {{kNetworkAlarmsDialog, MakeFluidAlarmsPage},
                               {kAlarmStatusDialog, MakeAlarmStatusPage}});
}

tRef<tWindow> MakeAllAlarms(const tWindowOrder& order) {
  std::vector<tPage> pages{{kGpsAlarmsDialog}};
  if (ModelHasSonar()) pages.push_back({kSonarAlarmsDialog});
  pages.push_back({kNetworkAlarmsDialog, MakeFluidAlarmsPage});
  return MakeContainer(order, pages);
}

}  // namespace

void StartNetworkDialogs() {
  AddWindow(kBusSetupDialog, MakeBusSetup);
  AddWindow(kNetworkAlarmsDialog, MakeNetworkAlarms);
  AddWindow(kAllAlarmsDialog, MakeAllAlarms);
  AddWindow(kFuelManagementDialog, MakeFuelManagementScreen);
  AddWindow(kDeviceConfigDialog, MakeDeviceConfigScreen);
  AddWindow(kDeviceInfoWindow, MakeDeviceInfoScreen);
  AddWindow(kDeviceCalibrationDialog, MakeCalibrationScreen);
  for (const auto& key : {kUnconfiguredBusDialog, kConfiguringDeviceDialog, kSetupDeviceDialog}) {
    AddWindow(key, MakeDeviceStatusPopup);
  }
}
