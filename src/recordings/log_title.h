#pragma once

#include "services/eventgen/log_recorder.h"
#include "userdata/settings/recordings.h"

// What the title bar of a page adds while its instrument records or plays.

/** Each is followed by its other phase. */
constexpr int kRecordingIcon = 396;
constexpr int kPlayingIcon = 402;
constexpr int kRewindingIcon = 408;

/** The log that plays, else the one that is recorded: above all nobody may take old echoes for what is
 *  around him. Empty without either. */
tString LogNote(const tPlayedRecording& played, bool isRecorded, const tString& path,
                tLogRecorder& recorder);
