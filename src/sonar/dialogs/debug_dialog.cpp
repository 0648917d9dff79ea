#include "sonar/dialogs/sonar_dialog.h"
#include "sonar/sonar_manager.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;
enum {
  kDetection,
  kNoBlanking,
  kParameters,
  kNoAutomaticRange,
  kFixColumn,
  kColumn,
  kFixPeriod,
  kPeriod,
  kPulse,
  kSecondWord,
  kPersistence,
  kHold,
  kSpare,
  kOutput,
  kTitle
};

constexpr tControlTemplate kControls[] = {
    {CheckBox, kDetection, {16, 32, 153, 25}, "Digital Depth"},
    {CheckBox, kNoBlanking, {16, 76, 121, 25}, "Fish ID"},
    {CheckBox, kParameters, {16, 120, 197, 25}, "Show Parameters"},
    {CheckBox, kNoAutomaticRange, {16, 164, 161, 25}, "Disable Digital"},
    {CheckBox, kFixColumn, {216, 32, 173, 25}, "Override Disc"},
    {NumberEntry, kColumn, {216, 64, 173, 49}, "Discrimination"},
    {CheckBox, kFixPeriod, {216, 120, 173, 25}, "Override Period"},
    {NumberEntry, kPeriod, {216, 148, 173, 49}, "Ping Period"},
    {NumberEntry, kPulse, {24, 216, 106, 56}, "BL"},
    {NumberEntry, kSecondWord, {12, 292, 90, 53}, "IntraCorr"},
    {NumberEntry, kPersistence, {112, 292, 88, 54}, "InterCorr"},
    {CheckBox, kHold, {220, 224, 194, 26}, "Override"},
    {CheckBox, kSpare, {220, 260, 166, 24}, "Misc Bool"},
    {NumberEntry, kOutput, {224, 296, 151, 50}, "Voltage"},
    {Title, kTitle, {}, "Sonar Debug"},
};

constexpr std::pair<int, bool tSonarTestOptions::*> kOptions[] = {
    {kDetection, &tSonarTestOptions::showsDetection},
    {kNoBlanking, &tSonarTestOptions::noBlanking},
    {kParameters, &tSonarTestOptions::showsParameters},
    {kNoAutomaticRange, &tSonarTestOptions::noAutomaticRange},
    {kFixColumn, &tSonarTestOptions::fixedPulseColumn},
    {kFixPeriod, &tSonarTestOptions::fixedPeriod}};

class tSonarDebugDialog : public tSonarDialog {
 public:
  explicit tSonarDebugDialog(const tWindowOrder& order) : tSonarDialog(order, tSize{429, 377}) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    const tSonarTestOptions options = kSonarTestOptions.Load();
    for (const auto& [box, option] : kOptions) Check(box, options.*option);
    const tSonarFixedValues fixed = Sonar().GetFixedValues();
    ShowNumber(kColumn, kLongestPulseColumn, fixed.pulseColumn);
    ShowNumber(kPeriod, 9999, fixed.periodMs);
    ShowNumber(kPulse, 9999, status.pulseLength);
    ShowNumber(kSecondWord, 9999, status.pulseSecondWord);
    ShowNumber(kPersistence, 9, status.persistence);
    ShowNumber(kOutput, 99, status.outputLevel);
  }

 private:
  void TakeEntries() override {
    tSonarTestOptions options = kSonarTestOptions.Load();
    for (const auto& [box, option] : kOptions) options.*option = IsChecked(box);
    Sonar().SetFixedValues({Number(kColumn), Number(kPeriod)});
    kSonarTestOptions.Save(options);
    kSonarTestOptions.Commit();
    Sonar().SetFixedPingParameters(IsChecked(kHold));
    Sonar().SetTestPing({.frequency = status.frequency,
                         .pulseLength = Number(kPulse),
                         .periodMs = status.periodMs,
                         .outputLevel = Number(kOutput),
                         .pulseSecondWord = Number(kSecondWord),
                         .persistence = Number(kPersistence)});
  }

  const tSonarTestPing status = Sonar().GetPingStatus();
};

}  // namespace

void AddSonarDebugDialog() { AddWindow<tSonarDebugDialog>(kSonarDebugDialog); }
