#pragma once

#include "services/sun_moon/sun_moon_proxy.h"

/** One question to the SunMoon service, which may change faster than it is answered: only the first
 *  and the latest are asked, and only the answer to the latest counts. */
class tLatestSkyQuestion {
 public:
  using tSend = int (tSunMoonProxy::*)(const tSkyQuestion&);
  explicit tLatestSkyQuestion(tSend send) : send(send) {}

  /** Key and address are its own. */
  void Ask(const tSkyQuestion& question);
  /** True when the answer is the one that is wanted. */
  bool OnAnswer(std::int16_t key, const tSkyTimes& times);
  /** Nothing until it has come. */
  const std::optional<tSkyTimes>& Answer() const { return answer; }

 private:
  void Send();

  static constexpr std::int16_t kIdle = 0;
  const tSend send;
  tSkyQuestion latest;  // with a key while any question is on its way
  std::optional<tSkyTimes> answer;
};

/** The times of sun and moon for the screen that shows them:
 *
 *      SunMoon().AskSun({.position = here, .date = today, .timeOffset = offset});
 *      ... kSunMoonEvent comes ...
 *      if (const auto times = SunMoon().Sun()) Show(*times);  */
class tSunMoonMember {
 public:
  void AskSun(const tSkyQuestion& question);
  void AskMoon(const tSkyQuestion& question);
  std::optional<tSkyTimes> Sun() const;
  std::optional<tSkyTimes> Moon() const;

  void OnSun(const tSunTimesMessage& message);
  void OnMoon(const tMoonTimesMessage& message);

 private:
  tLatestSkyQuestion sun{&tSunMoonProxy::RequestSunTimes};
  tLatestSkyQuestion moon{&tSunMoonProxy::RequestMoonTimes};
};

tSunMoonMember& SunMoon();

/** Before the tasks start. */
void StartSunMoonMember();
