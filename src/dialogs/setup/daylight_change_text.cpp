#include "dialogs/setup/daylight_change_text.h"

#include "core/text/date_text.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"

namespace {

/** Only English and German write days and months in capitals inside a sentence. */
tString InSentence(tString name) {
  if (gLanguage != tLanguage::English && gLanguage != tLanguage::German) name.ToLower();
  return name;
}

/** The texts of the other languages have what belongs to a number. */
tString Ordinal(int day) {
  constexpr const char* kEndings[] = {"th", "st", "nd", "rd"};
  if (gLanguage != tLanguage::English) return IntText(day);
  const bool isTeen = day / 10 == 1;
  return IntText(day) + kEndings[isTeen || day % 10 > 3 ? 0 : day % 10];
}

}  // namespace

tString DaylightWeekName(int kind) {
  constexpr const char* kNames[] = {"first##weekday of a month", "second##weekday of a month",
                                    "third##weekday of a month", "fourth##weekday of a month",
                                    "fifth##weekday of a month", "last##weekday of a month"};
  return Tr(kNames[kind]);
}

tString WeekdayName(int weekday) {
  constexpr const char* kNames[] = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                    "Thursday", "Friday", "Saturday"};
  return Tr(kNames[weekday]);
}

tString DaylightChangeText(const tDstRule& rule, tDstChange tDstRule::*which) {
  const tDstChange& change = rule.*which;
  const tString hour = IntText(which == &tDstRule::start ? rule.hour : rule.endHour);
  const tString clock = rule.isUtc ? " (" + Tr("UTC") + ")" : tString();
  const tString month = InSentence(MonthName(change.month));
  const tString day = Ordinal(change.day);
  if (change.kind >= tDstChange::DateItself) {
    return Tr("%s %s at %s AM", {month, day, hour}) + clock;
  }
  const tString week = DaylightWeekName(change.kind);
  const tString weekday = InSentence(WeekdayName(change.weekday));
  if (change.day == 1) return Tr("The %s %s in %s at %s AM", {week, weekday, month, hour}) + clock;
  return Tr("The %s %s in %s on or after the %s at %s AM", {week, weekday, month, day, hour}) +
         clock;
}
