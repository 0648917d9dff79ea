#include "dialogs/setup/ports/port_dialogs.h"
#include "dialogs/setup/settings_dialog.h"
#include "kernel/host/device_model.h"
#include "nav/nmea0183/output.h"
#include "nav/serial/serial_settings.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/window_factory.h"

namespace {

using enum tControlKind;

enum { kGll, kRmc, kApb, kGga, kGsa, kDbt, kDpt, kMtw, kVlw, kVhw, kGpsBox, kSonarBox, kTitle };

/** By the ids of their boxes. */
constexpr std::uint32_t kSentences[] = {kSendGll,
                                        kSendRmc | kSendRmb,
                                        kSendApb,
                                        kSendGga,
                                        kSendGsa | kSendGsv,
                                        kSendDbt,
                                        kSendDpt,
                                        kSendMtw,
                                        kSendVlw,
                                        kSendVhw};

constexpr int kSonarTop = 192;

// clang-format off
constexpr tControlTemplate kGpsControls[] = {
    {Title, kTitle, {}, "Configure NMEA"},
    {GroupBox, kGpsBox, {16, 32, 393, 145}, "GPS"},
    {CheckBox, kGll, {32, 56, 161, 25}, "GLL",
     "Transmits latitude and longitude of present position, time of position fix, and status."},
    {CheckBox, kRmc, {32, 96, 161, 25}, "RMC and RMB", "Transmits navigation information messages."},
    {CheckBox, kApb, {32, 136, 161, 25}, "APB", "Transmits autopilot information."},
    {CheckBox, kGga, {232, 56, 169, 25}, "GGA", "Transmits time, position, and fix related data."},
    {CheckBox, kGsa, {232, 96, 169, 25}, "GSA and GSV",
     "Transmits fix mode, DOP values, and satellites in view information."},
};
constexpr tControlTemplate kSonarControls[] = {
    {GroupBox, kSonarBox, {16, kSonarTop, 393, 153}, "Sonar"},
    {CheckBox, kDbt, {32, 224, 161, 25}, "DBT", "Transmits the depth below the transducer."},
    {CheckBox, kDpt, {32, 264, 161, 25}, "DPT", "Transmits the depth."},
    {CheckBox, kMtw, {32, 304, 161, 25}, "MTW", "Transmits the water temperature."},
    {CheckBox, kVlw, {232, 224, 169, 25}, "VLW",
     "Transmits the distance traveled through water as measured by the paddle wheel."},
    {CheckBox, kVhw, {232, 264, 169, 25}, "VHW",
     "Transmits the water speed as measured by the paddle wheel."},
};
// clang-format on

class tNmeaOutputScreen : public tSettingsDialog {
 public:
  explicit tNmeaOutputScreen(const tWindowOrder& order)
      : tSettingsDialog(order, {425, ModelHasSonar() ? 361 : kSonarTop}, kBeaconSettings.number) {}

  void BuildControls() override {
    CreateControls(kGpsControls);
    if (ModelHasSonar()) CreateControls(kSonarControls);
  }

  void Open() override {
    const std::uint32_t sent = kBeaconSettings.Load().outputSentenceMask;
    for (int id = 0; id < boxes; ++id) Control<tCheckBox>(id).SetChecked(sent & kSentences[id]);
  }

 private:
  /** What the unit has no box for is not sent. */
  void TakeChoices() override {
    tBeaconSettings settings = kBeaconSettings.Load();
    settings.outputSentenceMask = 0;
    for (int id = 0; id < boxes; ++id) {
      if (Control<tCheckBox>(id).IsChecked()) settings.outputSentenceMask |= kSentences[id];
    }
    kBeaconSettings.Save(settings);
  }

  const int boxes = ModelHasSonar() ? kVhw + 1 : kDbt;
};

}  // namespace

void AddNmeaOutputScreen() { AddWindow<tNmeaOutputScreen>(kNmeaOutputDialog); }
