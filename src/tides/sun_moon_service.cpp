#include "tides/sun_moon_service.h"

#include <algorithm>
#include <cmath>

#include "kernel/server.h"
#include "services/eventgen/service_mail.h"
#include "services/sun_moon/sun_moon_proxy.h"
#include "tides/moon_times.h"
#include "tides/sun_times.h"

namespace {

int DayOf(const tSkyQuestion& question) { return question.date.ToSeconds() / kSecondsPerDay; }

/** To the minute, and on its own day. */
std::optional<tDateTime> TimeOf(const std::optional<double>& hours, const tSkyQuestion& question) {
  if (!hours) return std::nullopt;
  const int minute = std::min(static_cast<int>(std::lround(*hours * 60)), question.hours * 60 - 1);
  return tDateTime(DayOf(question) * kSecondsPerDay + minute * 60);
}

void AnswerSun(const tSkyQuestion& question) {
  const tSunTimes sun =
      SunTimes(DayOf(question), question.timeOffset, tLatLon(question.position), question.hours);
  Post<tSunTimesMessage>(question.reply, question.key,
                         tSkyTimes{.rise = TimeOf(sun.rise, question),
                                   .set = TimeOf(sun.set, question),
                                   .isUpAllDay = sun.isUpAllDay,
                                   .isDownAllDay = sun.isDownAllDay});
}

void AnswerMoon(const tSkyQuestion& question) {
  const tMoonTimes moon =
      MoonTimes(DayOf(question), question.timeOffset, tLatLon(question.position), question.hours);
  Post<tMoonTimesMessage>(question.reply, question.key,
                          tSkyTimes{.rise = TimeOf(moon.rise, question),
                                    .set = TimeOf(moon.set, question),
                                    .illuminated = moon.illuminated,
                                    .isWaxing = moon.isWaxing});
}

}  // namespace

void StartSunMoonServer() {
  static tServiceMail mail;
  mail.Handle<tSunRequestMessage>([](auto& request) { AnswerSun(request.question); });
  mail.Handle<tMoonRequestMessage>([](auto& request) { AnswerMoon(request.question); });
  StartServer(tComponent::SunMoon, [](const tRef<tMessage>& message) { mail.Give(*message); });
}
