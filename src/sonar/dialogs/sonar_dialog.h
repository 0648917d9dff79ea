#pragma once

#include "core/unit_settings.h"
#include "ui/toolkit/window.h"

/** A dialog of the sonar. Most changes apply at once, so that the chart behind it follows; closing
 *  it, in whatever way, makes them last. */
class tSonarDialog : public tWindow {
 public:
  using tWindow::tWindow;

 protected:
  bool IsChecked(int box) const;
  void Check(int box, bool on);
  /** Fills a drop-down list with these English names in the user's language. */
  void Offer(int list, std::initializer_list<const char*> names);
  /** Sets up an entry of whole numbers from 0 on. */
  void ShowNumber(int entry, int highest, int value);
  int Number(int entry) const;

  /** The user's, when the dialog opened. */
  const tDepthUnit depthUnit = kUnitSettings.Load().depth;
  const tMeasure depthMeasure = kUnitSettings.Load().Depth();
};

// Each adds its windows to the factory.
void AddSonarAlarmsDialog();
void AddSonarCalibrationDialogs();
void AddChartDataShownDialog();
void AddChartLimitsDialog();
void AddDepthRangeDialog();
void AddLevelPopups();
void AddSonarDebugDialog();
void AddSonarFeaturesDialog();
void AddSonarRecordingDialogs();
void AddSonarUnitsDialog();
void AddTransducerDialog();
