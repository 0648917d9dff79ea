#include "dialogs/nav/trails/trail_options_screen.h"

#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/radio_button.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_names.h"
#include "userdata/settings/trail_recording.h"

namespace {

using enum tControlKind;
// clang-format off
enum {
  kUpdate,
  kAuto, kByTime, kByDistance,  // in the order of tTrailCriterion
  kDistance, kRate, kTitle, kFrame, kSeconds, kDistanceUnit
};

constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Trail Options"},
    {CheckBox, kUpdate, {24, 32, 253, 25}, "Update Active Trail",
     "Check to add your current travel to the active trail."},
    {GroupBox, kFrame, {7, 61, 273, 125}, "Update Criteria"},
    {RadioButton, kAuto, {31, 88, 237, 25}, "Auto",
     "Updates the active plot trail when needed to accurately represent the trail with as few "
     "points as possible."},
    {RadioButton, kByTime, {31, 120, 237, 25}, "Time##between trail points",
     "Save trail points at the set time interval."},
    {RadioButton, kByDistance, {31, 152, 237, 25}, "Distance",
     "Save trail points that are a set distance apart."},
    {NumberEntry, kRate, {17, 196, 201, 57}, "Update Rate",
     "The time that must elapse before a new trail point is saved. Only used if the update "
     "criteria is set to time."},
    {Label, kSeconds, {232, 228, 49, 25}, "sec"},
    {NumberEntry, kDistance, {17, 196, 201, 57}, "Update Distance",
     "The distance that must be traveled before a new trail point is saved. Only used if the "
     "update criteria is set to distance."},
    {Label, kDistanceUnit, {232, 228, 49, 25}},
};
// clang-format on

class tTrailOptionsScreen : public tWindow {
 public:
  explicit tTrailOptionsScreen(tWindow& parent)
      : tWindow(tRef<tWindow>(&parent), kTrailOptionsDialog, tSize{293, 273}) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    Control<tCheckBox>(kUpdate).SetChecked(recording.on);
    Control<tRadioButton>(kAuto + static_cast<int>(recording.criterion)).SetSelected(true);
    Control<tNumberEntry>(kRate).SetFormat(0, 9999);
    Control<tNumberEntry>(kRate).SetValue(recording.seconds);
    auto& distance = Control<tNumberEntry>(kDistance);
    distance.SetFormat(0, 99, 2);
    distance.SetFloat(unit.Shown(recording.nauticalMiles));
    shownDistance = distance.GetFloat();
    Control(kDistanceUnit).SetLabel(Tr(unit.name));
    OnControlChanged(kAuto);
  }

  void OnControlChanged(int) override {
    for (const int id : {kRate, kSeconds}) Control(id).SetVisible(IsSelected(kByTime));
    for (const int id : {kDistance, kDistanceUnit}) Control(id).SetVisible(IsSelected(kByDistance));
  }

  void TakeEntries() override {
    recording.on = Control<tCheckBox>(kUpdate).IsChecked();
    for (int id = kAuto; id <= kByDistance; ++id) {
      if (IsSelected(id)) recording.criterion = tTrailCriterion{id - kAuto};
    }
    recording.seconds = Control<tNumberEntry>(kRate).GetValue();
    const double distance = Control<tNumberEntry>(kDistance).GetFloat();
    if (distance != shownDistance) recording.nauticalMiles = unit.Stored(distance);
    kTrailRecording.Save(recording);
    kTrailRecording.Commit();
    Shell().NotifyDisplaySettingsChanged();
  }

 private:
  bool IsSelected(int id) const { return Control<tRadioButton>(id).IsSelected(); }

  const tMeasure unit = kUnitSettings.Load().Distance();
  tTrailRecording recording = kTrailRecording.Load();
  double shownDistance = 0;
};

}  // namespace

void OpenTrailOptions(tWindow& parent) { OpenPopup<tTrailOptionsScreen>(parent); }
