#pragma once

#include <functional>

/** The timer interrupt, every 5 ms. A service adds its duty at start-up; duties run in the order of
 *  `order`, inside the interrupt: they count, post and poll, and never wait. `periodMs` is a
 * multiple of 5; the duty is told how many milliseconds have passed since its last run. */
void AddTickDuty(int order, int periodMs, std::function<void(int elapsedMs)> duty);

/** One pass at the given time of host::Clock. The tick thread calls it, and tests that turn the
 * clock by hand. */
void RunTick(long long nowMs);
