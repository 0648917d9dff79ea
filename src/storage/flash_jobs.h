#pragma once

#include <functional>

/** Long work on files and media waits here for the `FlashProgrammer` task, which does one job after
 *  the other while more urgent tasks go on. From any task. */
void AddFlashJob(std::function<void()> job);
int FlashJobsWaiting();

/** Entry of the task. */
void FlashProgrammerMain();
