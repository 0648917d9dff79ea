#pragma once

#include "core/settings_record.h"
#include "userdata/settings/record_owner.h"

/** Counts up from 0. Times in seconds. */
struct tUpTimer {
  bool running = false;
  bool alarmOn = false;
  std::int32_t alarmAt = 0;
  std::int32_t elapsed = 0;

  void Fields(auto& record) { record.Bool(running, alarmOn).Int32(alarmAt, elapsed); }
};
inline constexpr tSettingsRecord<tUpTimer> kUpTimer{.number = 38, .onSave = TellOwner<tUpTimer>};

/** Counts down to 0. */
struct tDownTimer {
  bool running = false;
  bool alarmOn = false;
  std::int32_t start = 0;
  std::int32_t remaining = 0;

  void Fields(auto& record) { record.Bool(running, alarmOn).Int32(start, remaining); }
};
inline constexpr tSettingsRecord<tDownTimer> kDownTimer{.number = 39,
                                                        .onSave = TellOwner<tDownTimer>};

struct tAlarmClock {
  bool on = false;
  std::int16_t second = 0;
  std::int16_t minute = 0;
  std::int16_t hour = 0;

  void Fields(auto& record) { record.Bool(on).Int16(second, minute, hour); }
};
inline constexpr tSettingsRecord<tAlarmClock> kAlarmClock{.number = 40,
                                                          .onSave = TellOwner<tAlarmClock>};
