#include "instrument/task_table.h"

#include "graphics/graphics.h"
#include "instruments/layoutfile/layout_transfer.h"
#include "kernel/component_server.h"
#include "kernel/idle.h"
#include "map/database/start.h"
#include "map/plotter/plotter.h"
#include "map/search/start.h"
#include "n2k/eth/unit_services.h"
#include "n2k/start.h"
#include "nav/gps/gps.h"
#include "nav/navigation/navigation.h"
#include "nav/serial/serial_server.h"
#include "radar/radar_task.h"
#include "services/alarms/alarm_manager.h"
#include "services/audio/audio.h"
#include "services/eventgen/event_generator.h"
#include "services/testservice/tests.h"
#include "sonar/sonar_task.h"
#include "storage/flash_jobs.h"
#include "storage/flash_task.h"
#include "tides/sun_moon_service.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/keyserver/key_server.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/shell/modes/mode_server.h"
#include "ui/toolkit/window_calculation.h"
#include "userdata/storage_tasks.h"

namespace {

constexpr auto Task = tTaskRow::Task;
constexpr auto Server = tTaskRow::Server;

// Servers run on the `Initialization` task, whatever their priority. A service joins in by its
// entry.
constexpr tTaskRow kTable[] = {
    {"Idle", 0, Task, IdleMain},
    {"ComponentServer", 255, Task, ComponentServerMain},
    {"Audio", 210, Task, AudioMain},
    {"KeyServer", 200, Server, StartKeyServer},
    {"Sonar", 190, Task, SonarMain},
    {"Radar", 185, Task, RadarMain},
    {"Tests", 70, Server, StartTestsServer},
    {"Graphics", 180, Server, StartGraphicsServer},
    {"DataStorage", 160, Task, DataStorageMain},
    {"MenuServer", 150, Server, StartMenuServer},
    {"ModeServer", 150, Server, StartModeServer},
    {"Flash", 145, Task, FlashMain},
    {"EventGenerator", 140, Task, EventGeneratorMain},
    {"NMEA 2000", 135, Task, N2kMain},
    {"Alarms", 130, Server, StartAlarmsServer},
    {"Plotter", 125, Task, PlotterMain},
    {"GroupManager", 100, Task, GroupManagerMain},
    {"SerialServer", 100, Server, StartSerialServer},
    {"GPS", 100, Server, StartGpsServer},
    {"Navigation", 100, Server, StartNavigationServer},
    {"FlashProgrammer", 90, Task, FlashProgrammerMain},
    {"WindowCalculation", 62, Task, WindowCalculationMain},
    {"SunMoon", 60, Server, StartSunMoonServer},
    {"Database", 55, Task, DatabaseMain},
    {"Overlay Data", 50, Task, OverlayDataMain},
    {"DatabaseDrawing", 30, Task, DatabaseDrawingMain},
    {"PlotterDrawing", 30, Task, PlotterDrawingMain},
    {"DataSearch", 30, Task, DataSearchMain},
    {"Compaction", 30, Task, CompactionMain},
    {"Ethernet", 30, Task, UnitServicesMain},
};

}  // namespace

std::span<const tTaskRow> TaskTable() { return kTable; }
