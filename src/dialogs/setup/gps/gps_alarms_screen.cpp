#include <algorithm>

#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "dialogs/setup/gps/gps_dialogs.h"
#include "dialogs/setup/settings_dialog.h"
#include "nav/navigator/navigator.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/taken_soon.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/settings/gps_alarms.h"
#include "userdata/settings/nav_destination.h"

namespace {

using enum tControlKind;

enum { kArrival, kOffCourse, kAnchor, kAlarmCount };
/** The id of a control is one of these, plus its alarm. */
enum { kOn = 0, kDistance = kAlarmCount, kUnit = 2 * kAlarmCount, kBox = 3 * kAlarmCount };
constexpr int kTitle = 4 * kAlarmCount;

struct tAlarm {
  const char* name;
  const char* help;
  bool tGpsAlarmSettings::*on;
  double tGpsAlarmSettings::*distance;
};
constexpr tAlarm kAlarms[kAlarmCount] = {
    {"Arrival Alarm",
     "The Arrival Alarm sounds an alarm when you approach closer than the Arrival Alarm Distance "
     "to your destination.",
     &tGpsAlarmSettings::arrivalOn, &tGpsAlarmSettings::arrivalRadius},
    {"Off Course Alarm",
     "The Off Course Alarm sounds an alarm when you deviate from your course by more than Off "
     "Course Alarm Distance.",
     &tGpsAlarmSettings::offCourseOn, &tGpsAlarmSettings::offCourseLimit},
    {"Anchor Alarm",
     "The Anchor Alarm sounds an alarm when you move farther than the Anchor Alarm Distance from "
     "your initial position.",
     &tGpsAlarmSettings::anchorOn, &tGpsAlarmSettings::anchorRadius},
};

/** In the user's unit. */
constexpr double kShortest = 0.01;
constexpr int kLongest = 9;

/** Whoever has been told that she lies beyond the circle may have anchored anew there, and checks it again. */
bool IsAnchorBoxChecked() {
  return kGpsAlarmSettings.Load().anchorOn && !kNavDestination.Load().progress.raised.anchor;
}

class tGpsAlarmsScreen : public tTakenSoon<tSettingsDialog> {
 public:
  explicit tGpsAlarmsScreen(const tWindowOrder& order)
      : tTakenSoon(order, {353, 382}, kGpsAlarmSettings.number) {
    events = {kNavigationEvent, kMapContentEvent};
  }

  void BuildControls() override {
    for (int i = 0; i < kAlarmCount; ++i) {
      const auto y = [i](int first) { return static_cast<std::int16_t>(first + 119 * i); };
      const tAlarm& alarm = kAlarms[i];
      const tControlTemplate controls[] = {
          {GroupBox, kBox + i, {9, y(29), 336, 106}, alarm.name},
          {CheckBox, kOn + i, {33, y(77), 143, 25}, "Enabled", alarm.help},
          {NumberEntry, kDistance + i, {186, y(57), 113, 57}, "Distance", alarm.help},
          {Label, kUnit + i, {306, y(87), 34, 25}},
          {Title, kTitle, {}, "GPS Alarms"},
      };
      CreateControls(controls);
    }
  }

  void Open() override {
    const tGpsAlarmSettings settings = kGpsAlarmSettings.Load();
    for (int i = 0; i < kAlarmCount; ++i) {
      Box(i).SetChecked(settings.*kAlarms[i].on);
      Distance(i).SetFormat(0, kLongest, 2);
      Distance(i).SetFloat(std::min<double>(unit.Shown(settings.*kAlarms[i].distance), kLongest));
      Control(kUnit + i).SetLabel(Tr(unit.name));
      shown[i] = Distance(i).GetFloat();
    }
    Navigator().WarnOfUnwatchedAnchor();
  }

  void OnTimer(int event) override {
    event == kTimerEvent ? tTakenSoon::OnTimer(event) : OnDataChanged();
  }

  void OnDataChanged() override {
    if (!isSwitched[kAnchor]) Box(kAnchor).SetChecked(IsAnchorBoxChecked());
  }

  void OnControlChanged(int id) override {
    tTakenSoon::OnControlChanged(id);
    if (id < kDistance) isSwitched[id - kOn] = true;
  }

 private:
  tCheckBox& Box(int alarm) const { return Control<tCheckBox>(kOn + alarm); }
  tNumberEntry& Distance(int alarm) const { return Control<tNumberEntry>(kDistance + alarm); }

  /** Only what the user has changed: the entries show their distances rounded and cut. */
  void TakeChoices() override {
    tGpsAlarmSettings settings = kGpsAlarmSettings.Load();
    for (int i = 0; i < kAlarmCount; ++i) {
      if (isSwitched[i]) settings.*kAlarms[i].on = Box(i).IsChecked();
      if (const double entered = Distance(i).GetFloat(); entered != shown[i]) {
        settings.*kAlarms[i].distance = unit.Stored(std::max(entered, kShortest));
      }
    }
    if (isSwitched[kArrival]) settings.passedOn = settings.arrivalOn;
    if (isSwitched[kAnchor] && settings.anchorOn) Navigator().GoToAnchor();
    kGpsAlarmSettings.Save(settings);
    for (int i = 0; i < kAlarmCount; ++i) {
      isSwitched[i] = false;
      shown[i] = Distance(i).GetFloat();
    }
  }

  const tMeasure unit = kUnitSettings.Load().Distance();
  double shown[kAlarmCount] = {};
  bool isSwitched[kAlarmCount] = {};
};

}  // namespace

void AddGpsAlarmsScreen() { AddWindow<tGpsAlarmsScreen>(kGpsAlarmsDialog); }
