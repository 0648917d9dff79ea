#include "map/chart_engine/tides/moon_phases.h"

namespace chart {
namespace {

constexpr double kJulianDayOf1970 = 2440587.5;
constexpr double kFirstNewMoon = 2415020.75933;  // of 1900, a Julian day
constexpr double kLunationDays = 29.53058868;

/** Days times the sine of so many anomalies of the sun and the moon, and arguments of latitude. */
struct tTerm {
  int sun, moon, latitude;
  double atNewAndFull, atQuarters;
};
constexpr tTerm kTerms[] = {
    {1, 0, 0, 0.1734, 0.1721},    {2, 0, 0, 0.0021, 0.0021},    {0, 1, 0, -0.4068, -0.6280},
    {0, 2, 0, 0.0161, 0.0089},    {0, 3, 0, -0.0004, -0.0004},  {0, 0, 2, 0.0104, 0.0079},
    {1, 1, 0, -0.0051, -0.0119},  {1, -1, 0, -0.0074, -0.0047}, {1, 0, 2, 0.0004, 0.0003},
    {-1, 0, 2, -0.0004, -0.0004}, {0, 1, 2, -0.0006, -0.0006},  {0, -1, 2, 0.0010, 0.0021},
    {1, 2, 0, 0.0005, 0.0003},    {1, -2, 0, 0, 0.0004},        {2, 1, 0, 0, -0.0003}};

/** Counted in quarters from the first new moon of 1900. */
tMoonPhase Phase(int64_t number) {
  tMoonPhase phase{static_cast<tMoonPhase::tKind>(Modulo(number, 4)), 0};
  const double lunations = number / 4.0;
  const double t = lunations / 1236.85, t2 = t * t, t3 = t2 * t;  // centuries
  const double sun = 359.2242 + 29.10535608 * lunations - 0.0000333 * t2 - 0.00000347 * t3;
  const double moon = 306.0253 + 385.81691806 * lunations + 0.0107306 * t2 + 0.00001236 * t3;
  const double latitude = 21.2964 + 390.67050646 * lunations - 0.0016528 * t2 - 0.00000239 * t3;

  double day = kFirstNewMoon + kLunationDays * lunations + 0.0001178 * t2 - 0.000000155 * t3 +
               0.00033 * Sin(166.56 + 132.87 * t - 0.009173 * t2);
  for (const tTerm& term : kTerms) {
    day += (phase.IsQuarter() ? term.atQuarters : term.atNewAndFull) *
           Sin(term.sun * sun + term.moon * moon + term.latitude * latitude);
  }
  day -= (phase.IsQuarter() ? 0.0004 : 0.000393) * t * Sin(sun);
  if (phase.IsQuarter()) {
    const double shift = 0.0028 - 0.0004 * Cos(sun) + 0.0003 * Cos(moon);
    day += phase.kind == tMoonPhase::tKind::FirstQuarter ? shift : -shift;
  }
  phase.time = static_cast<tMoment>((day - kJulianDayOf1970) * kDay);
  return phase;
}

tMoonPhase Search(tMoment from, int direction) {
  const double days = double(from) / kDay + kJulianDayOf1970 - kFirstNewMoon;
  for (int64_t number = std::llround(4 * days / kLunationDays) - direction;; number += direction) {
    const tMoonPhase phase = Phase(number);
    if ((phase.time - from) * direction > 0) return phase;
  }
}

}  // namespace

tMoonPhase NextMoonPhase(tMoment after) { return Search(after, 1); }
tMoonPhase PreviousMoonPhase(tMoment before) { return Search(before, -1); }

}  // namespace chart
