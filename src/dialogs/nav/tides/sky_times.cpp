#include "dialogs/nav/tides/sky_times.h"

#include "core/text/date_text.h"
#include "nav/gps/gps.h"
#include "services/sun_moon/sun_moon_member.h"

tString HourText(const std::optional<tDateTime>& time) {
  return time ? FormatTime(*time, kDateTimeFormats.Load().time, false) : tString("--:--");
}

tSkyDay::tSkyDay(const tDateTime& date) : date(date) {
  const std::int32_t midnight = date.ToSeconds() / kSecondsPerDay * kSecondsPerDay;
  offset = GPS().OffsetAt(midnight);
  hours += (offset - GPS().OffsetAt(midnight + kSecondsPerDay)) / 3600;
}

tSkyQuestion tSkyDay::QuestionFor(const tMercatorPoint& place) const {
  return {.position = place, .date = date, .timeOffset = offset, .hours = hours};
}

void tSkyDay::AskSun(const tMercatorPoint& place) const { SunMoon().AskSun(QuestionFor(place)); }
void tSkyDay::AskMoon(const tMercatorPoint& place) const { SunMoon().AskMoon(QuestionFor(place)); }

tString tSkyDay::Told(const std::optional<tDateTime>& time) const {
  return HourText(time ? std::optional(tDateTime(GPS().LocalAt(time->ToSeconds() - offset)))
                       : time);
}

int MoonIcon(double illuminated, bool isWaxing) {
  constexpr int kNewMoon = 171, kPhases = 8;
  const int quartersLit = static_cast<int>(illuminated * 4 + 0.5);
  return kNewMoon + (isWaxing ? quartersLit : kPhases - quartersLit) % kPhases;
}
