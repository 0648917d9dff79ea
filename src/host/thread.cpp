#include "host/thread.h"

#include <linux/futex.h>
#include <pthread.h>
#include <sched.h>
#include <sys/syscall.h>
#include <time.h>
#include <unistd.h>

#include <string>

void host::NameThread(const char* name) {
  pthread_setname_np(pthread_self(), std::string(name).substr(0, 15).c_str());
}

void host::StayOnOneCore() {
  const int core = sched_getcpu();
  if (core < 0) return;
  cpu_set_t cores;
  CPU_ZERO(&cores);
  CPU_SET(static_cast<unsigned>(core), &cores);
  pthread_setaffinity_np(pthread_self(), sizeof cores, &cores);
}

void host::SleepWhile(const std::atomic<int>& word, int value) {
  syscall(SYS_futex, &word, FUTEX_WAIT_PRIVATE, value, nullptr);
}

void host::WakeSleeper(const std::atomic<int>& word) {
  syscall(SYS_futex, &word, FUTEX_WAKE_PRIVATE, 1);
}

host::tThreadTime::tThreadTime() {
  clockid_t own;
  pthread_getcpuclockid(pthread_self(), &own);
  clock = own;
}

std::int64_t host::tThreadTime::Microseconds() const {
  timespec used{};
  clock_gettime(clock, &used);
  return used.tv_sec * std::int64_t{1000000} + used.tv_nsec / 1000;
}
