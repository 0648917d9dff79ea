#include "core/geo/rounding.h"
#include "core/text/translate.h"
#include "sonar/dialogs/sonar_dialog.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/settings/water_sensors.h"

namespace {

using enum tControlKind;
enum { kEntry, kUnit };

constexpr tControlTemplate kSpeedControls[] = {
    {NumberEntry,
     kEntry,
     {24, 8, 273, 57},
     "Calibrate Speed",
     "Enter the percentage to increase or decrease the speed measurement."},
    {Label, kUnit, {304, 40, 25, 25}, "%"},
};

constexpr tControlTemplate kKeelControls[] = {
    {NumberEntry,
     kEntry,
     {24, 8, 273, 57},
     "Keel Offset",
     "Sets the difference in depth of the keel from the transducer. Minus for a keel below it."},
    {Label, kUnit, {304, 40, 49, 17}},
};

class tCalibrationDialog : public tSonarDialog {
 public:
  using tSonarDialog::tSonarDialog;

  void OnControlChanged(int) override {
    tSonarCalibration calibration = kSonarCalibration.Load();
    Take(calibration);
    kSonarCalibration.Save(calibration);
    Shell().NotifyDisplaySettingsChanged();
  }

 protected:
  virtual void Take(tSonarCalibration& calibration) const = 0;
  tNumberEntry& Entry() const { return Control<tNumberEntry>(kEntry); }

 private:
  void TakeEntries() override { kSonarCalibration.Commit(); }
};

class tCalibrateSpeedDialog : public tCalibrationDialog {
 public:
  explicit tCalibrateSpeedDialog(const tWindowOrder& order)
      : tCalibrationDialog(order, tSize{345, 89}) {}

  void BuildControls() override { CreateControls(kSpeedControls); }

  void Open() override {
    Entry().SetFormat(-99, 99, 0, true);
    Entry().SetValue(kSonarCalibration.Load().speedPercent);
  }

 private:
  void Take(tSonarCalibration& calibration) const override {
    calibration.speedPercent = static_cast<std::int16_t>(Entry().GetValue());
  }
};

class tKeelOffsetDialog : public tCalibrationDialog {
 public:
  explicit tKeelOffsetDialog(const tWindowOrder& order)
      : tCalibrationDialog(order, tSize{361, 89}) {}

  void BuildControls() override { CreateControls(kKeelControls); }

  void Open() override {
    constexpr int kLargestFeet = 32;
    const int largest = TruncateToInt32(depthMeasure.Shown(kLargestFeet));
    Entry().SetFormat(-largest, largest, 1, true);
    const double offset = depthMeasure.Shown(kSonarCalibration.Load().keelOffset);
    Entry().SetFloat(offset == 0 ? -0.0 : offset);  // most transducers sit above the keel
    Control(kUnit).SetLabel(Tr(depthMeasure.name));
  }

 private:
  void Take(tSonarCalibration& calibration) const override {
    calibration.keelOffset = static_cast<float>(depthMeasure.Stored(Entry().GetFloat()));
  }
};

}  // namespace

void AddSonarCalibrationDialogs() {
  AddWindow<tCalibrateSpeedDialog>(kCalibrateSpeedDialog);
  AddWindow<tKeelOffsetDialog>(kKeelOffsetDialog);
}
