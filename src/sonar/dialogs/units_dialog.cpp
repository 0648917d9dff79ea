#include "sonar/dialogs/sonar_dialog.h"
#include "ui/toolkit/radio_button.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;
enum tGroup { kDepths, kDistances, kTemperatures, kVolumes, kPressures };
enum {
  kFeet,
  kFathoms,
  kMeters,
  kStatute,
  kNautical,
  kMetric,
  kFahrenheit,
  kCelsius,
  kGallons,
  kLiters,
  kInchesHg,
  kMillibars,
  kPsi,
  kTitle,
  kFirstBox
};

constexpr const char* kDepthHelp = "Sets the depth units.";
constexpr const char* kDistanceHelp = "Sets the speed and distance units.";

// clang-format off
constexpr tControlTemplate kControls[] = {
    {GroupBox, kFirstBox + 0, {8, 32, 185, 137}, "Depth"},
    {GroupBox, kFirstBox + 1, {208, 32, 225, 137}, "Speed and Distance"},
    {GroupBox, kFirstBox + 2, {8, 184, 185, 105}, "Temperature"},
    {GroupBox, kFirstBox + 3, {208, 184, 225, 105}, "Volume##of liquids"},
    {GroupBox, kFirstBox + 4, {8, 304, 185, 129}, "Pressure"},
    {RadioButton, kFeet, {32, 64, 129, 25}, "Feet", kDepthHelp, {}, kDepths},
    {RadioButton, kFathoms, {32, 96, 105, 25}, "Fathoms", kDepthHelp, {}, kDepths},
    {RadioButton, kMeters, {32, 128, 145, 25}, "Meters", kDepthHelp, {}, kDepths},
    {RadioButton, kStatute, {232, 64, 177, 25}, "Statute", kDistanceHelp, {}, kDistances},
    {RadioButton, kNautical, {232, 96, 177, 25}, "Nautical", kDistanceHelp, {}, kDistances},
    {RadioButton, kMetric, {232, 128, 185, 25}, "Metric", kDistanceHelp, {}, kDistances},
    {RadioButton, kFahrenheit, {32, 216, 157, 25}, "Fahrenheit", "Sets the temperature scale.", {},
     kTemperatures},
    {RadioButton, kCelsius, {32, 248, 121, 25}, "Celsius", "Sets the temperature units.", {},
     kTemperatures},
    {RadioButton, kGallons, {232, 216, 121, 25}, "Gallons", "", {}, kVolumes},
    {RadioButton, kLiters, {232, 248, 113, 25}, "Liters", "", {}, kVolumes},
    {RadioButton, kInchesHg, {32, 336, 153, 25}, "Inches Hg", "", {}, kPressures},
    {RadioButton, kMillibars, {32, 368, 145, 25}, "Millibars", "", {}, kPressures},
    {RadioButton, kPsi, {32, 400, 121, 25}, "PSI", "", {}, kPressures},
    {Title, kTitle, {}, "Units of Measure"},
};
// clang-format on

/** Calls `visit` with each button, the setting that it is for, and what it makes of that. */
void ForEachButton(tUnitSettings& units, const auto& visit) {
  visit(kFeet, units.depth, tDepthUnit::Feet);
  visit(kFathoms, units.depth, tDepthUnit::Fathoms);
  visit(kMeters, units.depth, tDepthUnit::Meters);
  visit(kStatute, units.distance, tDistanceUnit::Statute);
  visit(kNautical, units.distance, tDistanceUnit::Nautical);
  visit(kMetric, units.distance, tDistanceUnit::Metric);
  visit(kFahrenheit, units.temperature, tTemperatureUnit::Fahrenheit);
  visit(kCelsius, units.temperature, tTemperatureUnit::Celsius);
  visit(kGallons, units.volume, tVolumeUnit::Gallons);
  visit(kLiters, units.volume, tVolumeUnit::Liters);
  visit(kInchesHg, units.pressure, tPressureUnit::InchesHg);
  visit(kMillibars, units.pressure, tPressureUnit::Millibars);
  visit(kPsi, units.pressure, tPressureUnit::Psi);
}

/** The short form of the unit's own dialog. A unit that it has no button for stays. */
class tSonarUnitsDialog : public tSonarDialog {
 public:
  explicit tSonarUnitsDialog(const tWindowOrder& order) : tSonarDialog(order, tSize{441, 453}) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    tUnitSettings units = kUnitSettings.Load();
    ForEachButton(units, [&](int button, auto setting, auto unit) {
      Control<tRadioButton>(button).SetSelected(setting == unit);
    });
  }

 private:
  void TakeEntries() override {
    tUnitSettings units = kUnitSettings.Load();
    ForEachButton(units, [&](int button, auto& setting, auto unit) {
      if (Control<tRadioButton>(button).IsSelected()) setting = unit;
    });
    units.metric = units.distance == tDistanceUnit::Metric;
    units.altitude = units.metric ? tAltitudeUnit::Meters : tAltitudeUnit::Feet;
    kUnitSettings.Save(units);
    kUnitSettings.Commit();
    Shell().NotifyDisplaySettingsChanged();
  }
};

}  // namespace

void AddSonarUnitsDialog() { AddWindow<tSonarUnitsDialog>(kSonarUnitsDialog); }
