#include "instrument/start_up.h"

#include "dialogs/nav/start.h"
#include "dialogs/network/start.h"
#include "dialogs/service/start.h"
#include "dialogs/setup/start.h"
#include "instruments/start.h"
#include "map/chart/start.h"
#include "map/database/start.h"
#include "map/plotter/start.h"
#include "map/search/start.h"
#include "n2k/start.h"
#include "nav/gps/gps.h"
#include "nav/gps_items.h"
#include "nav/navigator/navigator.h"
#include "nav/route_items.h"
#include "nav/serial/factory_ports.h"
#include "nav/serial/serial_server.h"
#include "pages/start.h"
#include "radar/start.h"
#include "services/services.h"
#include "sonar/start.h"
#include "storage/volume_manager.h"
#include "ui/shell/shell.h"
#include "ui/shell/unit_steps.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/storage_tasks.h"

namespace {

/** What other areas write to cards as they stop is there by then. */
void CloseVolumesLast() {
  AddUnitStep(tUnitMoment::DevicesOff, [] { VolumeManager().UnmountAll(); });
}

/** Menu rows that no model of this family lists name these, and open nothing. */
void AddAbsentWindows() {
  for (const tWindowKey& key : {kViewablePagesDialog, kFlasherOptionsDialog, kDgpsStatusDialog,
                                kPowerSavingDialog, kRadarFeaturesDialog}) {
    AddWindow(key, nullptr);
  }
}

/** In this order. */
// clang-format off
constexpr void (*kAreas[])() = {
    StartUserData,
    StartServices,
    StartSerial,
    AddFactoryPorts,
    StartGps,
    StartNavigator,
    StartShell,
    AddGpsItems,
    AddRouteItems,
    StartNetwork,
    StartInstruments,
    StartSonar,
    StartRadar,
    StartMapDatabase,
    StartCharts,
    StartPlotter,
    StartMapSearch,
    StartNavDialogs,
    StartSetupDialogs,
    StartServiceDialogs,
    StartNetworkDialogs,
    StartPages,
    AddAbsentWindows,
    CloseVolumesLast,
};
// clang-format on

}  // namespace

void PrepareUnit() {
  for (const auto start : kAreas) start();
}
