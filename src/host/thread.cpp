#include "host/thread.h"

#include <pthread.h>
#include <sched.h>
#include <time.h>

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
