#include "nav/navigator/receiver_watch.h"

#include "kernel/host/device_model.h"
#include "services/alarms/alarm_id.h"
#include "services/sensors/network_state.h"
#include "ui/toolkit/system.h"

void tReceiverWatch::OnData() {
  if (secondsLeft == 0) System().ClearAlarm(kGpsSilentAlarm);
  secondsLeft = kPatience;
}

void tReceiverWatch::OnSecond() {
  if (!NetworkState().IsRunning() || !ModelHasGps() || secondsLeft == 0) return;
  if (--secondsLeft == 0) System().RaiseAlarm(kGpsSilentAlarm);
}
