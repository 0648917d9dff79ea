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
  tMercatorPoint position;
  tDateTime date;
  std::int32_t timeOffset = 0;  // seconds from UTC to the times wanted
  tMailAddress reply;
};
struct tSunRequestMessage : tMessageOf<tComponent::SunMoon, 2> {
  explicit tSunRequestMessage(const tSkyQuestion& question) : question(question) {}
  tSkyQuestion question;
};
struct tMoonRequestMessage : tMessageOf<tComponent::SunMoon, 3> {
  explicit tMoonRequestMessage(const tSkyQuestion& question) : question(question) {}
  tSkyQuestion question;
};

struct tSunTimesMessage : tMessageOf<tComponent::SunMoon, 0> {
  std::int16_t key = 0;
  /** Nothing on a day without one. */
  std::optional<tDateTime> rise;
  std::optional<tDateTime> set;
};
struct tMoonTimesMessage : tMessageOf<tComponent::SunMoon, 1> {
  std::int16_t key = 0;
  std::optional<tDateTime> rise;
  std::optional<tDateTime> set;
  double illuminated = 0;  // of the disc, 0 to 1
  bool isWaxing = false;
};

class tSunMoonProxy : public tServiceProxy {
 public:
  tSunMoonProxy() : tServiceProxy(tComponent::SunMoon) {}
  /** Lost, without an answer, while the service is not there. */
  void RequestSunTimes(const tSkyQuestion& question) { Post<tSunRequestMessage>(question); }
  void RequestMoonTimes(const tSkyQuestion& question) { Post<tMoonRequestMessage>(question); }
};
