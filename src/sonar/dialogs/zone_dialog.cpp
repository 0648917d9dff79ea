#include "sonar/dialogs/zone_dialog.h"

#include <algorithm>

#include "core/geo/rounding.h"
#include "sonar/dialogs/sonar_dialog.h"
#include "sonar/page_settings.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/radio_button.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/sonar_chart.h"
#include "userdata/settings/water_sensors.h"

namespace {

using enum tControlKind;
enum { kUpper, kLower, kTitle };

constexpr tControlTemplate kControls[] = {
    {RadioButton,
     kUpper,
     {24, 32, 185, 25},
     "Upper Limit",
     "Set to adjust the upper limit of the zone alarm. Use the up and down arrow keys to adjust "
     "the limit."},
    {RadioButton,
     kLower,
     {232, 32, 177, 25},
     "Lower Limit",
     "Set to adjust the lower limit of the zone alarm. Use the up and down arrow keys to adjust "
     "the limit."},
    {Title, kTitle, {}, "Adjust Zone Alarm"},
};

// In rows of the chart.
constexpr int kThinnestZone = 10;
constexpr int kLongestStep = 20;

void ShowZoneOnChart(bool on) {
  tSonarChartDataShown shown = kSonarChartDataShown.Load();
  shown.zoneAlarmAdjusting = on;
  kSonarChartDataShown.Save(shown);
}

class tZoneDialog : public tSonarDialog {
 public:
  explicit tZoneDialog(const tRef<tWindow>& dialog)
      : tSonarDialog(dialog, kZoneAlarmDialog, tSize{425, 73}) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    Shell().CloseAllMenus();
    HideDialogs(true);
    ShowZoneOnChart(true);
    tGroupManagerProxy().SelectModeGroup(tPages::SonarChart);
    Choose(kUpper);
  }

  /** An edge that lies off the chart is moved from its end, but stays where it is until then. */
  void OnDataChanged() override {
    const tSonarRange range = LoadOfPreset(kSonarRange);
    chartTop = range.upperLimit;
    feetPerRow = (ShownLowerLimit(chartTop, range.lowerLimit) - chartTop) / kScaleRows;
    const tSonarAlarmSettings alarms = kSonarAlarmSettings.Load();
    rows[kUpper] = std::clamp(RowOf(alarms.zoneTop), 0, kScaleRows - kThinnestZone);
    rows[kLower] = std::clamp(RowOf(alarms.zoneBottom), rows[kUpper] + kThinnestZone, kScaleRows);
  }

  void OnUp(bool pressed) override { OnUpOrDown(-1, pressed); }
  void OnDown(bool pressed) override { OnUpOrDown(1, pressed); }
  void OnLeft(bool pressed) override { OnLeftOrRight(kUpper, pressed); }
  void OnRight(bool pressed) override { OnLeftOrRight(kLower, pressed); }

  /** Also when the shell has taken it away. */
  void OnHide() override {
    ShowZoneOnChart(false);
    HideDialogs(false);
    RequestFullRedraw();
  }

 private:
  int RowOf(float feet) const { return RoundToInt32((feet - chartTop) / feetPerRow); }

  void HideDialogs(bool on) {
    for (tRef<tWindow> dialog = Parent(); dialog; dialog = dialog->Parent()) dialog->SetHidden(on);
  }

  void Choose(int edge) {
    SetFocus(edge);
    for (const int id : {kUpper, kLower}) Control<tRadioButton>(id).SetSelected(id == edge);
  }

  void MoveEdge(int edge, int row) {
    if (row == rows[edge]) return;
    rows[edge] = row;
    tSonarAlarmSettings alarms = kSonarAlarmSettings.Load();
    (edge == kUpper ? alarms.zoneTop : alarms.zoneBottom) =
        chartTop + static_cast<float>(row) * feetPerRow;
    kSonarAlarmSettings.Save(alarms);
  }

  void OnLeftOrRight(int edge, bool pressed) {
    if (!pressed) return;
    if (edge == Focus()) return BeepOnce();
    Choose(edge);
    RequestRedraw();
  }

  void OnUpOrDown(int direction, bool pressed) {
    step = pressed ? std::min(step + 1, kLongestStep) : 0;
    if (!pressed) return;
    const int edge = Focus();
    const int wanted = rows[edge] + direction * step;
    MoveEdge(edge, edge == kUpper ? std::clamp(wanted, 0, rows[kLower] - kThinnestZone)
                                  : std::clamp(wanted, rows[kUpper] + kThinnestZone, kScaleRows));
    if (rows[edge] != wanted) BeepOnce();
    RequestFullRedraw();
  }

  void TakeEntries() override {
    kSonarAlarmSettings.Commit();
    tDataStorageProxy()->SetModeCurrentGroup(kSonarMode, sonarGroupBefore);
    tGroupManagerProxy().SelectModeGroup(modeBefore, groupBefore);
  }

  const int modeBefore = tDataStorageProxy()->GetCurrentMode();
  const int groupBefore = tDataStorageProxy()->GetModeCurrentGroup(modeBefore);
  const int sonarGroupBefore = tDataStorageProxy()->GetModeCurrentGroup(kSonarMode);
  float chartTop = 0;  // feet
  float feetPerRow = 1;
  std::array<int, 2> rows{};  // of the two edges
  int step = 0;
};

}  // namespace

void AdjustZoneAlarm(const tRef<tWindow>& dialog) { OpenPopup<tZoneDialog>(dialog); }
