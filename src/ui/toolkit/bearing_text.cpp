#include "ui/toolkit/bearing_text.h"

#include <cmath>
#include <numbers>

#include "core/text/number_text.h"

tString FormatBearing(double radians, bool threeDigits, const tString& suffix) {
  constexpr int kCircle = 360;
  const double degrees = std::remainder(radians * 180 / std::numbers::pi, kCircle);
  int whole = std::isfinite(degrees) ? static_cast<int>(std::lround(degrees)) : 0;
  whole = (whole + kCircle) % kCircle;
  if (threeDigits && whole == 0) whole = kCircle;
  tString text = threeDigits ? PaddedIntText(whole, 3) : IntText(whole);
  text += "°";
  if (!suffix.IsEmpty()) text += " " + suffix;
  return text;
}
