#pragma once

#include <atomic>

#include "host/thread.h"

/** What a task's thread waits for until its turn comes. A request and its reply hand the processor
 *  over and back within a microsecond or two, so the thread looks for that long before it goes to
 *  sleep: a wake-up by the PC costs several times as much. */
class tBaton {
 public:
  void Give() {
    if (state.exchange(Given, std::memory_order_acq_rel) == Asleep) host::WakeSleeper(state);
  }

  void Await() {
    for (int look = 0; look < kLooks; ++look) {
      if (Take()) return;
      host::RestWhileLooking();
    }
    int none = None;
    state.compare_exchange_strong(none, Asleep, std::memory_order_relaxed);
    while (!Take()) host::SleepWhile(state, Asleep);
  }

 private:
  static constexpr int kLooks = 50;
  enum { None, Given, Asleep };
  bool Take() {
    if (state.load(std::memory_order_acquire) != Given) return false;
    state.store(None, std::memory_order_relaxed);
    return true;
  }
  std::atomic<int> state{None};
};
