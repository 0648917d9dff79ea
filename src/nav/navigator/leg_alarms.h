#pragma once

#include "nav/navigation/nav_data.h"
#include "services/alarms/alarm_id.h"
#include "services/alarms/limit_alarm.h"
#include "userdata/settings/gps_alarms.h"
#include "userdata/settings/nav_destination.h"

/** Warns of what happens on the way: the anchor drags, the boat leaves its course, arrives, or passes
 *  its destination. Each once, until the reason for it has gone; the anchor also at twice the distance. */
class tLegAlarms {
 public:
  enum tOutcome {
    UnderWay,
    Arrived,
    Passed,
  };
  struct tKind {
    bool isQuiet = false;       // nobody is told of the course and of arrivals
    bool isAnchorLeft = false;  // another boat sails, and the real one lies at anchor
    bool hasRounded = false;    // the mark, and lies on the next leg
  };
  /** To the mark at which he has been, by another way than along the line. */
  bool ComesBack(tLegProgress& leg, const tNavData& data);
  /** How the boat lies to its leg, which takes note of what has been told. */
  tOutcome Check(tLegProgress& leg, const tNavData& data, const tKind& kind);
  /** Whoever puts the anchor alarm out that far off has not dragged there. */
  bool HasWeighedAnchor(const tNavData& data) const;
  /** Another boat sails now: the course and the anchor of the last one are no matter any more. */
  void Withdraw();

  const tGpsAlarmSettings& Settings() const { return settings; }
  /** The course and the anchor are watched anew where that was switched off or got another limit. */
  void Set(const tGpsAlarmSettings& now, tRaisedGpsAlarms& raised);

 private:
  bool HasArrived(tLegProgress& leg, const tNavData& data, bool isQuiet);
  bool HasPassed(tLegProgress& leg, const tNavData& data, const tKind& kind);
  bool IsSecondBeyond(const tNavData& data);

  tGpsAlarmSettings settings;
  tLimitAlarm anchor{kAnchorAlarm};
  tLimitAlarm offCourse{kOffCourseAlarm};
  double furthest = 0;             // from the last mark since she was there
  std::optional<tNavData> beyond;  // the last, if it was the first beyond its destination
};
