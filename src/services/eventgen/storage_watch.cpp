#include "services/eventgen/storage_watch.h"

#include <utility>

#include "core/text/translate.h"
#include "services/alarms/alarm_id.h"
#include "services/eventgen/log_recorder.h"
#include "ui/toolkit/system.h"

void tStorageWatch::Check(bool isStorageLow, bool isRefusing, int logSecondsLeft) {
  constexpr int kMinute = 60;
  const bool isNews = (isStorageLow && !saidStorageLow) || (isRefusing && !saidRefusing);
  if (isNews) {
    // To delete waypoints helps nothing when it is the PC's disk that fails.
    isStorageLow
        ? System().RaiseAlarm(kStorageLowAlarm)
        : System().RaiseAlarm(kNoticeAlarm, Tr("The data could not be stored. Please try again."));
  }
  saidStorageLow = isStorageLow;
  saidRefusing = isRefusing;

  if (logSecondsLeft == tLogRecorder::kEndless && (saidTenMinutes || saidFiveMinutes)) {
    for (const int alarm : {kLogTenMinutesAlarm, kLogFiveMinutesAlarm}) System().ClearAlarm(alarm);
  }
  // Quiet again only with twice the time left: the rest is an estimate that goes up and down.
  if (logSecondsLeft > 20 * kMinute) saidTenMinutes = false;
  if (logSecondsLeft > 10 * kMinute) saidFiveMinutes = false;
  if (logSecondsLeft < 5 * kMinute) {
    saidTenMinutes = true;
    if (!std::exchange(saidFiveMinutes, true)) System().RaiseAlarm(kLogFiveMinutesAlarm);
  } else if (logSecondsLeft < 10 * kMinute) {
    if (!std::exchange(saidTenMinutes, true)) System().RaiseAlarm(kLogTenMinutesAlarm);
  }
}
