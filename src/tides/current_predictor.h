#pragma once

#include <optional>

#include "tides/reference_current.h"

/** The tidal current at one station, in and around one year. A subordinate station is given the
 *  constants of its reference. Times are universal unless a name says otherwise. */
class tCurrentPredictor {
 public:
  tCurrentPredictor(const tTideYear& year, const tCurrentStation& station,
                    const tCurrentOffset& offset)
      : reference(year, station), offset(offset) {}

  /** `Flood`, or `Ebb` with a negative speed. Nothing where the constants give no prediction. */
  std::optional<tCurrentEvent> GetCurrentAt(tTideTime time) const;

  /** The day in which `localTime` lies, with a curve of `samples` points, 1 to 800. */
  tCurrentDay PredictDay(tTideTime localTime, int localOffsetSeconds, int samples) const;

 private:
  /** Of the station itself: every peak and slack, with one before `begin` and one after `end`, or none
   *  at all. */
  std::vector<tCurrentEvent> FindEvents(tTideTime begin, tTideTime end) const;

  tReferenceCurrent reference;
  tCurrentOffset offset;
};
