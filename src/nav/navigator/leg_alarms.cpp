#include "nav/navigator/leg_alarms.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/lengths.h"
#include "ui/toolkit/system.h"

namespace {

constexpr double kTenthOfMile = tGpsAlarmSettings::kTenthOfMile;

}  // namespace

void tLegAlarms::Withdraw() {
  System().ClearAlarm(kOffCourseAlarm);
  System().ClearAlarm(kAnchorAlarm);
  furthest = 0;
}

bool tLegAlarms::HasWeighedAnchor(const tNavData& data) const {
  constexpr double kQuarterOfMile = 2.5 * kTenthOfMile;
  return settings.anchorOn && data.distance > std::max(kQuarterOfMile, 2 * settings.anchorRadius);
}

void tLegAlarms::Set(const tGpsAlarmSettings& now, tRaisedGpsAlarms& raised) {
  using tSettings = tGpsAlarmSettings;
  const tSettings before = std::exchange(settings, now);
  if (IsWatchOver(before, now, &tSettings::anchorOn, &tSettings::anchorRadius)) {
    anchor.End(raised.anchor);
  }
  if (IsWatchOver(before, now, &tSettings::offCourseOn, &tSettings::offCourseLimit)) {
    offCourse.End(raised.offCourse);
  }
}

tLegAlarms::tOutcome tLegAlarms::Check(tLegProgress& leg, const tNavData& data, const tKind& kind) {
  constexpr double kWellInside = 0.9;
  if (settings.anchorOn && !kind.isAnchorLeft) {
    const double off = data.distance, limit = settings.anchorRadius;
    anchor.Check(leg.raised.anchor, off >= limit ? off : 0, off <= kWellInside * limit);
    return UnderWay;
  }
  if (settings.offCourseOn) {
    // Whoever has been at his last mark has no course that he could leave.
    const bool hasCourse = !leg.raised.passed || leg.comesBack;
    const double off = hasCourse ? std::abs(data.crossTrackError) : 0;
    const double limit = settings.offCourseLimit;
    offCourse.Check(leg.raised.offCourse, off >= limit ? 1 : 0, off <= kWellInside * limit,
                    kind.isQuiet);
  }
  if (HasArrived(leg, data, kind.isQuiet)) return Arrived;
  return HasPassed(leg, data, kind) ? Passed : UnderWay;
}

/** From pots or another berth. Only a mile nearer it is sure that he does not just move about there. */
bool tLegAlarms::ComesBack(tLegProgress& leg, const tNavData& data) {
  constexpr double kMile = 10 * kTenthOfMile, kTurn = 30 / kMetresPerNauticalMile;
  const bool hasLeft = leg.raised.passed && data.distance > kTenthOfMile;
  leg.comesBack &= hasLeft;
  furthest = hasLeft && !leg.comesBack ? std::max(furthest, data.distance) : data.distance;
  const double nearer = furthest - data.distance;
  if (nearer < kTurn || data.vmg <= 0) return false;
  const bool isOnLine = data.alongTrack >= 0 && std::abs(data.crossTrackError) <= kTenthOfMile;
  leg.comesBack = nearer >= kMile && isOnLine;
  return !isOnLine;
}

bool tLegAlarms::HasArrived(tLegProgress& leg, const tNavData& data, bool isQuiet) {
  const bool isSettingOut = std::exchange(leg.isSettingOut, false);
  if (data.distance > settings.arrivalRadius) {
    // Not at the very edge, where a boat that lies there would arrive with every wave.
    constexpr double kWellOutside = 2;
    const bool hasLeft = data.distance > kWellOutside * settings.arrivalRadius;
    if (hasLeft) leg.hasArrived = leg.raised.arrival = false;
    return false;
  }
  beyond.reset();
  leg.hasArrived = true;
  if (data.distance <= kTenthOfMile) leg.raised.passed = true;
  if (settings.arrivalOn && !leg.raised.arrival) {
    leg.raised.arrival = true;
    if (!isQuiet && !isSettingOut) System().RaiseAlarm(kArrivalAlarm);
  }
  return true;
}

bool tLegAlarms::HasPassed(tLegProgress& leg, const tNavData& data, const tKind& kind) {
  if (data.alongTrack >= 0 && !kind.hasRounded) {
    leg.hasPassed = false;
    beyond.reset();
    return false;
  }
  if (!leg.hasPassed && !IsSecondBeyond(data)) return false;
  beyond.reset();
  leg.hasPassed = true;
  leg.comesBack = false;
  const bool isNews = !std::exchange(leg.raised.passed, true) && !leg.raised.arrival;
  if (settings.passedOn && isNews && !kind.isQuiet) System().RaiseAlarm(kDestinationPassedAlarm);
  return true;
}

/** A single wrong fix passes no mark. One that is told again is still one. */
bool tLegAlarms::IsSecondBeyond(const tNavData& data) {
  if (!beyond || beyond->destination != data.destination) beyond = data;
  return beyond->fix.utc != data.fix.utc || beyond->fix.Position() != data.fix.Position();
}
