#include "dialogs/nav/tides/sky_times.h"

#include "core/text/date_text.h"
#include "nav/present.h"

tString HourText(const std::optional<tDateTime>& time) {
  return time ? FormatTime(*time, kDateTimeFormats.Load().time, false) : tString("--:--");
}

std::int32_t LocalOffset() {
  const tGpsTime time = PresentNow().time;
  return time.local.ToSeconds() - time.utc.ToSeconds();
}

int MoonIcon(double illuminated, bool isWaxing) {
  constexpr int kNewMoon = 171, kPhases = 8;
  const int quartersLit = static_cast<int>(illuminated * 4 + 0.5);
  return kNewMoon + (isWaxing ? quartersLit : kPhases - quartersLit) % kPhases;
}
