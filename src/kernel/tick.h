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
 *  polls, and never waits. It is told how many milliseconds have passed since its last run, a day's at
 *  most at a time. */
void AddTickDuty(tTickDuty duty, int periodMs, std::function<void(int elapsedMs)> run);

/** Starts the thread that calls RunTick for every 5 ms of host::Clock. Being woken costs the PC much
 *  more than the passes, so it runs several at a time: every kRestingBeatMs, unless it is wanted
 *  sooner. One that was held up catches up to a second and gives up what is older. */
void StartTick();
/** The periods of all that a user can watch moving are multiples of it. */
constexpr int kRestingBeatMs = 50;
/** A line has traffic, or something needs shorter steps than the beat: after its present sleep the
 *  thread wakes every 10 ms, until two beats have passed without this call. */
void HurryTick();
/** For a duty with a timer, in every pass while that runs: the thread wakes when it ends. */
void WantTickIn(std::int64_t ms);
/** How far the passes are behind the clock: a timer that starts now has to count so much more. */
int TickLagMs();

/** One pass at the given time. Tests that turn the clock by hand call it themselves. */
void RunTick(std::int64_t nowMs);
