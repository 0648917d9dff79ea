#pragma once

/** Before the tasks start. */
void StartAudio();
/** The service's row of the task table. */
void AudioMain();

/** The sounds of the keys, as far as the user has them on. Either ends the sound of an alarm: who
 *  presses a key has heard it. */
void PlayKeyClick();
void PlayBeep();

/** For the factory: a steady tone until it is switched off, at a volume that stays. */
void PlayTestTone(bool on, int frequency, int volume);
