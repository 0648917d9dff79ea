#pragma once

#include <atomic>
#include <cstdint>

namespace host {

/** Shows in the PC's tools; cut after 15 characters. */
void NameThread(const char* name);

/** The calling thread, and those that it starts from now on, share one core of the PC. Threads that
 *  only take turns wake each other ten times as fast there. */
void StayOnOneCore();

/** Between two looks at a word that another core is about to change. */
inline void RestWhileLooking() {
#if defined(__x86_64__)
  __builtin_ia32_pause();
#elif defined(__aarch64__)
  asm volatile("yield");
#endif
}

/** Sleeps unless the word has changed; may also return for no reason. The library's own waiting first
 *  offers the core to other programs several times, which on a busy PC costs more than the sleep. */
void SleepWhile(const std::atomic<int>& word, int value);
/** Wakes one thread that sleeps on the word. */
void WakeSleeper(const std::atomic<int>& word);

/** Processor time that a thread has used; any thread may read it while that one lives. */
class tThreadTime {
 public:
  /** Of the calling thread. */
  tThreadTime();
  std::int64_t Microseconds() const;

 private:
  int clock;
};

}  // namespace host
