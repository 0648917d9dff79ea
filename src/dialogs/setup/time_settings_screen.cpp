#include "dialogs/setup/time_settings_screen.h"

#include <cmath>

#include "core/text/date_text.h"
#include "core/text/translate.h"
#include "core/trace.h"
#include "dialogs/setup/daylight_region.h"
#include "dialogs/setup/daylight_saving_screen.h"
#include "nav/gps/daylight_rules.h"
#include "nav/gps/gps.h"
#include "nav/present.h"
#include "ui/toolkit/formatted_entry.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/radio_button.h"
#include "ui/toolkit/shell.h"

namespace {

using enum tControlKind;

enum {
  kLocalTime,
  kMonth,
  kDay,
  kYear,
  k12Hour,
  k24Hour,
  kMonthDayYear,  // the date formats, in the order of their codes
  kDayMonthYear,
  kYearMonthDay,
  kTitle,
  kDateBox,
  kTimeFormatBox,
  kDateFormatBox,
  kConfigure,
  kDaylightState,
  kDaylightRule
};
constexpr int kDateFormats = 3;

constexpr const char* kTimeHelp = "Sets how the time is displayed.";
constexpr const char* kDateHelp = "Sets how the date is displayed.";
constexpr const char* kEnterDate = "Enter the date in your time zone.";
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Time Settings"},
    {FormattedEntry,
     kLocalTime,
     {32, 32, 161, 57},
     "Local Time",
     "Enter the time in your time zone."},
    {GroupBox, kDateBox, {8, 112, 425, 113}, "Date"},
    {DropDownList, kMonth, {32, 144, 169, 57}, "Month", kEnterDate},
    {DropDownList, kDay, {224, 144, 65, 57}, "Day", kEnterDate},
    {DropDownList, kYear, {312, 144, 97, 57}, "Year", kEnterDate},
    {GroupBox, kTimeFormatBox, {8, 240, 169, 137}, "Time Format"},
    {RadioButton, k12Hour, {32, 272, 137, 25}, "12 Hour", kTimeHelp},
    {RadioButton, k24Hour, {32, 304, 137, 25}, "24 Hour", kTimeHelp},
    {GroupBox, kDateFormatBox, {192, 240, 241, 137}, "Date Format"},
    {RadioButton, kMonthDayYear, {208, 272, 217, 25}, "Month/Day/Year", kDateHelp, {}, 1},
    {RadioButton, kDayMonthYear, {208, 304, 217, 25}, "Day/Month/Year", kDateHelp, {}, 1},
    {RadioButton, kYearMonthDay, {208, 336, 217, 25}, "Year/Month/Day", kDateHelp, {}, 1},
    {PushButton, kConfigure, {12, 396, 169, 41}, "Configure DST"},
    {Label, kDaylightState, {200, 396, 221, 21}},
    {Label, kDaylightRule, {200, 420, 217, 21}},
};

constexpr int kHour = 3600;

/** The PC's standard time, if it puts its clock forward when the user's place does: else it is that of
 *  another country. */
std::optional<std::int32_t> ZoneOfThePc() {
  const auto standardIn = [](int month) {
    tDateTime day(GPS().Utc());
    day.day = 1;
    day.month = month;
    ++day.year;  // the laws of this one may have changed since it began
    const std::int32_t pc = GPS().OffsetAt(day.ToSeconds());
    return pc - DaylightSaving(kTimeZoneSettings.Load(), day, pc);
  };
  const std::int32_t january = standardIn(1);
  return january == standardIn(7) ? std::optional(january) : std::nullopt;
}

/** Standard time by the sun, in whole hours from UTC, and the date of the islands there: those between
 *  Samoa and the Chathams keep that of New Zealand. */
std::int32_t ZoneByTheSun(const tLatLon& place) {
  const long seconds = std::lround(place.lon / kPi * (kSecondsPerDay / 2));
  const long byTheSun = (seconds + (seconds > 0 ? kHour : -kHour) / 2) / kHour * kHour;
  const double latitude = place.lat * kDegreesPerRadian, longitude = place.lon * kDegreesPerRadian;
  const bool isDayAhead = latitude < -8 && latitude > -50 && longitude < -171;
  return static_cast<std::int32_t>(byTheSun + (isDayAhead ? kSecondsPerDay : 0));
}

