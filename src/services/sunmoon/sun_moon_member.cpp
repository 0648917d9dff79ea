#include "services/sunmoon/sun_moon_member.h"

#include <mutex>

#include "kernel/component_server.h"
#include "kernel/mailbox.h"
#include "services/eventgen/event_generator.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"

template <class Request>
void tSunMoonQuestion<Request>::Ask(const tSunMoonDay& day) {
  latest = day;
  answer = std::nullopt;
  const bool isFirst = key == kIdle;
  if (++key == kIdle) ++key;
  if (isFirst) Send();
}

template <class Request>
bool tSunMoonQuestion<Request>::OnAnswer(std::int16_t answered, const tSunMoonTimes& times) {
  if (key == kIdle) return false;
  if (answered != key) {
    Send();
    return false;
  }
  key = kIdle;
  answer = times;
  return true;
}

template <class Request>
void tSunMoonQuestion<Request>::Send() {
  const tMailAddress service = tComponentServer::Lookup(tComponent::SunMoon).address;
  // Without the service the next question is the first again.
  if (Post<Request>(service, key, latest, EventGenerator().Address()) != kDone) key = kIdle;
}

namespace {

std::unique_lock<tMutex> Guard() { return std::unique_lock(EventGenerator().mutex); }

}  // namespace

void tSunMoonMember::AskSun(const tSunMoonDay& day) {
  const auto guard = Guard();
  sun.Ask(day);
}

void tSunMoonMember::AskMoon(const tSunMoonDay& day) {
  const auto guard = Guard();
  moon.Ask(day);
}

std::optional<tSunMoonTimes> tSunMoonMember::Sun() const {
  const auto guard = Guard();
  return sun.Answer();
}

std::optional<tSunMoonTimes> tSunMoonMember::Moon() const {
  const auto guard = Guard();
  return moon.Answer();
}

void tSunMoonMember::OnSun(const tSunTimesReply& reply) {
  const auto guard = Guard();
  if (sun.OnAnswer(reply.key, reply.times)) System().PostEvent(kSunMoonEvent);
}

void tSunMoonMember::OnMoon(const tMoonTimesReply& reply) {
  const auto guard = Guard();
  if (moon.OnAnswer(reply.key, reply.times)) System().PostEvent(kSunMoonEvent);
}

tSunMoonMember& SunMoon() {
  static auto& member = *new tSunMoonMember;
  return member;
}

void StartSunMoonMember() {
  auto& mail = EventGenerator().mail;
  mail.Handle<tSunTimesReply>([](auto& reply) { SunMoon().OnSun(reply); });
  mail.Handle<tMoonTimesReply>([](auto& reply) { SunMoon().OnMoon(reply); });
}
