#include "nav/navigator/leg_alarms.h"

#include <cmath>

#include "services/alarms/alarm_id.h"
#include "ui/toolkit/system.h"

void tLegAlarms::Begin(const tRaisedGpsAlarms& muted, bool isBeyond) {
  raised = muted;
  hasArrived = hasPassed = false;
  passedSuppressed = isBeyond;
}

void tLegAlarms::Watch(int alarm, bool& isRaised, bool isOn, double value, double limit,
                       bool isQuiet) {
  constexpr double kWellBelow = 0.9;
  if (!isRaised && isOn && value >= limit) {
    isRaised = true;
    if (!isQuiet) System().RaiseAlarm(alarm);
  } else if (isRaised && value <= kWellBelow * limit) {
    isRaised = false;
    System().ClearAlarm(alarm);
  }
}

tLegAlarms::tOutcome tLegAlarms::Check(const tNavData& data, bool isQuiet) {
  if (settings.anchorOn) {
    Watch(kAnchorAlarm, raised.anchor, true, data.distance, settings.anchorRadius, false);
    return UnderWay;
  }
  Watch(kOffCourseAlarm, raised.offCourse, settings.offCourseOn, std::abs(data.crossTrackError),
        settings.offCourseLimit, isQuiet);

  if (data.distance <= settings.arrivalRadius) {
    hasArrived = true;
    if (settings.arrivalOn && !raised.arrival) {
      raised.arrival = raised.passed = true;
      if (!isQuiet) System().RaiseAlarm(kArrivalAlarm);
    }
    return Arrived;
  }
  if (data.alongTrack >= 0) {
    passedSuppressed = hasPassed = false;
  } else if (!passedSuppressed) {
    hasPassed = true;
    if (settings.passedOn && !raised.passed) {
      raised.passed = true;
      if (!isQuiet) System().RaiseAlarm(kDestinationPassedAlarm);
    }
    return Passed;
  }
  return UnderWay;
}
