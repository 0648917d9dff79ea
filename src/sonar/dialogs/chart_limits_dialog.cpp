#include <algorithm>

#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "sonar/dialogs/sonar_dialog.h"
#include "sonar/pages/depth_scale.h"
#include "sonar/presets.h"
#include "sonar/sonar_manager.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/depth_range.h"

namespace {

using enum tControlKind;
enum { kUpper, kLower, kTitle, kLowerUnit, kUpperUnit };

constexpr tControlTemplate kControls[] = {
    {NumberEntry,
     kUpper,
     {24, 32, 169, 57},
     "Upper Limit",
     "Sets the shallowest depth shown by the sonar chart."},
    {NumberEntry,
     kLower,
     {24, 112, 169, 57},
     "Lower Limit",
     "Sets the deepest depth shown by the sonar chart."},
    {Label, kUpperUnit, {200, 64, 33, 17}},
    {Label, kLowerUnit, {200, 144, 33, 17}},
    {Title, kTitle, {}, "Sonar Chart Limits"},
};

class tChartLimitsDialog : public tSonarDialog {
 public:
  explicit tChartLimitsDialog(const tWindowOrder& order) : tSonarDialog(order, tSize{241, 193}) {
    exitDiscards = true;
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    const tSonarRange range = LoadOfPreset(kSonarRange);
    const int deepest = std::min(TruncateToInt32(depthMeasure.Shown(tSonarRange::kDeepest)), 9999);
    const tDepthScale scale = tDepthScale::Of(range);
    const int upper = range.upperLimit == 0 ? 0 : RoundToInt32(scale.top);
    const int lower = RoundToInt32(scale.Bottom());
    ShowNumber(kUpper, deepest - leastSpan, upper);
    ShowNumber(kLower, deepest, std::max(lower, upper + leastSpan));
    before = Limits();
    for (const int unit : {kUpperUnit, kLowerUnit}) Control(unit).SetLabel(Tr(depthMeasure.name));
  }

  tString Complaint() const override {
    if (AreLimitsSound()) return {};
    return Tr("The lower limit must be at least %s %s below the upper limit.",
              {IntText(leastSpan), Tr(depthMeasure.name)});
  }

 private:
  std::pair<int, int> Limits() const { return {Number(kUpper), Number(kLower)}; }
  bool AreLimitsSound() const { return Number(kLower) - Number(kUpper) >= leastSpan; }

  void TakeEntries() override {
    if (Limits() == before) return;
    const tDepthScale scale = tDepthScale::Of({});
    const auto feet = [&](int entry) {
      return std::max(static_cast<float>(scale.Feet(Number(entry))), 0.0F);
    };
    const float upper = Number(kUpper) == 0 ? 0 : feet(kUpper);  // from the transducer on
    const float lower = RequestedLowerLimit(upper, feet(kLower));
    if (upper != 0 || !DepthFitsRange(lower, Sonar().GetDepth().value)) SwitchAutoRangeOff();
    ChangeOfPreset(kSonarRange, [&](tSonarRange& range) {
      range.upperLimit = upper;
      range.lowerLimit = lower;
      range.Mend();
    });
    CommitOfPreset(kSonarRange);
    Shell().NotifyDisplaySettingsChanged();
  }

  const int leastSpan = DepthRanges(depthUnit).front();
  std::pair<int, int> before;
};

}  // namespace

void AddChartLimitsDialog() { AddWindow<tChartLimitsDialog>(kChartLimitsDialog); }
