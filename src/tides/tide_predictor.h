#pragma once

#include <optional>
#include <vector>

#include "tides/tide_station.h"

/** The heights of the tide at one station, in and around one year. A subordinate station is given the
 *  constants of its reference. Times are universal unless a name says otherwise. */
class tTidePredictor {
 public:
  tTidePredictor(const tTideYear& year, const tTideStation& station, const tTideOffset& offset);

  /** Nothing at a station whose tide never turns. */
  std::optional<tTideState> GetTideAt(tTideTime time) const;

  /** The day in which `localTime` lies, with a curve of `samples` points, 1 to 800. */
  tTideDay PredictDay(tTideTime localTime, int localOffsetSeconds, int samples) const;

 private:
  // Of the reference station.
  float MetresAt(int minute) const;
  bool Rises(int minute, int way) const { return sum.At(minute) < sum.At(minute + way); }
  tTideEvent Extreme(int minute, bool isHigh, tTideTime near) const;
  std::optional<tTideEvent> FindExtreme(tTideTime time, int way) const;
  std::vector<tTideEvent> FindExtremes(tTideTime begin, tTideTime end) const;

  /** Of the station itself: with one before `begin` and one after `end`, or none at all. */
  std::vector<tTideEvent> FindCorrectedExtremes(tTideTime begin, tTideTime end) const;

  tHarmonicSum sum;
  float datumFeet;
  tTideOffset offset;
};
