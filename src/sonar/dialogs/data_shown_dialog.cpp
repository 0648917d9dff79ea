#include "sonar/dialogs/sonar_dialog.h"
#include "sonar/page_settings.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;
enum {
  kDepth,
  kSpeed,
  kDistance,
  kTemperature,
  kTemperature2,
  kTemperature3,
  kZoomBar,
  kZoneBar,
  kTitle
};

// clang-format off
constexpr tControlTemplate kControls[] = {
    {DropDownList, kDepth, {16, 32, 225, 57}, "Depth",
     "Sets the size of the digital depth on the sonar chart."},
    {CheckBox, kSpeed, {16, 112, 337, 25}, "Water Speed", "Shows the water speed on the sonar chart."},
    {CheckBox, kDistance, {16, 152, 329, 25}, "Water Distance",
     "Shows the water distance on the sonar chart."},
    {CheckBox, kTemperature, {16, 192, 273, 25}, "Water Temperature",
     "Shows the water temperature on the sonar chart."},
    {CheckBox, kTemperature2, {16, 232, 225, 25}, "Temperature 2",
     "Shows temperature 2 on the sonar chart."},
    {CheckBox, kTemperature3, {16, 272, 225, 25}, "Temperature 3",
     "Shows temperature 3 on the sonar chart."},
    {CheckBox, kZoomBar, {16, 312, 225, 25}, "Zoom Bar", "Shows the zoom bar on the sonar chart."},
    {CheckBox, kZoneBar, {16, 352, 321, 25}, "Zone Alarm Bar",
     "Shows the zone alarm bar on the sonar chart."},
    {Title, kTitle, {}, "Chart Data Shown"},
};
// clang-format on

using tShown = tSonarChartDataShown;
constexpr std::pair<int, bool tShown::*> kBoxes[] = {{kSpeed, &tShown::waterSpeed},
                                                     {kDistance, &tShown::waterDistance},
                                                     {kTemperature, &tShown::waterTemperature},
                                                     {kTemperature2, &tShown::temperature2},
                                                     {kTemperature3, &tShown::temperature3},
                                                     {kZoomBar, &tShown::zoomBar},
                                                     {kZoneBar, &tShown::zoneAlarmBar}};

class tDataShownDialog : public tSonarDialog {
 public:
  explicit tDataShownDialog(const tWindowOrder& order) : tSonarDialog(order, tSize{368, 400}) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    const tShown shown = kSonarChartDataShown.Load();
    Offer(kDepth, {"Off", "Small", "Medium", "Large"});
    Control<tDropDownList>(kDepth).SetSelection(shown.depthSize);
    for (const auto& [box, isShown] : kBoxes) Check(box, shown.*isShown);
    for (const int id : {kDepth, kSpeed, kDistance, kTemperature}) {
      Control(id).SetEnabled(!ArePagesShown(tPages::Flasher));
    }
  }

  void OnControlChanged(int) override {
    tShown shown = kSonarChartDataShown.Load();
    shown.depthSize = Control<tDropDownList>(kDepth).GetSelection();
    for (const auto& [box, isShown] : kBoxes) shown.*isShown = IsChecked(box);
    kSonarChartDataShown.Save(shown);
    Shell().NotifyDisplaySettingsChanged();
  }
};

}  // namespace

void AddChartDataShownDialog() { AddWindow<tDataShownDialog>(kChartDataShownDialog); }
