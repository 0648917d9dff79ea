#include "sonar/start.h"

#include "sonar/dialogs/sonar_dialog.h"
#include "sonar/pages/sonar_page.h"
#include "sonar/sonar_items.h"
#include "sonar/sonar_task.h"

void StartSonar() {
  StartSonarService();
  AddSonarItems();
  AddSonarChartPages();
  AddFlasherPages();
  AddChartDataShownDialog();
  AddChartLimitsDialog();
  AddDepthRangeDialog();
  AddLevelPopups();
  AddSonarAlarmsDialog();
  AddSonarCalibrationDialogs();
  AddSonarDebugDialog();
  AddSonarFeaturesDialog();
  AddSonarRecordingDialogs();
  AddSonarUnitsDialog();
  AddTransducerDialog();
}
