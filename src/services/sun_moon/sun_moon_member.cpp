#include "services/sun_moon/sun_moon_member.h"

#include "services/eventgen/event_generator.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"

void tLatestSkyQuestion::Ask(const tMercatorPoint& position, const tDateTime& date,
                             std::int32_t timeOffset, int hours) {
  answer = std::nullopt;
  const bool isFirst = latest.key == kIdle;
  latest.position = position;
  latest.date = date;
  latest.timeOffset = timeOffset;
  latest.hours = hours;
  latest.reply = EventGenerator().Address();
  if (++latest.key == kIdle) ++latest.key;
  if (isFirst) Send();
}

bool tLatestSkyQuestion::OnAnswer(std::int16_t key, const tSkyTimes& times) {
  if (latest.key == kIdle) return false;
  if (key != latest.key) {
    Send();
    return false;
  }
  latest.key = kIdle;
  answer = times;
  return true;
}

void tLatestSkyQuestion::Send() {
  tSunMoonProxy service;
  // Without the service the next question is the first again.
  if ((service.*send)(latest) != kDone) latest.key = kIdle;
}

void tSunMoonMember::AskSun(const tMercatorPoint& position, const tDateTime& date,
                            std::int32_t timeOffset, int hours) {
  const auto guard = Guard();
  sun.Ask(position, date, timeOffset, hours);
}

void tSunMoonMember::AskMoon(const tMercatorPoint& position, const tDateTime& date,
                             std::int32_t timeOffset, int hours) {
  const auto guard = Guard();
  moon.Ask(position, date, timeOffset, hours);
}

std::optional<tSkyTimes> tSunMoonMember::Sun() const {
  const auto guard = Guard();
  return sun.Answer();
}

std::optional<tSkyTimes> tSunMoonMember::Moon() const {
  const auto guard = Guard();
  return moon.Answer();
}

void tSunMoonMember::OnSun(const tSunTimesMessage& message) {
  const auto guard = Guard();
  if (sun.OnAnswer(message.key, message.times)) System().PostEvent(kSunMoonEvent);
}

void tSunMoonMember::OnMoon(const tMoonTimesMessage& message) {
  const auto guard = Guard();
  if (moon.OnAnswer(message.key, message.times)) System().PostEvent(kSunMoonEvent);
}

tSunMoonMember& SunMoon() {
  static auto& member = *new tSunMoonMember;
  return member;
}

void StartSunMoonMember() {
  auto& mail = EventGenerator().mail;
  mail.Handle<tSunTimesMessage>([](auto& times) { SunMoon().OnSun(times); });
  mail.Handle<tMoonTimesMessage>([](auto& times) { SunMoon().OnMoon(times); });
}
