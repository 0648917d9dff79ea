#include "nav/navigator/fix_watch.h"

#include "services/alarms/alarm_id.h"
#include "ui/toolkit/system.h"
#include "userdata/settings/gps_alarms.h"
#include "userdata/settings/gps_receiver.h"

namespace {

using enum tDifferentialMode;

/** Receivers that rest between fixes are given time for some of them. */
int SecondsOfPatience() {
  const tGpsUpdate update = kGpsUpdate.Load();
  if (update.mode == 0) return 5;
  return update.mode == 2 ? update.intervalMs / 1000 * 3 + 4 : 10;
}

void RaiseUnlessSilenced(tDifferentialMode mode, int satelliteAlarm, int otherAlarm) {
  if (mode != Satellite) return System().RaiseAlarm(otherAlarm);
  if (kWaasAlarms.Load().on) System().RaiseAlarm(satelliteAlarm);
}

}  // namespace

void tFixWatch::Judge(tGpsFix& now, const tGpsFix& last) {
  if (now.differentialMode == None) now.differential = false;
  const bool isTooPoor = !now.simulated && !now.differential && kWaasRequirement.Load().isRequired;
  if (isTooPoor) now.valid = now.is3D = false;

  const bool wasReal = last.valid && !last.simulated;
  if (now.valid) {
    secondsLeft = SecondsOfPatience();
  } else if (wasReal && !now.simulated) {
    const bool isReceiverPresent = now.receiverPresent;
    now = last;
    now.receiverPresent = isReceiverPresent;
    return;
  } else {
    return;
  }

  if (now.simulated) {
    // A played log watches no anchor, and whoever falls asleep over it must know that.
    const bool isAtAnchor = kGpsAlarmSettings.Load().anchorOn;
    const bool isLeft = wasReal || (isAtAnchor && now.IsOnlyShown() && !last.simulated);
    if (isLeft) System().RaiseAlarm(isAtAnchor ? kAnchorUnwatchedAlarm : kPositionLostAlarm);
  } else if (wasReal) {
    WatchCorrections(now, last);
  } else {
    missedCorrections = 0;
    System().RaiseAlarm(!now.differential                   ? kPositionAcquiredAlarm
                        : now.differentialMode == Satellite ? kWaasAcquiredAlarm
                                                            : kDgpsAcquiredAlarm);
  }
}

void tFixWatch::WatchCorrections(tGpsFix& now, const tGpsFix& last) {
  if (now.differential) {
    missedCorrections = 0;
    if (last.differential) return;
    RaiseUnlessSilenced(now.differentialMode, kWaasAcquiredAlarm, kDgpsAcquiredAlarm);
  } else if (last.differential) {
    // A single fix without them is nothing to talk about.
    if (++missedCorrections == 1) {
      now.differential = true;
      now.differentialMode = last.differentialMode;
      return;
    }
    RaiseUnlessSilenced(last.differentialMode, kWaasLostAlarm, kDgpsLostAlarm);
  }
}
