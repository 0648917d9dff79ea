#pragma once

#include <cstdint>

#include "core/date_time.h"

/** A day of the year on which the clocks change: a weekday on or after a day of the month. */
struct tDstChange {
  enum tKind { First, Second, Third, Fourth, Fifth, Last, DateItself };

  int kind = First;  // from DateItself on the weekday does not count
  int weekday = 0;   // 0 Sunday
  int day = 1;
  int month = 4;

  void Fields(auto& record) { record.Int32(kind, weekday).Int16(day, month); }
  bool operator==(const tDstChange&) const = default;
};

/** A daylight-saving rule; the first Sunday of April to the last of October until the user gives
 *  another. Where the end lies before the start, summer spans the new year. */
struct tDstRule {
  tDstChange start = {};
  tDstChange end = {.kind = tDstChange::Last, .month = 10};
  int hour = 2;     // by the clock that goes until then
  int endHour = 2;  // likewise; the user's own rules always end at 2
  /** Both hours are UTC's, wherever the clocks are. */
  bool isUtc = false;

  void Fields(auto& record) { record.Part(start, end).Int16(hour); }
};

/** The moment of a change in the given year. */
std::int32_t DstRuleDate(const tDstChange& change, int year, int hour);

/** Seconds to add to standard time, which is `zone` seconds ahead of UTC: 3600 while daylight saving is
 *  in force, else 0. */
std::int32_t DaylightSavingOffset(const tDateTime& standardTime, const tDstRule& rule,
                                  std::int32_t zone);
