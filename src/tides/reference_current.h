#pragma once

#include <optional>
#include <vector>

#include "tides/current_station.h"

/** The current at a station with constants of its own, in universal time. Its events come in the order
 *  maximum flood, slack before ebb, maximum ebb, slack before flood. A reversing current stands still at
 *  a slack; one of two components only has its least speed there. */
class tReferenceCurrent {
 public:
  using tEvents = std::vector<tCurrentEvent>;

  tReferenceCurrent(const tTideYear& year, const tCurrentStation& station);

  bool IsFlat() const { return first.IsFlat() && second.IsFlat(); }

  /** `Flood`, or `Ebb` with a negative speed. */
  tCurrentEvent SignedCurrentAt(tTideTime time) const;
  /** With one before `begin` and one after `end`, or none at all. */
  tEvents FindEventsWithNeighbours(tTideTime begin, tTideTime end) const;

  struct tMinutes {
    tEvents events;
    /** Signed, one for each minute. */
    tEvents samples;
  };
  tMinutes MinuteByMinute(tTideTime begin, int count) const;

 private:
  using tType = tCurrentEvent::tType;

  bool Reverses() const { return kind == tCurrentStation::Reversing; }
  tCurrentEvent Sample(double firstSum, double secondSum) const;
  tCurrentEvent At(int minute) const;
  bool IsNearerEbb(const tCurrentEvent& sample) const;

  tType FirstSought(int minute, int way) const;
  bool IsPast(tType& sought, int minute, int way) const;
  std::optional<tCurrentEvent> Find(tType sought, int from, int way, int reach,
                                    tTideTime near) const;
  std::optional<tCurrentEvent> FindEvent(tTideTime time, int way) const;
  tEvents FindEvents(tTideTime begin, tTideTime end) const;
  tEvents EventsFromSeries(const tEvents& samples) const;

  tHarmonicSum first, second;
  float firstMean, secondMean;
  tCurrentStation::tKind kind;
  bool isHydraulic;
  float floodDegrees, ebbDegrees;
};
