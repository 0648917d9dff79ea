#pragma once

/** Timers and window events without the services: all that the shell needs of them in its tests. */
void StartSmallSystem();
/** Takes the row `EventGenerator` of the task table. */
void SmallSystemMain();
