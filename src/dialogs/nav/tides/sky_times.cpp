#include "dialogs/nav/tides/sky_times.h"

#include "core/text/date_text.h"

tString HourText(const std::optional<tDateTime>& time) {
  return time ? FormatTime(*time, kDateTimeFormats.Load().time, false) : tString("--:--");
}

int MoonIcon(double illuminated, bool isWaxing) {
  constexpr int kNewMoon = 171, kPhases = 8;
  const int quartersLit = static_cast<int>(illuminated * 4 + 0.5);
  return kNewMoon + (isWaxing ? quartersLit : kPhases - quartersLit) % kPhases;
}
