#include "dialogs/nav/start.h"

#include "dialogs/nav/finds/finds.h"
#include "dialogs/nav/own_data_screens.h"
#include "dialogs/nav/radar_target_dialog.h"
#include "dialogs/nav/tides/tide_dialogs.h"

void StartNavDialogs() {
  AddOwnDataScreens();
  AddRadarTargetDialog();
  AddSunMoonScreen();
  AddTideStationScreen();
  AddCurrentStationScreen();
  AddFindScreens();
}
