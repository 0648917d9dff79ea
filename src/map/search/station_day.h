#pragma once

#include "core/ref.h"
#include "core/text/string.h"
#include "tides/current_station.h"
#include "tides/tide_station.h"

/** A day at a station, in the unit's local time. Without a prediction there is only the name;
 *  for a handle that holds no such station, not even that. */

struct tTidePayload : tTideDay {
  tString name;
};
struct tCurrentPayload : tCurrentDay {
  tString name;
};

tTidePayload PredictTideAtStation(const tSharedHandle& station, tTideTime localTime, int samples);
tCurrentPayload PredictCurrentAtStation(const tSharedHandle& station, tTideTime localTime,
                                        int samples);
