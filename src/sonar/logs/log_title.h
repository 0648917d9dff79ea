#pragma once

#include "userdata/settings/recordings.h"

// What the title bar of a page adds while its instrument records or plays.

/** Each is followed by its other phase. */
constexpr int kRecordingIcon = 396;
constexpr int kPlayingIcon = 402;
constexpr int kRewindingIcon = 408;

tString RecordingNote(const tString& path, int secondsLeft);
/** Empty while nothing plays. */
tString PlayingNote(const tPlayedRecording& played);
