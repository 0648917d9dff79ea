#include "nav/gps/fix_filter.h"

#include <algorithm>
#include <cmath>

#include "nav/gps/position_report.h"

void tFixFilter::Steady(tGpsFix& fix, std::int64_t nowMs) {
  constexpr double kLyingStill = 0.3;
  const tMercatorPoint here(fix.Position());
  fix.course = course.Smooth(fix.speedKnots, fix.course, here, nowMs);
  if (fix.speedKnots < kLyingStill) fix.speedKnots = 0;
}

void tFixFilter::AddRates(tGpsFix& fix, std::int64_t nowMs) {
  fix.rateOfTurn = turn.Update(fix.course, nowMs);
  fix.verticalSpeedFtMin = climb.Update(fix.altitudeFt, nowMs);
}

void tFixFilter::Judge(tGpsFix& fix, double errorMetres) {
  constexpr double kFarthest = 2235.2;  // metres
  const tMercatorPoint here(fix.Position());
  const tMercatorPoint from = last.value_or(here);
  last = here;
  const double onMap = std::hypot(DifferenceY(from.y, here.y), DifferenceX(from.x, here.x));
  if (onMap * std::cos(fix.latitude) > kFarthest) fix.valid = false;

  if (fix.valid && !fix.simulated) {
    const auto feet = static_cast<float>(errorMetres * kFeetPerMetre);
    const bool isKnown = feet > 0 && error.AverageValue() > 0;
    isKnown ? error.AddValue(feet) : error.ResetValue(feet);
    told.at(nextTold++ % told.size()) = {fix.utc, fix.Position()};
  }
  fix.positionErrorFt = error.AverageValue();
}

bool tFixFilter::IsEcho(const tGpsFix& fix) const {
  constexpr double kSentDigits = 1e-4 / 60 * kRadiansPerDegree;  // a sentence has no more
  return fix.valid && fix.utc != 0 && std::ranges::any_of(told, [&](const auto& known) {
           const auto& [utc, position] = known;
           return utc == fix.utc && std::abs(position.lat - fix.latitude) < kSentDigits &&
                  std::abs(position.lon - fix.longitude) < kSentDigits;
         });
}
