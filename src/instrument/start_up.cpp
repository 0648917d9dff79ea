#include "instrument/start_up.h"

#include "dialogs/setup/system_dialogs.h"
#include "instrument/windows_to_come.h"
#include "map/plotter/map_items.h"
#include "n2k/network_items.h"
#include "n2k/traffic_log.h"
#include "nav/gps/gps.h"
#include "nav/gps_items.h"
#include "nav/navigator/navigator.h"
#include "nav/pages/pages.h"
#include "nav/route_items.h"
#include "nav/serial/factory_ports.h"
#include "nav/serial/serial_server.h"
#include "radar/radar_items.h"
#include "services/services.h"
#include "sonar/sonar_items.h"
#include "storage/volume_manager.h"
#include "ui/shell/shell.h"
#include "ui/shell/unit_steps.h"
#include "userdata/storage_tasks.h"

namespace {

/** What other areas write to cards as they stop is there by then. */
void CloseVolumesLast() {
  AddUnitStep(tUnitMoment::DevicesOff, [] { VolumeManager().UnmountAll(); });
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
    AddWindowsToCome,  // the owners' own rows, which follow, take their place
    StartShell,
    AddSystemDialogs,
    AddPositionPages,
    AddNetworkItems,
    AddN2kTrafficLog,
    AddGpsItems,
    AddRouteItems,
    AddSonarItems,
    AddRadarItems,
    AddMapItems,
    CloseVolumesLast,
};
// clang-format on

}  // namespace

void PrepareUnit() {
  for (const auto start : kAreas) start();
}
