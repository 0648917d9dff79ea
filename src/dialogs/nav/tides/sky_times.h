#pragma once

#include <optional>

#include "core/date_time.h"
#include "core/geo/mercator.h"
#include "core/text/string.h"
#include "services/sun_moon/sun_moon_proxy.h"

/** Hours and minutes by the user's clock; dashes for what does not happen on that day. */
tString HourText(const std::optional<tDateTime>& time);

/** A date of the user's, for the questions about its sky. It has an hour less or more when the clocks
 *  change, and is told by that of its beginning until `Told`. */
class tSkyDay {
 public:
  tSkyDay() = default;
  explicit tSkyDay(const tDateTime& date);

  void AskSun(const tMercatorPoint& place) const;
  void AskMoon(const tMercatorPoint& place) const;
  /** An answer's time, by the clock that the user has then. */
  tString Told(const std::optional<tDateTime>& time) const;

 private:
  tSkyQuestion QuestionFor(const tMercatorPoint& place) const;

  tDateTime date;
  std::int32_t offset = 0;
  int hours = 24;
};

/** The picture of the moon of which so much (0 to 1) is lit. */
int MoonIcon(double illuminated, bool isWaxing);
