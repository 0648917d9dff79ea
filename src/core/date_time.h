#pragma once

#include <cstdint>

class tString;

/** A moment taken apart for display and entry. Everywhere else time is whole seconds since
 *  2000-01-01 00:00, which last until January 2068. */
struct tDateTime {
  int second = 0;
  int minute = 0;
  int hour = 0;
  int day = 1;
  int month = 1;
  int year = 2000;

  tDateTime() = default;
  /** Moments before 2000 count as its beginning. */
  explicit tDateTime(std::int32_t seconds) { FromSeconds(seconds); }

  void FromSeconds(std::int32_t seconds);
  std::int32_t ToSeconds() const;

  /** Reads "hh:mm:ss", with " AM" or " PM" behind it for the twelve-hour clock; the date becomes
   *  1 January 2000. False, with nothing changed, when it is no time of day. */
  bool ParseTime(const tString& text, bool twelveHour);

  bool operator==(const tDateTime&) const = default;
};

constexpr std::int32_t kSecondsPerDay = 86400;

int DaysInMonth(int month, int year);
/** 0 Sunday to 6 Saturday. */
int Weekday(std::int32_t seconds);
