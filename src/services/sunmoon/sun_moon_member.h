#pragma once

#include <optional>

#include "services/sunmoon/sun_moon_mail.h"

/** One question to the SunMoon service, which may change faster than it is answered: only the first
 *  and the latest are asked, and only the answer to the latest counts. */
template <class Request>
class tSunMoonQuestion {
 public:
  void Ask(const tSunMoonDay& day);
  /** True when the answer is the one that is wanted. */
  bool OnAnswer(std::int16_t key, const tSunMoonTimes& times);
  /** Nothing until it has come. */
  const std::optional<tSunMoonTimes>& Answer() const { return answer; }

 private:
  void Send();

  static constexpr std::int16_t kIdle = 0;
  std::int16_t key = kIdle;  // of the latest question while any is on its way
  tSunMoonDay latest;
  std::optional<tSunMoonTimes> answer;
};

/** The times of sun and moon for the screen that shows them:
 *
 *      SunMoon().AskSun({position, today, offset});
 *      ... kSunMoonEvent comes ...
 *      if (const auto times = SunMoon().Sun()) Show(*times);  */
class tSunMoonMember {
 public:
  void AskSun(const tSunMoonDay& day);
  void AskMoon(const tSunMoonDay& day);
  std::optional<tSunMoonTimes> Sun() const;
  std::optional<tSunMoonTimes> Moon() const;

  void OnSun(const tSunTimesReply& reply);
  void OnMoon(const tMoonTimesReply& reply);

 private:
  tSunMoonQuestion<tSunTimesRequest> sun;
  tSunMoonQuestion<tMoonTimesRequest> moon;
};

tSunMoonMember& SunMoon();

/** Before the tasks start. */
void StartSunMoonMember();
