#include "radar/start.h"

#include "radar/dialogs/radar_dialog.h"
#include "radar/pages/radar_page.h"
#include "radar/radar_items.h"
#include "radar/radar_task.h"

void StartRadar() {
  StartRadarService();
  AddRadarItems();
  AddRadarPage();
  AddMarkerSelector();
  AddRadarInfoDialogs();
  AddRadarInstallationDialogs();
  AddRadarLevelDialogs();
  AddRadarListDialogs();
  AddRadarPowerNotice();
  AddRadarRecordingDialogs();
  AddRadarSetupDialog();
}
