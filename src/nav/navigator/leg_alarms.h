#pragma once

#include "nav/navigation/nav_data.h"
#include "services/alarms/alarm_id.h"
#include "services/alarms/limit_watch.h"
#include "userdata/settings/gps_alarms.h"
#include "userdata/settings/nav_destination.h"

/** Warns of what happens on the way: the anchor drags, the boat leaves its course, arrives, or passes
 *  its destination. Each once, until the reason for it has gone. */
class tLegAlarms {
 public:
  enum tOutcome { UnderWay, Arrived, Passed };
  /** How the boat lies to its leg, which takes note of what has been told. With `isQuiet` nobody is
   *  told of the course and of arrivals. */
  tOutcome Check(tLegProgress& leg, const tNavData& data, bool isQuiet);
  /** Another boat sails now: the course and the anchor of the last one are no matter any more. */
  static void Withdraw();

  const tGpsAlarmSettings& Settings() const { return settings; }
  /** The course and the anchor are watched anew where that was switched off or got another limit. */
  void Set(const tGpsAlarmSettings& now, tRaisedGpsAlarms& raised);

 private:
  /** Raised at the limit, and cleared well below it or after a while below it. */
  struct tLimit {
    int alarm;
    tLimitWatch watch = {};

    void Check(bool& isRaised, bool isOn, double value, double limit, bool isQuiet);
    void End(bool& isRaised);
  };

  bool IsSecondBeyond(const tGpsFix& fix);

  tGpsAlarmSettings settings;
  tLimit anchor{kAnchorAlarm};
  tLimit offCourse{kOffCourseAlarm};
  std::optional<tGpsFix> beyond;  // the last fix, if it was the first beyond the destination
};
