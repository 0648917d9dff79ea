#pragma once

#include "map/chart_engine/tides/harmonic_curve.h"

namespace chart {

/** No search for the events of a day looks at more, whatever a damaged chart says. */
constexpr int kMostTurns = 64;

/** How one kind of event of a secondary station follows from that of its reference. */
struct tDifference {
  double seconds = 0;
  double ratio = 1;
  double added = 0;

  bool IsKnown() const { return !std::isnan(seconds + ratio + added); }
  tMoment Later() const { return WholeSeconds(seconds); }
};

/** The curve of a secondary station: the differences of high and of low water, each weighed by how
 *  near the reference is to it. */
class tDerivedCurve {
 public:
  tDerivedCurve(tDifference high, tDifference low) : high(high), low(low) {}

  double At(const tHarmonicCurve& reference, tMoment time);

  const tDifference high, low;

 private:
  struct tExtreme {
    tMoment time;
    double swing;
  };
  /** Looks for it anew when the one at hand lies too far away. */
  static bool Renew(std::optional<tExtreme>& kept, bool isHigh, bool isNeeded,
                    const tHarmonicCurve& reference, tMoment time);

  std::optional<double> middle;
  std::optional<tExtreme> highest, lowest;
};

}  // namespace chart
