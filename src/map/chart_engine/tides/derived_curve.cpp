#include "map/chart_engine/tides/derived_curve.h"

namespace chart {
namespace {

/** To either side; enough for a tide that comes once a day. */
constexpr tMoment kWindow = 15 * kHour;

}  // namespace

bool tDerivedCurve::Renew(std::optional<tExtreme>& kept, bool isHigh, bool isNeeded,
                          const tHarmonicCurve& reference, tMoment time) {
  if (kept && std::abs(kept->time - time) <= (isNeeded ? kWindow : 3 * kWindow)) return true;
  kept.reset();
  for (auto turn = reference.NextTurn(time - kWindow); turn && turn->time < time + kWindow;
       turn = reference.NextTurn(turn->time)) {
    const double swing = reference.Swing(turn->time);
    if (!kept || (isHigh ? swing > kept->swing : swing < kept->swing)) kept = {turn->time, swing};
  }
  return kept.has_value();
}

double tDerivedCurve::At(const tHarmonicCurve& reference, tMoment time) {
  if (!high.IsKnown() || !low.IsKnown()) return NAN;
  if (!middle) middle = reference.SlowSwing(time);
  time -= WholeSeconds((high.seconds + low.seconds) / 2);
  const double above = reference.Swing(time) - *middle;
  if (!Renew(lowest, false, above > 0, reference, time) || !(lowest->swing < *middle) ||
      !Renew(highest, true, above < 0, reference, time) || !(highest->swing > *middle)) {
    return NAN;
  }
  // From -0.5 at low water to 0.5 at high water.
  const double stage = above / 2 / std::abs((above > 0 ? highest : lowest)->swing - *middle);
  const double height = reference.At(time - WholeSeconds((high.seconds - low.seconds) * stage));
  return std::lerp(low.ratio, high.ratio, stage + 0.5) * height +
         std::lerp(low.added, high.added, stage + 0.5);
}

}  // namespace chart
