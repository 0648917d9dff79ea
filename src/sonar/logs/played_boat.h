#pragma once

#include "userdata/settings/recordings.h"

inline bool MovesBoat(const tPlayedRecording& played) { return played.on && played.movesBoat; }

/** The simulated boat follows a log from now on, or stops with it. Call it with no lock held. */
void HandOverBoat(const tPlayedRecording& before, const tPlayedRecording& now);
