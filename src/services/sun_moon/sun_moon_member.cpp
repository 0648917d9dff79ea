#include "services/sun_moon/sun_moon_member.h"

#include <utility>

#include "services/eventgen/event_generator.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"

void tLatestSkyQuestion::Ask(const tSkyQuestion& question) {
  answer = std::nullopt;
  const std::int16_t before = std::exchange(latest, question).key;
  latest.reply = EventGenerator().Address();
  latest.key = static_cast<std::int16_t>(before + 1);
  if (latest.key == kIdle) ++latest.key;
  if (before == kIdle) Send();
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

void tSunMoonMember::AskSun(const tSkyQuestion& question) {
  const auto guard = Guard();
  sun.Ask(question);
}

void tSunMoonMember::AskMoon(const tSkyQuestion& question) {
  const auto guard = Guard();
  moon.Ask(question);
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