/** Many countries keep another hour than the sun, which the PC of who lives there knows. */
std::int32_t ZoneAt(const tLatLon& place) {
  const std::int32_t byTheSun = ZoneByTheSun(place);
  const std::int32_t pc = ZoneOfThePc().value_or(byTheSun);
  return std::abs(pc - byTheSun) <= 2 * kHour ? pc : byTheSun;
}

/** Where a receiver has seen the boat. Nothing else tells which clock the user keeps: a simulated boat may
 *  be anywhere, and a new unit has never been where its map begins. */
std::optional<tLatLon> PlaceOfUser() {
  const tGpsFix seen = PresentNow().lastFix;
  return seen.valid ? std::optional(seen.Position()) : std::nullopt;
}

/** Unless the user has chosen one. */
void KeepSummerTimeOf(const tLatLon& place) {
  const auto now = kTimeZoneSettings.LoadStored();
  const bool isChosen = now && now->selection != kSummerTimeOfPlace.Load().selection;
  if (isChosen) return;
  const tTimeZoneSettings there = DaylightSavingAt(place, tDateTime(GPS().Utc()).year);
  kSummerTimeOfPlace.Save({there.selection});
  kSummerTimeOfPlace.Commit();
  kTimeZoneSettings.Save(there);
  kTimeZoneSettings.Commit();
  Shell().NotifyDisplaySettingsChanged();
}

/** Who enters the time of another zone means the day that his place has then. Who keeps UTC is less than
 *  18 hours beside the sun. */
tDateTime OnTheDayThere(const tDateTime& entered) {
  const std::int32_t local = entered.ToSeconds();
  const auto place = PlaceOfUser();
  if (!place || !GPS().IsOtherZone(local)) return entered;
  constexpr std::int32_t kRoundedUp = 6 * kHour;
  const std::int32_t beside = local - (GPS().Utc() + ZoneByTheSun(*place));
  const std::int32_t days = (beside + (beside > 0 ? kRoundedUp : -kRoundedUp)) / kSecondsPerDay;
  return tDateTime(local - days * kSecondsPerDay);
}

}  // namespace

tTimeSettingsScreen::tTimeSettingsScreen(const tWindowOrder& order)
    : tSettingsDialog(order, {441, 456}, kDateTimeFormats.number),
      date(*this, kMonth, kDay, kYear) {
  events = {kGpsSecondEvent};
  exitDiscards = true;
}

void tTimeSettingsScreen::BuildControls() { CreateControls(kControls); }

void tTimeSettingsScreen::Open() {
  const auto place = PlaceOfUser();
  if (place && !GPS().IsTimeZoneKnown()) {
    constexpr int kFirstSensibleYear = 2005;
    const int year = tDateTime(GPS().Utc()).year;
    if (year < kFirstSensibleYear) {
      DbgPrintf("YearBad=%i", year);
      return Discard();
    }
    KeepSummerTimeOf(*place);
    GPS().SetZone(ZoneAt(*place));
  }

  const tDateTimeFormats formats = kDateTimeFormats.Load();
  const bool is24Hour = formats.time == tTimeFormat::Hours24;
  Control<tRadioButton>(is24Hour ? k24Hour : k12Hour).SetSelected(true);
  for (int i = 0; i < kDateFormats; ++i) {
    Control<tRadioButton>(kMonthDayYear + i).SetSelected(i == static_cast<int>(formats.date));
  }
  localTime = Now();
  ShowLocalTime();
}

tDateTime tTimeSettingsScreen::Now() const {
  return tDateTime(ahead ? GPS().Utc() + *ahead : GPS().Local());
}

