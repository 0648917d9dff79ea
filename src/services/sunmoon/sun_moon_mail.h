#pragma once

#include <cstdint>

#include "core/date_time.h"
#include "core/geo/mercator.h"
#include "kernel/message.h"

/** What the `SunMoon` service is asked and answers. */

/** A day at a place. Answers are in its local time. */
struct tSunMoonDay {
  tMercatorPoint position;
  tDateTime date;
  std::int32_t localOffset = 0;  // seconds, local time less universal time
};

/** When the sun or the moon comes and goes. */
struct tSunMoonTimes {
  enum tFlags : std::uint8_t { kNoSet = 1, kNoRise = 2, kUpAllDay = 0x10, kDownAllDay = 0x20 };
  tDateTime rise;
  tDateTime set;
  std::uint8_t flags = 0;
  // Of the moon:
  double illuminated = 0;  // 0 to 1
  bool isWaxing = false;
};

/** Answered with a tSunMoonReply of the same key. */
template <int code>
struct tSunMoonRequest : tMessageOf<tComponent::SunMoon, code> {
  tSunMoonRequest(std::int16_t key, const tSunMoonDay& day, const tMailAddress& replyTo)
      : key(key), day(day), replyTo(replyTo) {}
  std::int16_t key;
  tSunMoonDay day;
  tMailAddress replyTo;
};
template <int code>
struct tSunMoonReply : tMessageOf<tComponent::SunMoon, code> {
  tSunMoonReply(std::int16_t key, const tSunMoonTimes& times) : key(key), times(times) {}
  std::int16_t key;
  tSunMoonTimes times;
};

using tSunTimesReply = tSunMoonReply<0>;
using tMoonTimesReply = tSunMoonReply<1>;
using tSunTimesRequest = tSunMoonRequest<2>;
using tMoonTimesRequest = tSunMoonRequest<3>;
