#include "core/text/date_text.h"

#include "core/first_settings.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/text/translator.h"

namespace {

constexpr const char* kMonths[] = {"January",   "February", "March",    "April",
                                   "May",       "June",     "July",     "August",
                                   "September", "October",  "November", "December"};

/** Many languages write it small there, and some in another case. */
tString MonthInDate(int month) { return Tr(std::string(kMonths[month - 1]) + "##in a date"); }

}  // namespace

tDateTimeFormats tDateTimeFormats::First() {
  tDateTimeFormats formats;
  if (FirstSettings().clock24Hours) formats.time = tTimeFormat::Hours24;
  return formats;
}

tString MonthName(int month) { return Tr(kMonths[month - 1]); }

tString FormatDate(const tDateTime& date, tDateFormat format, bool shortForm) {
  const tString day = IntText(date.day);
  if (shortForm) {
    const tString slash = Translator().Translate("/");  // a language file may have another
    const tString month = IntText(date.month);
    const tString year = PaddedIntText(date.year % 100, 2);
    switch (format) {
      case tDateFormat::MonthDayYear:
        return month + slash + day + slash + year;
      case tDateFormat::DayMonthYear:
        return day + slash + month + slash + year;
      case tDateFormat::YearMonthDay:
        return year + slash + month + slash + day;
    }
  } else if (date.month >= 1 && date.month <= 12) {
    const tString month = MonthInDate(date.month);
    const tString year = IntText(date.year);
    switch (format) {
      case tDateFormat::MonthDayYear:
        return month + " " + day + ", " + year;
      case tDateFormat::DayMonthYear:
        return day + " " + month + " " + year;
      case tDateFormat::YearMonthDay:
        return year + " " + month + " " + day;
    }
  }
  return {};
}

tString FormatTime(const tDateTime& time, tTimeFormat format, bool withSeconds,
                   std::optional<tUnit> fill) {
  int hour = time.hour;
  int minute = time.minute;
  int second = time.second;
  if (format == tTimeFormat::Hours12) {
    hour = hour > 12 ? hour - 12 : hour == 0 ? 12 : hour;
  } else if (format == tTimeFormat::Elapsed) {
    constexpr int kMost = 99;
    tDateTime midnight = time;
    midnight.hour = midnight.minute = midnight.second = 0;
    hour += midnight.ToSeconds() / 3600;
    if (hour > kMost || minute > 59 || second > 59) hour = minute = second = kMost;
  }

  tString text = fill ? FormatIntString(hour, 2, *fill) : IntText(hour);
  text += ":" + PaddedIntText(minute, 2);
  if (withSeconds) text += ":" + PaddedIntText(second, 2);
  if (format == tTimeFormat::Hours12) text += " " + Tr(time.hour < 12 ? "AM" : "PM");
  return text;
}