void tTimeSettingsScreen::ShowLocalTime() {
  auto& time = Control<tFormattedEntry>(kLocalTime);
  const bool is24Hour = Control<tRadioButton>(k24Hour).IsSelected();
  time.SetFormat(is24Hour ? tTimeFormat::Hours24 : tTimeFormat::Hours12);
  time.SetTime(localTime);
  date.Show(localTime);
}

void tTimeSettingsScreen::TakeEntered(int id) {
  // The clock has stood still for the time that was being written, but not for a date.
  const bool isTime = id == kLocalTime;
  const tDateTime before = isTime ? localTime : Now();
  tDateTime entered = date.Read(
      isTime ? Control<tFormattedEntry>(kLocalTime).GetTime().value_or(localTime) : before);
  if (entered == before) return;
  if (isTime) entered = OnTheDayThere(entered);
  ahead = entered.ToSeconds() - GPS().Utc();
  localTime = entered;
}

void tTimeSettingsScreen::OnTimer(int) {
  if (IsEditing() || !date.IsValid()) return;
  localTime = Now();
  ShowLocalTime();
}

void tTimeSettingsScreen::OnEnt(bool pressed) {
  const auto& time = Control<tFormattedEntry>(kLocalTime);
  if (!pressed || !time.IsEditing() || time.GetTime()) return tSettingsDialog::OnEnt(pressed);
  const auto giveUp = [this] {
    Control(kLocalTime).EndEdit();
    ShowLocalTime();
  };
  AskToCorrect(*this, Tr("You entered an invalid time."), giveUp, exitDiscards);
}

void tTimeSettingsScreen::OnExit(bool pressed) {
  // Either key takes the time that was typed.
  Control(kLocalTime).IsEditing() ? OnEnt(pressed) : tSettingsDialog::OnExit(pressed);
}

void tTimeSettingsScreen::OnControlChanged(int id) {
  if (Control(id).IsEditing()) return;
  if (id <= kYear) TakeEntered(id);
  ShowLocalTime();
}

void tTimeSettingsScreen::OnControlActivated(int id) {
  if (id == kConfigure) OpenPopup<tDaylightSavingScreen>(tRef<tWindow>(this));
}

void tTimeSettingsScreen::OnDataChanged() {
  if (IsClosing()) return;
  const auto rules = DaylightRules();
  const bool isKnown = GPS().IsTimeZoneKnown();  // the PC's time has its own
  const int selection = isKnown ? kTimeZoneSettings.Load().selection : -1;
  const bool isOwn = selection == tTimeZoneSettings::kOwnRule;
  const bool isListed = selection >= 0 && selection < std::ssize(rules);
  const char* rule = isOwn ? "manual configuration" : isListed ? rules[selection].name : "";
  Control(kDaylightState)
      .SetLabel(Tr(isOwn || isListed ? "DST is set for"
                   : isKnown         ? "DST is off"
                                     : ""));
  Control(kDaylightRule).SetLabel(Tr(rule));
}

tString tTimeSettingsScreen::Complaint() const {
  return ahead && !date.IsValid() ? Tr("You entered an invalid date.") : tString();
}

void tTimeSettingsScreen::TakeChoices() {
  if (ahead) {
    const std::int32_t local = Now().ToSeconds();
    const auto place = PlaceOfUser();
    if (place && GPS().IsOtherZone(local)) KeepSummerTimeOf(*place);
    GPS().SetLocal(local);
    // Back at the PC's time, the summer time of the zone that he has left is no choice of his.
    if (!GPS().IsTimeZoneKnown()) kSummerTimeOfPlace.Save({kTimeZoneSettings.Load().selection});
  }
  tDateTimeFormats formats = kDateTimeFormats.Load();
  formats.time =
      Control<tRadioButton>(k24Hour).IsSelected() ? tTimeFormat::Hours24 : tTimeFormat::Hours12;
  for (int i = 0; i < kDateFormats; ++i) {
    if (Control<tRadioButton>(kMonthDayYear + i).IsSelected()) {
      formats.date = static_cast<tDateFormat>(i);
    }
  }
  kDateTimeFormats.Save(formats);
}
