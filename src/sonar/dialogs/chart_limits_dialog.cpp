#include <algorithm>

#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "sonar/dialogs/sonar_dialog.h"
#include "sonar/presets.h"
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
    const int upper = RoundToInt32(depthMeasure.Shown(range.upperLimit));
    const int lower =
        RoundToInt32(depthMeasure.Shown(ShownLowerLimit(range.upperLimit, range.lowerLimit)));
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
    const auto upper = static_cast<float>(depthMeasure.Stored(Number(kUpper)));
    const float lower =
        RequestedLowerLimit(upper, static_cast<float>(depthMeasure.Stored(Number(kLower))));
    if (upper != 0 || !DepthFitsRange(lower, CurrentDepth().value_or(0))) SwitchAutoRangeOff();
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
