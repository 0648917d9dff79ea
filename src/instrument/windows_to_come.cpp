#include "instrument/windows_to_come.h"

#include "core/text/translate.h"
#include "ui/toolkit/blank_page.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

struct tRow {
  tWindowKey key;
  const char* title;
};

// clang-format off
constexpr tRow kPages[] = {
    {kRadarPage, "Radar"},
};

constexpr tRow kDialogs[] = {
    {kFlasherOptionsDialog, "Flasher Options"},
    {kDgpsStatusDialog, "DGPS Status"},
    {kPowerSavingDialog, "Power Saving"},
    {kRadarSetupDialog, "Radar Setup"},
    {kRadarLogDialog, "Log Radar Data"},
    {kRadarAlarmsDialog, "Radar Alarms"},
    {kSeaClutterDialog, "Anti-Sea Clutter (STC)"},
    {kRainClutterDialog, "Anti-Rain Clutter (FTC)"},
    {kRadarGainDialog, "Gain"},
    {kRadarFeaturesDialog, "Radar Features"},
    {kInterferenceRejectionDialog, "Interference Rejection"},
    {kRadarRangeDialog, "Radar Range"},
    {kRadarInfoDialog, "Radar Information"},
    {kRadarSimulatorDialog, "Radar Simulator"},
    {kEchoTrailDialog, "Echo Trail Interval"},
};
// clang-format on

constexpr tRect kDialogPlace{160, 120, 639, 479};

}  // namespace

void AddWindowsToCome() {
  for (const tRow& row : kPages) {
    if (!HasWindow(row.key)) AddBlankWindow(row.key, row.title);
  }
  for (const tRow& row : kDialogs) {
    if (HasWindow(row.key)) continue;
    AddWindow(row.key, [&row](const tWindowOrder& order) -> tRef<tWindow> {
      tWindowOrder inMiddle = order;
      inMiddle.place = kDialogPlace;
      return MakeRef<tBlankPage>(inMiddle, Tr(row.title, order.language));
    });
  }
}
