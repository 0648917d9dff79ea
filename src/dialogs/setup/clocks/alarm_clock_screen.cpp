#include "core/text/translate.h"
#include "dialogs/setup/clocks/clock_dialogs.h"
#include "dialogs/setup/settings_dialog.h"
#include "nav/present.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/formatted_entry.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/settings/timers.h"

namespace {

using enum tControlKind;

enum { kOn, kAlarmTime, kLocalTime, kTitle };
// clang-format off
constexpr tControlTemplate kControls[] = {
    {CheckBox, kOn, {21, 37, 265, 25}, "Alarm Clock On",
     "Turn the alarm clock on.  The alarm clock will only function while the unit is on."},
    {FormattedEntry, kAlarmTime, {13, 82, 273, 29}, "Alarm Time",
     "Set the time you want the alarm to go off.", {}, 50},
    {FormattedEntry, kLocalTime, {13, 121, 273, 29}, "Local Time", "", {}, 50},
    {Title, kTitle, {}, "Alarm Clock"},
};
// clang-format on

class tAlarmClockScreen : public tSettingsDialog {
 public:
  explicit tAlarmClockScreen(const tWindowOrder& order)
      : tSettingsDialog(order, {297, 164}, kAlarmClock.number) {
    events = {kGpsSecondEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    for (const int id : {kAlarmTime, kLocalTime}) Time(id).SetFormat(kDateTimeFormats.Load().time);
    Time(kLocalTime).SetFocusable(false);
    const tAlarmClock alarm = kAlarmClock.Load();
    Control<tCheckBox>(kOn).SetChecked(alarm.on);
    Time(kAlarmTime).SetTime(tDateTime((alarm.hour * 60 + alarm.minute) * 60 + alarm.second));
  }

  void Draw() override {
    const tPresent present = PresentNow();
    present.isTimeSet ? Time(kLocalTime).SetTime(present.time.local) : Time(kLocalTime).ShowEmpty();
    tSettingsDialog::Draw();
  }

  void OnControlChanged(int) override {
    if (IsEditing()) return;
    const auto time = Time(kAlarmTime).GetTime();
    if (!time) return AskToCorrect(*this, Complaint(), [this] { Discard(); });
    kAlarmClock.Save({.on = Control<tCheckBox>(kOn).IsChecked(),
                      .second = static_cast<std::int16_t>(time->second),
                      .minute = static_cast<std::int16_t>(time->minute),
                      .hour = static_cast<std::int16_t>(time->hour)});
  }

  /** Also of one that he has left there. */
  tString Complaint() const override {
    return Time(kAlarmTime).GetTime() ? tString() : Tr("Invalid alarm time.");
  }

 private:
  tFormattedEntry& Time(int id) const { return Control<tFormattedEntry>(id); }
};

}  // namespace

void AddAlarmClockScreen() { AddWindow<tAlarmClockScreen>(kAlarmClockDialog); }
