#include "core/date_time.h"

#include <algorithm>
#include <chrono>

#include "core/text/string.h"

namespace {

using namespace std::chrono;
constexpr sys_days kFirstDay = 2000y / January / 1;

}  // namespace

void tDateTime::FromSeconds(std::int32_t count) {
  const std::chrono::seconds since(std::max(count, 0));
  const auto days = floor<std::chrono::days>(since);
  const year_month_day date(kFirstDay + days);
  const hh_mm_ss time(since - days);
  *this = {};
  second = static_cast<int>(time.seconds().count());
  minute = static_cast<int>(time.minutes().count());
  hour = static_cast<int>(time.hours().count());
  day = static_cast<int>(static_cast<unsigned>(date.day()));
  month = static_cast<int>(static_cast<unsigned>(date.month()));
  year = static_cast<int>(date.year());
}

std::int32_t tDateTime::ToSeconds() const {
  const sys_days firstOfMonth =
      std::chrono::year(year) / static_cast<unsigned>(std::clamp(month, 1, 12)) / 1;
  const std::int64_t days = (firstOfMonth - kFirstDay).count() + day - 1;
  const std::int64_t seconds = ((days * 24 + hour) * 60 + minute) * 60 + second;
  return static_cast<std::int32_t>(std::clamp<std::int64_t>(seconds, INT32_MIN, INT32_MAX));
}

bool tDateTime::ParseTime(const tString& text, bool twelveHour) {
  tDateTime time;
  time.hour = text.Mid(0, 1).ToInt();
  time.minute = text.Mid(3, 4).ToInt();
  time.second = text.Mid(6, 7).ToInt();
  if (twelveHour) {
    if (time.hour < 1 || time.hour > 12) return false;
    time.hour %= 12;
    if (text.Length() > 9 && text[9] == 'P') time.hour += 12;
  }
  const auto in = [](int value, int end) { return value >= 0 && value < end; };
  if (!in(time.hour, 24) || !in(time.minute, 60) || !in(time.second, 60)) return false;
  *this = time;
  return true;
}

int DaysInMonth(int month, int year) {
  const year_month_day_last last =
      std::chrono::year(year) / std::chrono::month(std::clamp(month, 1, 12)) / std::chrono::last;
  return static_cast<int>(static_cast<unsigned>(last.day()));
}

int Weekday(std::int32_t seconds) {
  constexpr int kSaturday = 6;
  return (seconds / kSecondsPerDay + kSaturday) % 7;
}
