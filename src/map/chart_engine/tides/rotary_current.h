#pragma once

#include "map/chart_engine/tides/current_data.h"

namespace chart {

/** A stream with two axes. It turns round rather than reverses, so its events are found by going
 *  along its speed in steps of three minutes. */
class tRotaryCurrent : public tCurrentMethod {
 public:
  tRotaryCurrent(tHarmonicCurve major, tHarmonicCurve minor, const tStationData& data);

  tStream At(tMoment time) override;
  std::optional<std::vector<tStream>> Day(tMoment start) override;
  /** At most `count`, and none from `end` on. */
  std::optional<std::vector<tStream>> Events(tMoment start, size_t count, tMoment end);

  const tDirections directions;

 private:
  /** The speed that parts a stream from a slack. */
  double Threshold(tMoment start);
  std::optional<tStream> NextEvent(tMoment time, double threshold);

  const tHarmonicCurve major, minor;
  /** Of the first axis from north. */
  const double turnRadians;
};

}  // namespace chart
