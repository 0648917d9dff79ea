#pragma once

#include <array>

#include "map/chart_engine/tides/method.h"

namespace chart {

/** A height, or a speed along one axis, as a sum of cosines. */
class tHarmonicCurve {
 public:
  struct tLayout {
    /** Of the mean in the station's data; amplitudes and phases follow it. */
    size_t offset;
    size_t constituents;
    double unit = 1;
    bool isSquared = false;
  };
  /** Nothing for a curve without any amplitude, and for a year that the chart's table lacks. */
  static std::optional<tHarmonicCurve> Of(const tStationSource& source, const tLayout& layout);

  double At(tMoment time) const { return Scaled(Swing(time)); }
  /** The sum alone, between -1 and 1, or its first or second derivative. */
  double Swing(tMoment time, int order = 0) const;
  double Scaled(double swing) const;
  /** The part of the swing that takes longer than 12 days. */
  double SlowSwing(tMoment time) const;

  struct tTurn {
    tMoment time;
    bool isHigh;
  };
  /** Both find their moment up to 15 seconds late. */
  std::optional<tTurn> NextTurn(tMoment after) const;
  std::optional<tMoment> ChangeOfSign(tMoment from, tMoment to) const;

 private:
  struct tTerm {
    double share;  // of the largest sum
    double radiansPerSecond;
    double lag;
    /** At the start of the year before `year`, of that year, and of the next. */
    std::array<double, 3> argument;
  };
  /** As it follows from the constants of one year, 0 to 2. */
  double SumFor(int yearIndex, tMoment time, int order, double fastest = INFINITY) const;
  double Blended(int earlierYear, tMoment time, int order) const;
  /** No derivative of that order is larger. */
  double Bound(int order) const;

  std::vector<tTerm> terms;
  /** Of the three years, and the end of the last. */
  std::array<tMoment, 4> yearStart{};
  std::array<bool, 3> hasYear{};
  /** The constants change at midnight in Greenwich. */
  tMoment zone = 0;
  double mean = 0;
  double largestSum = 0;
  bool isSquared = false;
};

}  // namespace chart
