#pragma once

/** Timers and window events without the services: all that the shell needs of them in its tests. */
void StartSmallSystem();
/** A scanner is connected, or no longer. */
void ConnectRadar(bool on);
/** Takes the row `EventGenerator` of the task table. */
void SmallSystemMain();
