#pragma once

#include "map/chart_engine/tides/derived_curve.h"

/** What harmonic currents with one axis and with two have in common. */
namespace chart {

struct tDirections {
  std::optional<double> flood, ebb;

  static tDirections Of(const tStationData& measured) {
    return {measured.Value(20), measured.Value(36)};
  }
};

/** Along the first or the second axis. */
std::optional<tHarmonicCurve> CurrentCurve(const tStationSource& source, int axis);

/** How a secondary station's current differs from that of its reference. */
struct tCurrentDifferences {
  explicit tCurrentDifferences(const tStationSource& source);

  /** Moves the events of the reference; what lacks its difference or leaves the day is dropped. */
  std::vector<tStream> Applied(const std::vector<tStream>& events, tMoment dayStart) const;
  const tDifference& Of(tStream::tKind event) const;

  tDifference flood, ebb, slackBeforeFlood, slackBeforeEbb;
  tDirections directions;
};

}  // namespace chart
