#include "nav/gps/fix_filter.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/geo/segment.h"
#include "core/lengths.h"

void tFixFilter::Resume(double lastCourse) {
  course.Restart(lastCourse);
  madeGood.course = lastCourse;
}

void tFixFilter::Steady(tGpsFix& fix, std::int64_t nowMs) {
  constexpr double kLyingStill = 0.3;
  const tLatLon here = fix.Position();
  if (fix.hasMotion) {
    fix.course = course.Smooth(fix.speedKnots, fix.course, tMercatorPoint(here), nowMs);
    madeGood.Learn(here, nowMs, fix.speedKnots, fix.course);
  } else {
    madeGood.Add(here, nowMs);
    fix.speedKnots = madeGood.knots;
    fix.course = madeGood.course;
    course.Restart(fix.course);  // another receiver may go on from here
  }
  if (fix.speedKnots < kLyingStill) fix.speedKnots = 0;
}

void tFixFilter::AddRates(tGpsFix& fix, std::int64_t nowMs) {
  fix.rateOfTurn = turn.Update(fix.course, nowMs);
  fix.verticalSpeedFtMin = climb.Update(fix.altitudeFt, nowMs);
}

void tFixFilter::Judge(tGpsFix& fix, double errorMetres) {
  constexpr double kFarthest = 2235.2;  // metres
  const tMercatorPoint here(fix.Position());
  const bool isOtherBoat = std::exchange(isLastSimulated, fix.simulated) != fix.simulated;
  const tMercatorPoint from = isOtherBoat ? here : last.value_or(here);
  last = here;
  if (MapDistance(from, here) * std::cos(fix.latitude) > kFarthest) fix.valid = false;

  if (fix.valid && !fix.simulated) {
    const auto feet = static_cast<float>(errorMetres * kFeetPerMetre);
    const bool isKnown = feet > 0 && error.AverageValue() > 0;
    isKnown ? error.AddValue(feet) : error.ResetValue(feet);
  }
  fix.positionErrorFt = error.AverageValue();
}

bool tFixFilter::tTold::Is(const tGpsFix& fix) const {
  constexpr double kSentDigits = 1e-4 / 60 * kRadiansPerDegree;  // a sentence has no more
  return utc == fix.utc && std::abs(position.lat - fix.latitude) < kSentDigits &&
         std::abs(position.lon - fix.longitude) < kSentDigits;
}

void tFixFilter::Remember(const tGpsFix& fix, int source, std::int64_t nowMs) {
  if (!fix.valid || fix.simulated || told[newest].Is(fix)) return;
  newest = (newest + 1) % told.size();
  told[newest] = {fix.utc, fix.Position(), source, nowMs};
}

bool tFixFilter::IsEcho(const tGpsFix& fix, int source, std::int64_t nowMs) const {
  constexpr int kSlowestMs = 10000;
  if (!fix.valid || fix.utc == 0) return false;
  const auto known = std::ranges::find_if(told, [&](const tTold& each) { return each.Is(fix); });
  if (known == told.end()) return false;
  if (known->source != source) return true;
  const tTold& last = told[newest];
  return last.Is(fix) && nowMs - last.newMs > kSlowestMs;
}
