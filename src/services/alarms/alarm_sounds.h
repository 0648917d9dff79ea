#pragma once

#include "services/audio/variant_list.h"
#include "userdata/settings/sounds.h"

/** What an alarm sounds like. */
enum class tAlarmTune : int {
  Deep,
  Shallow,
  Zone,
  HighChirp,
  MiddleChirp,
  LowChirp,
  LowestChirp,
  LogEnds,
  Lost,
  Acquired,
  Arrival,
  OffCourse,
  Anchor,
  Notice,
  Timer,
  CardIn,
  CardOut,
  None,
};

/** In the style that the user has chosen. Short signals are the same in several. */
tVariantList AlarmSound(tAlarmTune tune, tAlarmStyle style);
