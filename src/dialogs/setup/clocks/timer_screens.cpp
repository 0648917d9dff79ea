#include "dialogs/setup/clocks/clock_dialogs.h"
#include "dialogs/setup/settings_dialog.h"
#include "nav/navigator/navigator.h"
#include "services/eventgen/event_generator.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/formatted_entry.h"
#include "ui/toolkit/window_factory.h"

namespace {

using enum tControlKind;

enum { kRunning, kAlarm, kReset, kCount, kLimit, kTitle };

// clang-format off
struct tCountingDown {
  static constexpr auto& kRecord = kDownTimer;
  static constexpr auto kTimer = &tUserTimers::down;
  static constexpr auto kCountField = &tDownTimer::remaining;
  static constexpr auto kLimitField = &tDownTimer::start;
  static void Reset(tDownTimer& timer) { timer.remaining = timer.start; }

  static constexpr tSize kSize{361, 345};
  static constexpr tControlTemplate kControls[] = {
      {CheckBox, kRunning, {24, 40, 325, 25}, "Down Timer", "Enable the countdown timer."},
      {CheckBox, kAlarm, {24, 80, 321, 25}, "Down Timer Alarm", "Enable the countdown timer alarm."},
      {PushButton, kReset, {24, 128, 313, 33}, "Reset Down Timer",
       "Reset the countdown timer to the value set in Initial Value."},
      {FormattedEntry, kCount, {24, 184, 201, 57}, "Down Timer",
       "Set the time before the countdown timer expires."},
      {FormattedEntry, kLimit, {24, 264, 201, 57}, "Initial Value",
       "Sets the initial value of the countdown timer when it is reset."},
      {Title, kTitle, {}, "Down Timer"},
  };
};

struct tCountingUp {
  static constexpr auto& kRecord = kUpTimer;
  static constexpr auto kTimer = &tUserTimers::up;
  static constexpr auto kCountField = &tUpTimer::elapsed;
  static constexpr auto kLimitField = &tUpTimer::alarmAt;
  static void Reset(tUpTimer& timer) { timer.elapsed = 0; }

  static constexpr tSize kSize{225, 337};
  static constexpr tControlTemplate kControls[] = {
      {CheckBox, kRunning, {24, 32, 193, 25}, "Up Timer", "Enable the timer."},
      {CheckBox, kAlarm, {24, 72, 193, 25}, "Up Timer Alarm", "Enable the timer alarm."},
      {PushButton, kReset, {24, 120, 177, 33}, "Reset Up Timer", "Reset the timer to zero."},
      {FormattedEntry, kCount, {24, 176, 177, 57}, "Up Timer", "Set the value of the up timer."},
      {FormattedEntry, kLimit, {24, 256, 177, 57}, "Up Timer Alarm",
       "Sets the time at which the up timer alarm will sound."},
      {Title, kTitle, {}, "Up Timer"},
  };
};
// clang-format on

template <class tKind>
class tTimerScreen : public tSettingsDialog {
 public:
  explicit tTimerScreen(const tWindowOrder& order)
      : tSettingsDialog(order, tKind::kSize, tKind::kRecord.number) {
    events = {kGpsSecondEvent};
  }

  void BuildControls() override { CreateControls(tKind::kControls); }

  void Open() override {
    for (const int id : {kCount, kLimit}) Entry(id).SetFormat(tTimeFormat::Elapsed);
  }

  void Draw() override {
    const auto timer = Navigator().Timers().*tKind::kTimer;
    Control<tCheckBox>(kRunning).SetChecked(timer.running);
    Control<tCheckBox>(kAlarm).SetChecked(timer.alarmOn);
    if (!Entry(kCount).IsEditing()) Entry(kCount).SetTime(tDateTime(timer.*tKind::kCountField));
    if (!Entry(kLimit).IsEditing()) Entry(kLimit).SetTime(tDateTime(timer.*tKind::kLimitField));
    tSettingsDialog::Draw();
  }

  void OnControlChanged(int id) override {
    if (id == kRunning || id == kAlarm) Take(id);
  }
  /** An entry counts only when another time is accepted: who looks at one must not set it back. */
  void OnControlActivated(int id) override {
    if (id == kReset || Entry(id).HasNewText()) Take(id);
  }

 private:
  tFormattedEntry& Entry(int id) const { return Control<tFormattedEntry>(id); }

  /** 90 minutes are an hour and a half. */
  std::int32_t Seconds(int id) const {
    const tString text = Entry(id).GetText();
    return text.Mid(0, 1).ToInt() * 3600 + text.Mid(3, 4).ToInt() * 60 + text.Mid(6, 7).ToInt();
  }

  void Take(int id) {
    const auto guard = Guard();  // no second is lost between reading and saving
    auto timer = Navigator().Timers().*tKind::kTimer;
    if (id == kRunning) timer.running = Control<tCheckBox>(id).IsChecked();
    if (id == kAlarm) timer.alarmOn = Control<tCheckBox>(id).IsChecked();
    if (id == kCount) timer.*tKind::kCountField = Seconds(id);
    if (id == kLimit) timer.*tKind::kLimitField = Seconds(id);
    const bool begins = id != kAlarm && timer.running && timer.*tKind::kCountField == 0;
    if (id == kReset || begins) tKind::Reset(timer);
    tKind::kRecord.Save(timer);
  }
};

}  // namespace

void AddTimerScreens() {
  AddWindow<tTimerScreen<tCountingDown>>(kDownTimerDialog);
  AddWindow<tTimerScreen<tCountingUp>>(kUpTimerDialog);
}
