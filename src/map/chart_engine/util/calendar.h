#pragma once

#include <cstdint>

/** Dates as the charts' tide tables count them. */
namespace chart {

struct tDate {
  int year = 1970;
  int month = 1;  // from 1
  int day = 1;
  int dayOfYear = 0;  // from 0

  bool operator==(const tDate&) const = default;
};

bool IsLeapYear(int year);
/** From the days since 1 January 1970. */
tDate DaysToDate(int32_t days);
/** A day beyond the year is its last. */
tDate DayOfYearToDate(int year, int dayOfYear);

/** DDMMYY, in which every fourth year is a leap year; and HHMMSS. */
bool IsBadPackedDate(uint32_t date);
bool IsBadPackedTime(uint32_t time);

}  // namespace chart
