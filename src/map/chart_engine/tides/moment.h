#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

#include "map/chart_engine/util/calendar.h"

/** Times and angles of the charts' tide methods. */
namespace chart {

/** Seconds since 1970-01-01 00:00, on the clock that its user names. */
using tMoment = int64_t;

constexpr tMoment kMinute = 60;
constexpr tMoment kHour = 60 * kMinute;
constexpr tMoment kDay = 24 * kHour;
constexpr double kRadiansInDegree = std::numbers::pi / 180;

inline double Sin(double degrees) { return std::sin(degrees * kRadiansInDegree); }
inline double Cos(double degrees) { return std::cos(degrees * kRadiansInDegree); }

/** From 0 up to the period, also before 1970. */
constexpr tMoment Modulo(tMoment time, tMoment period) { return (time % period + period) % period; }
constexpr tMoment StartOfDay(tMoment time) { return time - Modulo(time, kDay); }
constexpr bool IsOnDay(tMoment time, tMoment start) { return start <= time && time < start + kDay; }
/** Half a minute goes down. */
constexpr tMoment NearestMinute(tMoment time) { return time + 29 - Modulo(time + 29, kMinute); }
/** A day that has begun counts. */
constexpr int DaysBetween(tMoment from, tMoment to) {
  return static_cast<int>(StartOfDay(to - from + kDay - 1) / kDay);
}

inline tDate DateOf(tMoment time) { return DaysToDate(int32_t(StartOfDay(time) / kDay)); }
constexpr tMoment StartOfYear(int year) {
  const auto leapDaysBefore = [](int y) { return (y - 1) / 4 - (y - 1) / 100 + (y - 1) / 400; };
  return (365 * (year - 1970) + leapDaysBefore(year) - leapDaysBefore(1970)) * kDay;
}

/** Cut towards zero. Whatever a damaged chart gives stays within a year. */
inline tMoment WholeSeconds(double seconds) {
  constexpr double kLongest = 366.0 * kDay;
  return std::isnan(seconds) ? 0 : static_cast<tMoment>(std::clamp(seconds, -kLongest, kLongest));
}

}  // namespace chart
