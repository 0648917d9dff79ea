#pragma once

#include <cstdint>
#include <functional>

/** The timer interrupt's duties, in their order within a pass. */
enum tTickDuty : int {
  CanPoll,       // 10 ms
  SerialPoll,    // 10 ms
  GpsClock,      // 5 ms
  KernelDuty,    // 100 ms: sleeps, time-outs, turns between equal tasks
  EventTick,     // 5 ms
  SonarStep,     // 50 ms
  MediaCheck,    // 1000 ms
  SupplyCheck,   // 5 ms
  DeviceSearch,  // 1000 ms; this one runs after the interrupt, without the lock, and may wait
};

/** Runs `run` inside the timer interrupt every `periodMs`, a multiple of 5: it counts, posts and
 *  polls, and never waits. It is told how many milliseconds have passed since its last run. */
void AddTickDuty(tTickDuty duty, int periodMs, std::function<void(int elapsedMs)> run);

/** Starts the thread that calls RunTick for every 5 ms of host::Clock. One that was held up catches
 *  up to a second and gives up what is older. */
void StartTick();
/** One pass at the given time. Tests that turn the clock by hand call it themselves. */
void RunTick(std::int64_t nowMs);
