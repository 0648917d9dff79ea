#pragma once

/** Before the tasks start. */
void StartAudio();
/** The service's row of the task table. */
void AudioMain();

/** The sounds of the keys, as far as the user has them on. Either ends the sound of an alarm: who
 *  presses a key has heard it. */
void PlayKeyClick();
void PlayBeep();
