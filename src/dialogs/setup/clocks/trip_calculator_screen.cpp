#include <algorithm>

#include "core/geo/rounding.h"
#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "dialogs/setup/clocks/clock_dialogs.h"
#include "dialogs/setup/settings_dialog.h"
#include "nav/navigator/trip_meter.h"
#include "nav/present.h"
#include "services/eventgen/event_generator.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/formatted_entry.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/window_factory.h"

namespace {

using enum tControlKind;

// clang-format off
enum {
  kOn, kThreshold, kResetAll, kResetAverage, kResetFastest, kResetTime, kResetDistance,
  kSpeed, kAverage, kFastest, kTime, kDistance,
  kThresholdUnit, kSpeedUnit, kAverageUnit, kFastestUnit, kDistanceUnit, kTitle
};
// clang-format on
constexpr tControlTemplate kControls[] = {
    {CheckBox, kOn, {24, 40, 265, 38}, "Trip Active"},
    {NumberEntry, kThreshold, {24, 88, 201, 57}, "Speed Threshold"},
    {Label, kThresholdUnit, {232, 120, 57, 25}},
    {PushButton,
     kResetAll,
     {16, 168, 265, 33},
     "Reset Trip##of the trip calculator",
     "Reset all trip information."},
    {PushButton, kResetAverage, {16, 224, 265, 33}, "Reset Average Speed"},
    {PushButton, kResetFastest, {16, 280, 265, 33}, "Reset Maximum Speed"},
    {PushButton, kResetTime, {16, 336, 265, 33}, "Reset Trip Time"},
    {PushButton, kResetDistance, {16, 392, 265, 33}, "Reset Trip Distance"},
    {NumberEntry, kSpeed, {304, 48, 185, 57}, "Current Speed"},
    {Label, kSpeedUnit, {496, 80, 57, 25}},
    {NumberEntry, kAverage, {304, 128, 185, 57}, "Average Speed"},
    {Label, kAverageUnit, {496, 160, 57, 25}},
    {NumberEntry, kFastest, {304, 208, 185, 57}, "Maximum Speed"},
    {Label, kFastestUnit, {496, 240, 57, 25}},
    {FormattedEntry, kTime, {304, 288, 185, 57}, "Trip Time"},
    {NumberEntry, kDistance, {304, 368, 185, 57}, "Trip Distance"},
    {Label, kDistanceUnit, {496, 400, 49, 25}},
    {Title, kTitle, {}, "Trip Calculator"},
};

constexpr double kLargest = 999'999'999.9;

class tTripCalculatorScreen : public tSettingsDialog {
 public:
  explicit tTripCalculatorScreen(const tWindowOrder& order)
      : tSettingsDialog(order, {561, 449}, kTripCalculator.number) {
    events = {kGpsSecondEvent, kNavigationEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    const tTripCalculator settings = kTripCalculator.Load();
    Control<tCheckBox>(kOn).SetChecked(settings.on);
    Number(kThreshold).SetValue(RoundToInt32(units.Speed().Shown(settings.slowest)));
    for (const int id : {kThresholdUnit, kSpeedUnit, kAverageUnit, kFastestUnit}) {
      Control(id).SetLabel(Tr(units.Speed().name));
    }
    Control(kDistanceUnit).SetLabel(Tr(units.Distance().name));
    for (const int id : {kSpeed, kAverage, kFastest, kDistance}) {
      Number(id).SetFormat(0, static_cast<int>(kLargest), 2);
    }
    Control<tFormattedEntry>(kTime).SetFormat(tTimeFormat::Elapsed);
    for (int id = kSpeed; id <= kDistance; ++id) Control(id).SetFocusable(false);
  }

  void Draw() override {
    ShowTrip();
    tSettingsDialog::Draw();
  }

  void OnControlChanged(int id) override {
    if (IsEditing()) return;
    tTripCalculator settings = kTripCalculator.Load();
    settings.on = Control<tCheckBox>(kOn).IsChecked();
    if (id == kThreshold) settings.slowest = units.Speed().Stored(Number(id).GetValue());
    kTripCalculator.Save(settings);
  }

  void OnControlActivated(int id) override {
    if (id == kThreshold) return;
    const auto resets = [id](int button) { return id == button || id == kResetAll; };
    const auto guard = Guard();
    tTripData trip = ShownTrip();
    if (resets(kResetAverage)) trip.averageSpeed = trip.speeds = 0;
    if (resets(kResetFastest)) trip.fastest = 0;
    if (resets(kResetTime)) trip.seconds = 0;
    if (resets(kResetDistance)) trip.distance = trip.secondDistance = 0;
    SetShownTrip(trip);
  }

 private:
  tNumberEntry& Number(int id) const { return Control<tNumberEntry>(id); }

  void ShowTrip() {
    const auto guard = Guard();
    const tTripData trip = ShownTrip();
    const tGpsFix& fix = Present().nav.fix;
    const tMeasure& speed = units.Speed();
    if (fix.valid && fix.hasMotion) {
      Number(kSpeed).SetFloat(speed.Shown(fix.speedKnots));
    } else {
      Number(kSpeed).ShowInstead({});
    }
    Number(kAverage).SetFloat(speed.Shown(trip.averageSpeed));
    Number(kFastest).SetFloat(speed.Shown(trip.fastest));
    Number(kDistance).SetFloat(std::min(units.Distance().Shown(trip.secondDistance), kLargest));
    Control<tFormattedEntry>(kTime).SetTime(tDateTime(trip.seconds));
  }

  const tUnitSettings units = kUnitSettings.Load();
};

}  // namespace

void AddTripCalculatorScreen() { AddWindow<tTripCalculatorScreen>(kTripCalculatorDialog); }
