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

/** Starts the thread that calls RunTick for every 5 ms of host::Clock. Being woken costs the PC much
 *  more than the passes, so it runs several at a time, every 25 ms unless a duty wants it sooner.
 *  One that was held up catches up to a second and gives up what is older. */
void StartTick();
/** For a duty that has met traffic on its line: the next passes come after 10 ms. */
void HurryTick();
/** For a duty with a timer, in every pass while that runs: a pass comes when it ends. */
void WantTickIn(std::int64_t ms);
/** One pass at the given time. Tests that turn the clock by hand call it themselves. */
void RunTick(std::int64_t nowMs);
