#include "core/daylight_saving.h"

std::int32_t DstRuleDate(const tDstChange& change, int year, int hour) {
  tDateTime date;
  date.year = year;
  date.month = change.month;
  date.day = change.day;
  date.hour = hour;
  const std::int32_t day = date.ToSeconds();
  if (change.kind < tDstChange::First || change.kind >= tDstChange::DateItself) return day;

  const int untilWeekday = (change.weekday % 7 - Weekday(day) + 14) % 7;
  const int left = DaysInMonth(change.month, year) - change.day - untilWeekday;
  int weeks = change.kind;
  if (change.kind >= tDstChange::Fifth) {  // a fifth one that a month lacks is its last
    if (left < 0) return day;
    weeks = left / 7;
  }
  return day + (untilWeekday + 7 * weeks) * kSecondsPerDay;
}

std::int32_t DaylightSavingOffset(const tDateTime& standardTime, const tDstRule& rule,
                                  std::int32_t zone) {
  constexpr std::int32_t kSummerTime = 3600;
  if (rule.start == rule.end) return 0;
  const int year = standardTime.year;
  const std::int32_t now = standardTime.ToSeconds();
  const std::int32_t start = DstRuleDate(rule.start, year, rule.hour) + (rule.isUtc ? zone : 0);
  const std::int32_t end =
      DstRuleDate(rule.end, year, rule.endHour) + (rule.isUtc ? zone : -kSummerTime);
  const bool isSummer = start <= end ? now >= start && now < end : now >= start || now < end;
  return isSummer ? kSummerTime : 0;
}
