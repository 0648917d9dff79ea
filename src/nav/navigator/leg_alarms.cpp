#include "nav/navigator/leg_alarms.h"

#include <cmath>
#include <utility>

#include "ui/toolkit/system.h"

void tLegAlarms::Withdraw() {
  System().ClearAlarm(kOffCourseAlarm);
  System().ClearAlarm(kAnchorAlarm);
}

void tLegAlarms::Set(const tGpsAlarmSettings& now, tRaisedGpsAlarms& raised) {
  const tGpsAlarmSettings before = std::exchange(settings, now);
  const auto hasChanged = [&](auto on, auto limit) {
    return before.*on && (!(now.*on) || now.*limit != before.*limit);
  };
  using tSettings = tGpsAlarmSettings;
  if (hasChanged(&tSettings::anchorOn, &tSettings::anchorRadius)) anchor.End(raised.anchor);
  if (hasChanged(&tSettings::offCourseOn, &tSettings::offCourseLimit))
    offCourse.End(raised.offCourse);
}

void tLegAlarms::tLimit::Check(bool& isRaised, bool isOn, double value, double limit,
                               bool isQuiet) {
  constexpr double kWellBelow = 0.9;
  const bool isBack = watch.IsBack(value >= limit, value <= kWellBelow * limit);
  if (isRaised && isBack) End(isRaised);
  if (!isRaised && isOn && value >= limit) {
    isRaised = true;
    if (!isQuiet) System().RaiseAlarm(alarm);
  }
}

void tLegAlarms::tLimit::End(bool& isRaised) {
  isRaised = false;
  System().ClearAlarm(alarm);
}

/** A single wrong fix passes no mark. One that is told again is still one. */
bool tLegAlarms::IsSecondBeyond(const tGpsFix& fix) {
  if (!beyond) beyond = fix;
  return beyond->utc != fix.utc || beyond->Position() != fix.Position();
}

tLegAlarms::tOutcome tLegAlarms::Check(tLegProgress& leg, const tNavData& data, bool isQuiet) {
  if (settings.anchorOn) {
    anchor.Check(leg.raised.anchor, true, data.distance, settings.anchorRadius, false);
    return UnderWay;
  }
  offCourse.Check(leg.raised.offCourse, settings.offCourseOn, std::abs(data.crossTrackError),
                  settings.offCourseLimit, isQuiet);

  const bool isSettingOut = std::exchange(leg.isSettingOut, false);
  if (data.distance <= settings.arrivalRadius) {
    beyond.reset();
    leg.hasArrived = true;
    if (settings.arrivalOn && !leg.raised.arrival) {
      leg.raised.arrival = leg.raised.passed = true;
      if (!isQuiet && !isSettingOut) System().RaiseAlarm(kArrivalAlarm);
    }
    return Arrived;
  }
  // Not at the very edge, where a boat that lies there would arrive with every wave.
  constexpr double kWellOutside = 2;
  if (data.distance > kWellOutside * settings.arrivalRadius) {
    leg.hasArrived = leg.raised.arrival = false;
  }

  if (data.alongTrack >= 0) {
    leg.beganBeyond = leg.hasPassed = false;
    beyond.reset();
    return UnderWay;
  }
  if (leg.beganBeyond || (!leg.hasPassed && !IsSecondBeyond(data.fix))) return UnderWay;
  beyond.reset();
  leg.hasPassed = true;
  if (settings.passedOn && !leg.raised.passed) {
    leg.raised.passed = true;
    if (!isQuiet) System().RaiseAlarm(kDestinationPassedAlarm);
  }
  return Passed;
}
