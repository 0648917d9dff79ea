#include "core/geo/rounding.h"
#include "core/text/translate.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/own_sensors.h"
#include "sonar/dialogs/sonar_dialog.h"
#include "sonar/dialogs/zone_dialog.h"
#include "ui/toolkit/key_sequence.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/taken_soon.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/settings/water_sensors.h"

namespace {

using enum tControlKind;
enum {
  kShallowOn,
  kDeepOn,
  kZoneOn,
  kFishOn,
  kShallow,
  kDeep,
  kAdjustZone,
  kTitle,
  kShallowBox,
  kDeepBox,
  kZoneBox,
  kDeepUnit,
  kShallowUnit
};

constexpr const char* kShallowHelp =
    "The Shallow Alarm sounds an alarm if your depth becomes less than the Shallow Alarm Depth.";
constexpr const char* kDeepHelp =
    "The Deep Alarm sounds an alarm if your depth becomes greater than the Deep Alarm Depth.";
constexpr const char* kZoneHelp =
    "The zone alarm sounds an alarm whenever an echo is detected within the zone.";

constexpr tControlTemplate kControls[] = {
    {GroupBox, kShallowBox, {8, 32, 337, 97}, "Shallow Alarm"},
    {GroupBox, kDeepBox, {8, 144, 337, 97}, "Deep Alarm"},
    {GroupBox, kZoneBox, {8, 256, 337, 81}, "Zone Alarm"},
    {CheckBox, kShallowOn, {24, 80, 145, 25}, "Enabled", kShallowHelp, {.down = kDeepOn}},
    {CheckBox, kDeepOn, {24, 192, 153, 25}, "Enabled", kDeepHelp, {kShallowOn, kZoneOn}},
    {CheckBox, kZoneOn, {24, 296, 145, 25}, "Enabled", kZoneHelp, {kDeepOn, kFishOn}},
    {CheckBox,
     kFishOn,
     {24, 347, 281, 25},
     "Fish Alarm",
     "The Fish Alarm sounds an alarm if a fish is identified.",
     {.up = kZoneOn, .right = kAdjustZone}},
    {NumberEntry, kShallow, {184, 56, 121, 57}, "Depth", kShallowHelp},
    {NumberEntry, kDeep, {184, 168, 121, 57}, "Depth", kDeepHelp},
    {PushButton, kAdjustZone, {176, 288, 161, 33}, "Adjust Zone", kZoneHelp},
    {Label, kDeepUnit, {312, 200, 25, 17}},
    {Label, kShallowUnit, {312, 88, 25, 17}},
    {Title, kTitle, {}, "Sonar Alarms"},
};

constexpr int kDeepestAlarm = 9000;  // feet

bool IsDepthKnown() {
  const auto guard = Guard();
  return OwnSensors().sonar.values.Reading(DataIdent(kDepthData)).has_value();
}

class tSonarAlarmsDialog : public tTakenSoon<tSonarDialog> {
 public:
  explicit tSonarAlarmsDialog(const tWindowOrder& order) : tTakenSoon(order, tSize{353, 382}) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    tSonarAlarmSettings alarms = kSonarAlarmSettings.Load();
    Check(kShallowOn, alarms.shallowOn);
    Check(kDeepOn, alarms.deepOn);
    Check(kZoneOn, alarms.zoneOn);
    Check(kFishOn, alarms.fishOn);
    for (const int entry : {kShallow, kDeep}) {
      ShowNumber(entry, Shown(entry, kDeepestAlarm), Shown(entry, DepthOf(entry, alarms)));
    }
    for (const int unit : {kShallowUnit, kDeepUnit}) Control(unit).SetLabel(Tr(depthMeasure.name));
  }

  /** An alarm at 0 would never sound. */
  void OnControlChanged(int id) override {
    tTakenSoon::OnControlChanged(id);
    const bool isSet = IsChecked(kShallowOn) && !Control(kShallow).IsEditing();
    if (isSet && Number(kShallow) == 0) Control<tNumberEntry>(kShallow).SetValue(1);
    if (id == kShallowOn && IsChecked(id) && !IsDepthKnown())
      ShowWarning(*this, Tr("%s: %s", {Tr("Depth"), Tr("No Data")}), Tr("Shallow Alarm"));
  }

  void OnControlActivated(int id) override {
    if (id == kAdjustZone) AdjustZoneAlarm(tRef<tWindow>(this));
  }

  void OnZoomIn(bool pressed) override { OnSpareKey(kZoomInKey, pressed); }
  void OnZoomOut(bool pressed) override { OnSpareKey(kZoomOutKey, pressed); }
  void OnWpt(bool pressed) override { OnSpareKey(kWptKey, pressed); }

 private:
  static float& DepthOf(int entry, tSonarAlarmSettings& alarms) {
    return entry == kShallow ? alarms.shallowDepth : alarms.deepDepth;
  }

  int Shown(int entry, double feet) const {
    const double depth = depthMeasure.Shown(feet);
    return entry == kShallow ? ShownShallowLimit(depth) : RoundToInt32(depth);
  }

  void OnSpareKey(int key, bool pressed) {
    if (pressed) return BeepOnce();
    if (!serviceKeys.IsCompletedBy(key)) return;
    Close();
    Shell().OpenWindow(kSonarDebugDialog);
  }

  void TakeEntries() override {
    tSonarAlarmSettings alarms = kSonarAlarmSettings.Load();
    alarms.shallowOn = IsChecked(kShallowOn);
    alarms.deepOn = IsChecked(kDeepOn);
    alarms.zoneOn = IsChecked(kZoneOn);
    alarms.fishOn = IsChecked(kFishOn);
    for (const int entry : {kShallow, kDeep}) {
      // Whole units show less than a depth has: it stays unless the user changes it.
      float& feet = DepthOf(entry, alarms);
      const int entered = Number(entry);
      if (entered != Shown(entry, feet)) feet = static_cast<float>(depthMeasure.Stored(entered));
    }
    kSonarAlarmSettings.Save(alarms);
    kSonarAlarmSettings.Commit();
  }

  static constexpr int kServiceKeys[] = {kZoomInKey, kZoomOutKey, kWptKey};
  tKeySequence serviceKeys{kServiceKeys};
};

}  // namespace

void AddSonarAlarmsDialog() { AddWindow<tSonarAlarmsDialog>(kSonarAlarmsDialog); }
