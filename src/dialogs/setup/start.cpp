#include "dialogs/setup/start.h"

#include "dialogs/setup/clocks/clock_dialogs.h"
#include "dialogs/setup/gps/gps_dialogs.h"
#include "dialogs/setup/map/map_settings_dialogs.h"
#include "dialogs/setup/ports/port_dialogs.h"
#include "dialogs/setup/position/position_dialogs.h"
#include "dialogs/setup/system_dialogs.h"

void StartSetupDialogs() {
  AddSystemDialogs();

  AddCommPortsScreen();
  AddNmeaOutputScreen();

  AddGpsAlarmsScreen();
  AddGpsSimulatorScreens();
  AddInitializeGpsScreen();
  AddSatelliteListScreen();
  AddSteeringOverlay();

  AddCoordSystemScreens();
  AddLoranTdScreen();
  AddMapDatumScreen();
  AddMapFixScreen();

  AddAlarmClockScreen();
  AddTimerScreens();
  AddTripCalculatorScreen();

  AddMapDataScreen();
  AddMapOrientationScreen();
}
