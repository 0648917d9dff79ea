#pragma once

#include "core/date_time.h"
#include "core/settings_record.h"
#include "core/text/string.h"

enum class tTimeFormat { Hours24, Hours12, Elapsed };
enum class tDateFormat { MonthDayYear, DayMonthYear, YearMonthDay };

/** How the user wants dates and times. */
struct tDateTimeFormats {
  tTimeFormat time = tTimeFormat::Hours12;
  tDateFormat date = tDateFormat::MonthDayYear;

  static tDateTimeFormats First();
  void Fields(auto& record) { record.Int16(time, date); }
};
inline constexpr tSettingsRecord<tDateTimeFormats> kDateTimeFormats{
    .number = 18, .defaults = tDateTimeFormats::First};

/** 1 January to 12 December, as it stands in a list. */
tString MonthName(int month);

/** Short "3/9/07", long "March 9, 2007". Empty for a format that does not exist. */
tString FormatDate(const tDateTime& date, tDateFormat format, bool shortForm);

/** "19:05", "7:05:09 PM". A fill makes the hours two characters wide. Elapsed time counts hours
 *  from 2000 on, to 99:99:99. */
tString FormatTime(const tDateTime& time, tTimeFormat format, bool withSeconds,
                   std::optional<tUnit> fill = {});
