#include "dialogs/service/factory/digital_check.h"

#include <cmath>

#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "dialogs/service/factory/test_screen.h"

namespace {

constexpr double kWarm = 99;
constexpr double kCold = 10;
constexpr double kTemperatureTolerance = 4;

bool IsNear(double value, double wanted, double tolerance) {
  return std::abs(value - wanted) < tolerance;
}

bool IsFirstGood(const tDigitalCheck& check, double degrees) {
  if (check.isCalibrated) return IsNear(degrees, 75, 25);
  return IsNear(degrees, check.isSecondRound ? kCold : kWarm, kTemperatureTolerance);
}

bool IsSecondGood(const tDigitalCheck& check, double degrees) {
  if (check.isCalibrated || !check.hasTwoPlugs) return true;
  return IsNear(degrees, check.isSecondRound ? kWarm : kCold, kTemperatureTolerance);
}

tString Tenths(double value, const char* name) { return IntText(RoundToInt32(value * 10)) + name; }

}  // namespace

bool tDigitalCheck::HasTemperatures(const tBenchReadings& readings) const {
  return IsFirstGood(*this, readings.temperature1) && IsSecondGood(*this, readings.temperature2);
}

tString tDigitalCheck::Complaint(const tBenchReadings& readings) const {
  const bool isFirstGood = IsFirstGood(*this, readings.temperature1);
  const bool isSecondGood = IsSecondGood(*this, readings.temperature2);
  const struct {
    bool isGood;
    const char* name;
  } verdicts[] = {
      {isFirstGood && isSecondGood, isFirstGood    ? "Temp 2"
                                    : isSecondGood ? "Temp 1"
                                                   : "Temp 1 & 2"},
      {isSecondRound || IsNear(readings.speed, 60, 1), "Speed"},
      {readings.depth >= 49 && readings.depth <= 51, "Depth"},
      {IsBenchVoltage(readings.centivolts), "Voltage"},
  };
  tString text;
  for (const auto& verdict : verdicts) {
    if (!verdict.isGood) text += tString(verdict.name) + " out of spec\n";
  }
  if (text.IsEmpty()) return text;

  text += "\n" + Tenths(readings.depth, " Depth\n") + Tenths(readings.speed, " Speed\n") +
          Tenths(readings.centivolts / 100.0, " Voltage\n");
  if (isCalibrated || !hasTwoPlugs) return text + Tenths(readings.temperature1, " Temp");
  return text + Tenths(readings.temperature1, " Temp1\n") + Tenths(readings.temperature2, " Temp2");
}
