#pragma once

#include "nav/navigation/nav_data.h"
#include "userdata/settings/gps_alarms.h"

/** Warns of what happens on the way: the anchor drags, the boat leaves its course, arrives, or passes
 *  its destination. Each once, until the reason for it has gone. */
class tLegAlarms {
 public:
  enum tOutcome { UnderWay, Arrived, Passed };
  /** How the boat lies to its leg. With `isQuiet` nobody is told of the course and of arrivals. */
  tOutcome Check(const tNavData& data, bool isQuiet);

  /** A new destination. Those alarms that are marked as raised already never come for it. */
  void Begin(const tRaisedGpsAlarms& muted, bool passedSuppressed);

  tGpsAlarmSettings settings;
  tRaisedGpsAlarms raised;
  bool hasArrived = false;
  bool hasPassed = false;

 private:
  /** Raised at the limit, and cleared well below it. */
  void Watch(int alarm, bool& isRaised, bool isOn, double value, double limit, bool isQuiet);

  /** The boat began beyond its destination. */
  bool passedSuppressed = false;
};
