#include "radar/dialogs/radar_dialog.h"
#include "radar/picture/radar_colours.h"
#include "radar/radar_manager.h"
#include "radar/radar_page_mode.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/radio_button.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_factory.h"

namespace {

using enum tControlKind;
enum {
  kHeadUp,  // as tRadarInstallation::tOrientation
  kNorthUp,
  kCourseUp,
  kColours,
  kHeadingLine,
  kDelay,
  kTune,
  kZone,
  kBang,
  kPark,
  kTitle,
  kOrientationBox
};

constexpr tControlTemplate kControls[] = {
    {GroupBox, kOrientationBox, {12, 36, 237, 125}, "Radar Orientation"},
    {RadioButton, kHeadUp, {24, 64, 217, 25}, "Heading Up", "", {.right = kHeadingLine}},
    {RadioButton, kNorthUp, {24, 96, 217, 25}, "North Up"},
    {RadioButton, kCourseUp, {24, 128, 217, 25}, "Course Up"},
    {DropDownList, kColours, {12, 172, 237, 57}, "Radar Color Scheme"},
    {PushButton, kHeadingLine, {260, 36, 237, 29}, "Adjust Heading Line"},
    {PushButton, kDelay, {260, 76, 237, 29}, "Adjust Trigger Delay"},
    {PushButton, kTune, {260, 116, 237, 29}, "Adjust Tune"},
    {PushButton, kZone, {260, 156, 237, 29}, "Adjust Transmit Off Zone"},
    {PushButton, kBang, {260, 196, 237, 29}, "Adjust Main Bang Suppression"},
    {PushButton, kPark, {260, 236, 237, 29}, "Adjust Antenna Park"},
    {Title, kTitle, {}, "Radar Setup"},
};

constexpr std::pair<int, tWindowKey> kOpens[] = {{kDelay, kTriggerDelayDialog},
                                                 {kTune, kRadarTuneDialog},
                                                 {kZone, kTransmitOffZoneDialog},
                                                 {kBang, kMainBangDialog},
                                                 {kPark, kAntennaParkDialog}};

/** So often WPT takes the service department to what the scanner tells of itself. */
constexpr int kServicePresses = 5;

class tRadarSetupDialog : public tRadarDialog {
 public:
  explicit tRadarSetupDialog(const tWindowOrder& order)
      : tRadarDialog(order, AtLeftEdge({511, 279})) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    const tScannerStatus scanner = Radar().Status();
    const tScannerModel& model = scanner.model;
    const std::pair<int, bool> offered[] = {
        {kHeadUp, true},
        {kNorthUp, false},
        {kCourseUp, false},
        {kHeadingLine, true},
        {kDelay, model.steps[kTriggerDelay] != tScannerModel::kNoSteps},
        {kTune, false},
        {kZone, model.hasTransmitOffZone},
        {kBang, model.steps[kMainBang] != tScannerModel::kNoSteps},
        {kPark, model.hasAntennaPark}};
    const bool isAdjustable = scanner.isAlive && !kDemoModeSetting.Load().on;
    for (const auto& [id, isOffered] : offered) Control(id).SetEnabled(isOffered && isAdjustable);

    Control<tRadioButton>(kRadarInstallation.Load().orientation).SetSelected(true);
    for (int i = 0; i < tRadarColourScheme::kCount; ++i) Colours().AddItem(RadarPalette({i}).name);
    Colours().SetSelection(kRadarColourScheme.Load().index);
  }

  void OnControlChanged(int id) override {
    if (id == kColours) kRadarColourScheme.Save({Colours().GetSelection()});
  }

  void OnControlActivated(int id) override {
    if (id < kHeadingLine) return;
    Close();
    if (id == kHeadingLine) SetRadarPageMode(tRadarPageMode::AlignHeading);
    for (const auto& [button, dialog] : kOpens) {
      if (button == id) Shell().OpenWindow(dialog);
    }
  }

  void OnWpt(bool pressed) override {
    if (!pressed && ++servicePresses >= kServicePresses) Shell().OpenWindow(kRadarInfoDialog);
  }

 private:
  tDropDownList& Colours() const { return Control<tDropDownList>(kColours); }

  void TakeEntries() override {
    ChangeRadarSetting(kRadarInstallation, [&](tRadarInstallation& installation) {
      for (const int id : {kHeadUp, kNorthUp, kCourseUp}) {
        if (!Control<tRadioButton>(id).IsSelected()) continue;
        installation.orientation = static_cast<tRadarInstallation::tOrientation>(id);
      }
    });
    kRadarInstallation.Commit();
    kRadarColourScheme.Commit();
    Shell().NotifyDisplaySettingsChanged();
  }

  int servicePresses = 0;
};

}  // namespace

void AddRadarSetupDialog() { AddWindow<tRadarSetupDialog>(kRadarSetupDialog); }
