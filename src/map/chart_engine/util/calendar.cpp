#include "map/chart_engine/util/calendar.h"

#include <algorithm>
#include <chrono>

namespace chart {

using namespace std::chrono;

bool IsLeapYear(int number) { return year(number).is_leap(); }

tDate DaysToDate(int32_t count) {
  const sys_days today{days(count)};
  const year_month_day date(today);
  return {int(date.year()), int(unsigned(date.month())), int(unsigned(date.day())),
          int((today - sys_days(date.year() / 1 / 1)).count())};
}

tDate DayOfYearToDate(int number, int dayOfYear) {
  const auto newYear = int32_t(sys_days(year(number) / 1 / 1).time_since_epoch().count());
  return DaysToDate(newYear + std::clamp(dayOfYear, 0, IsLeapYear(number) ? 365 : 364));
}

bool IsBadPackedDate(uint32_t date) {
  return date >= 311300 ||
         !(year(2000 + date % 100) / month(date / 100 % 100) / day(date / 10000)).ok();
}

bool IsBadPackedTime(uint32_t time) {
  return time > 235959 || time % 100 > 59 || time / 100 % 100 > 59;
}

}  // namespace chart
