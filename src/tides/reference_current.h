#pragma once

#include <vector>

#include "tides/current_station.h"

/** The current at a station with constants of its own, in universal time. */
class tReferenceCurrent {
 public:
  tReferenceCurrent(const tTideYear& year, const tCurrentStation& station);

  bool IsFlat() const { return first.IsFlat() && second.IsFlat(); }

  /** `Flood`, or `Ebb` with a negative speed. */
  tCurrentEvent At(tTideTime time) const;
  /** The same for each of `count` minutes; far quicker than as many calls of At. */
  std::vector<tCurrentEvent> MinuteByMinute(tTideTime begin, int count) const;

  /** By turns the peaks of the speed and what lies between them: a slack, or the weakest moment of a
   *  stream that runs on. At least one lies before `begin` and one after `end`, or there are none. A
   *  reversing current stands still at a slack; one of two components only has its least speed. */
  std::vector<tCurrentEvent> FindEvents(tTideTime begin, tTideTime end) const;

 private:
  bool Reverses() const { return kind == tCurrentStation::Reversing; }
  tCurrentEvent Sample(double firstSum, double secondSum) const;
  std::vector<tCurrentEvent> EventsWithin(tTideTime begin, tTideTime end) const;

  tHarmonicSum first, second;
  float firstMean, secondMean;
  tCurrentStation::tKind kind;
  bool isHydraulic;
  float floodDegrees, ebbDegrees;
};
