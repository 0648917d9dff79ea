#pragma once

/** What the kernel does to measure the tasks' time while gDebugMode is on. Called with the kernel
 *  lock held. */
namespace task_load {
void InterruptBegins();
void InterruptEnds();
/** Every 100 ms. */
void Service();
}  // namespace task_load

/** Until the next TakeLongestRun (task.h): measuring asks the PC for the time at every safe point. */
void StopMeasuringRuns();
