#include "dialogs/setup/daylight_saving_screen.h"

#include <algorithm>

#include "core/text/date_text.h"
#include "core/text/translate.h"
#include "dialogs/setup/daylight_change_text.h"
#include "nav/gps/daylight_rules.h"
#include "nav/gps/gps.h"
#include "ui/toolkit/drop_down_list.h"

namespace {

using enum tControlKind;

enum {
  kCountry,
  kStartWeek,
  kStartWeekday,
  kStartMonth,
  kEndBox,
  kEndWeek,
  kEndWeekday,
  kEndMonth,
  kTitle,
  kStartBox,
  kStartThe,
  kStartIn,
  kEndThe,
  kEndIn,
  kStartText,
  kEndText
};

constexpr const char* kThe = "The##Sunday of a month";
constexpr const char* kIn = "in##a month";
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Daylight Saving Configuration"},
    {DropDownList, kCountry, {28, 44, 313, 53}, "Country"},
    {GroupBox, kStartBox, {12, 128, 617, 113}, "Beginning Rule"},
    {Label, kStartThe, {24, 198, 45, 24}, kThe},
    {DropDownList, kStartWeek, {72, 192, 113, 29}},
    {DropDownList, kStartWeekday, {204, 192, 149, 29}},
    {Label, kStartIn, {364, 198, 25, 24}, kIn},
    {DropDownList, kStartMonth, {392, 192, 161, 29}},
    {Label, kStartText, {20, 176, 597, 33}},
    {GroupBox, kEndBox, {12, 260, 617, 113}, "Ending Rule"},
    {Label, kEndThe, {28, 326, 41, 24}, kThe},
    {DropDownList, kEndWeek, {76, 320, 113, 29}},
    {DropDownList, kEndWeekday, {208, 320, 145, 29}},
    {Label, kEndIn, {364, 326, 29, 24}, kIn},
    {DropDownList, kEndMonth, {396, 320, 157, 29}},
    {Label, kEndText, {20, 308, 597, 29}},
};

/** One change of the clocks: the lists for a rule of the user's own, the text for a country's. */
struct tChangeLists {
  int week, weekday, month, text;
  tDstChange tDstRule::*change;
};
constexpr tChangeLists kChanges[] = {
    {kStartWeek, kStartWeekday, kStartMonth, kStartText, &tDstRule::start},
    {kEndWeek, kEndWeekday, kEndMonth, kEndText, &tDstRule::end},
};
constexpr int kOwnRuleControls[] = {kStartWeek, kStartWeekday, kStartMonth, kStartThe, kStartIn,
                                    kEndWeek,   kEndWeekday,   kEndMonth,   kEndThe,   kEndIn};

/** The list of countries begins with what is none. */
enum { kNever, kOwnRule, kFirstCountry };

int ItemOf(int selection) {
  if (selection == tTimeZoneSettings::kOwnRule) return kOwnRule;
  const bool isCountry = selection >= 0 && selection < std::ssize(DaylightRules());
  return isCountry ? kFirstCountry + selection : kNever;
}

int SelectionOf(int item) {
  if (item >= kFirstCountry) return item - kFirstCountry;
  return item == kOwnRule ? tTimeZoneSettings::kOwnRule : tTimeZoneSettings::kNoDaylightSaving;
}

/** The PC's time has a summer time of its own: his rule goes with the standard time there. */
void KeepStandardTime() {
  if (GPS().IsTimeZoneKnown()) return;
  const auto aheadIn = [](int month) {
    tDateTime day;
    day.year = tDateTime(GPS().Utc()).year;
    day.month = month;
    return GPS().OffsetAt(day.ToSeconds());
  };
  GPS().SetZone(std::min(aheadIn(1), aheadIn(7)));
}

}  // namespace

tDaylightSavingScreen::tDaylightSavingScreen(const tRef<tWindow>& parent)
    : tSettingsDialog(parent, kKey, tRect::At({0, 0}, {640, 425}), kTimeZoneSettings.number) {}

void tDaylightSavingScreen::BuildControls() { CreateControls(kControls); }

void tDaylightSavingScreen::Open() {
  Offer(kCountry, {"DST Off", "User Config"});
  for (const tDaylightRule& rule : DaylightRules()) Offer(kCountry, {rule.name});
  for (const tChangeLists& lists : kChanges) {
    for (int kind = tDstChange::First; kind <= tDstChange::Last; ++kind) {
      Control<tDropDownList>(lists.week).AddItem(DaylightWeekName(kind));
    }
    for (int weekday = 0; weekday < 7; ++weekday) {
      Control<tDropDownList>(lists.weekday).AddItem(WeekdayName(weekday));
    }
    for (int month = 1; month <= 12; ++month) {
      Control<tDropDownList>(lists.month).AddItem(MonthName(month));
    }
  }
  // The PC's summer time is none of these, and a look at them leaves it alone.
  const bool isKnown = GPS().IsTimeZoneKnown();
  if (isKnown) choice = kTimeZoneSettings.Load();
  Control<tDropDownList>(kCountry).SetSelection(isKnown ? ItemOf(choice.selection) : -1);
  ShowChoice();
}

void tDaylightSavingScreen::OnControlChanged(int id) {
  const int country = Control<tDropDownList>(kCountry).GetSelection();
  if (Control(id).IsEditing() || country < 0) return;
  choice.selection = SelectionOf(country);
  if (choice.selection == tTimeZoneSettings::kOwnRule) choice.ownRule = OwnRule();
  ShowChoice();
  KeepStandardTime();
  kSummerTimeOfPlace.Save({});  // from now on it is his
  kTimeZoneSettings.Save(choice);
}

/** What the lists say and no more: a country's rule, with which they begin, may have had its own
 *  hour or have counted the weeks from a later day. */
tDstRule tDaylightSavingScreen::OwnRule() const {
  tDstRule rule;
  for (const tChangeLists& lists : kChanges) {
    rule.*lists.change = {.kind = Control<tDropDownList>(lists.week).GetSelection(),
                          .weekday = Control<tDropDownList>(lists.weekday).GetSelection(),
                          .month = Control<tDropDownList>(lists.month).GetSelection() + 1};
  }
  return rule;
}

void tDaylightSavingScreen::ShowChoice() {
  const int item = ItemOf(choice.selection);
  if (item >= kFirstCountry) {
    const int year = tDateTime(GPS().Utc()).year;
    choice.ownRule = DaylightRuleOf(choice.selection, year);
  }
  const bool isOff = choice.ownRule.start == choice.ownRule.end;
  for (const tChangeLists& lists : kChanges) {
    const tDstChange& change = choice.ownRule.*lists.change;
    const bool isListed = change.kind >= tDstChange::First && change.kind <= tDstChange::Last;
    Control<tDropDownList>(lists.week).SetSelection(isListed ? change.kind : tDstChange::First);
    Control<tDropDownList>(lists.weekday).SetSelection(change.weekday);
    Control<tDropDownList>(lists.month).SetSelection(change.month - 1);
    Control(lists.text).SetVisible(item >= kFirstCountry);
    if (item >= kFirstCountry) {
      Control(lists.text)
          .SetLabel(isOff ? Tr("DST is off") : DaylightChangeText(choice.ownRule, lists.change));
    }
  }
  for (const int id : kOwnRuleControls) Control(id).SetVisible(item == kOwnRule);
}
