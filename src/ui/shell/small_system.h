#pragma once

/** Timers and window events, and nothing else of what services do for windows
 * (ui/toolkit/system.h): for tests of windows, and for a unit that has no services yet. */
void StartSmallSystem();
/** Takes the row `EventGenerator` of the task table meanwhile. */
void SmallSystemMain();
