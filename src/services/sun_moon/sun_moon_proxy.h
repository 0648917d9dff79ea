#pragma once

#include <cstdint>
#include <optional>

#include "core/date_time.h"
#include "core/geo/mercator.h"
#include "kernel/service_proxy.h"

/** When sun and moon rise and set at a place. The `SunMoon` service works it out in its own time:
 *  the answer comes as mail to the address in the question. */

struct tSkyQuestion {
  std::int16_t key = 0;  // comes back with the answer
  tMercatorPoint position = {};
  tDateTime date = {};
  std::int32_t timeOffset = 0;  // seconds from UTC to the times wanted
  int hours = 24;               // of the day
  tMailAddress reply = {};
};
struct tSunRequestMessage : tMessageOf<tComponent::SunMoon, 2> {
  explicit tSunRequestMessage(const tSkyQuestion& question) : question(question) {}
  tSkyQuestion question;
};
struct tMoonRequestMessage : tMessageOf<tComponent::SunMoon, 3> {
  explicit tMoonRequestMessage(const tSkyQuestion& question) : question(question) {}
  tSkyQuestion question;
};

struct tSkyTimes {
  /** Nothing on a day without one. */
  std::optional<tDateTime> rise;
  std::optional<tDateTime> set;
  /** The sun, near the poles. */
  bool isUpAllDay = false;
  bool isDownAllDay = false;
  /** The moon: the part of its disc, 0 to 1. */
  double illuminated = 0;
  bool isWaxing = false;
};
template <int code>
struct tSkyTimesMessage : tMessageOf<tComponent::SunMoon, code> {
  tSkyTimesMessage(std::int16_t key, const tSkyTimes& times) : key(key), times(times) {}
  std::int16_t key;
  tSkyTimes times;
};
using tSunTimesMessage = tSkyTimesMessage<0>;
using tMoonTimesMessage = tSkyTimesMessage<1>;

/** Each gives what the post answers: without the service the question is lost. */
class tSunMoonProxy : public tServiceProxy {
 public:
  tSunMoonProxy() : tServiceProxy(tComponent::SunMoon) {}
  int RequestSunTimes(const tSkyQuestion& question) { return Post<tSunRequestMessage>(question); }
  int RequestMoonTimes(const tSkyQuestion& question) { return Post<tMoonRequestMessage>(question); }
};
