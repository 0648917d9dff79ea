#pragma once

#include <span>

#include "services/alarms/alarm_id.h"
#include "services/alarms/alarm_sounds.h"

/** Nobody misses what his unit never had. */
enum class tConcerned { Everybody, Sonar, Gps };

/** What the unit does about one of its warnings. */
struct tAlarmRow {
  static constexpr int kUntilCleared = -1;
  static constexpr int kSoundOnly = 0;

  tAlarmId id;
  tConcerned concerned;
  const char* text;  // English; the raiser's detail follows it
  int priority;      // the highest is shown
  int seconds;       // for how long
  tAlarmTune tune;
  int soundRecord;                          // settings record with another sound; 0 for none
  std::span<const tAlarmId> replaces = {};  // these are out of date now
  bool onlyIfIdle = false;                  // not to be heard over another sound
  bool addsText = false;                    // to what the user has not read yet
};

/** Null for a number that is no alarm. */
const tAlarmRow* FindAlarmRow(int alarm);
