#include "host/clock.h"

#include <atomic>
#include <cerrno>
#include <chrono>
#include <ctime>

namespace {

using namespace std::chrono;

constexpr sys_seconds kYear2000 = sys_days{year{2000} / 1 / 1};

/** Goes on while the PC sleeps, as a unit's clock does. */
constexpr clockid_t kSteady = CLOCK_BOOTTIME;

class tPcClock : public host::Clock {
 public:
  std::int64_t Milliseconds() override {
    std::timespec now{};
    clock_gettime(kSteady, &now);
    return std::int64_t{now.tv_sec} * 1000 + now.tv_nsec / 1'000'000;
  }
  std::int64_t UtcSeconds() override {
    return duration_cast<seconds>(system_clock::now() - kYear2000).count();
  }
  std::int32_t ZoneOffset(std::int64_t utcSeconds) override {
    const std::time_t moment = system_clock::to_time_t(kYear2000 + seconds(utcSeconds));
    std::tm local{};
    localtime_r(&moment, &local);
    return static_cast<std::int32_t>(local.tm_gmtoff);
  }
  void SleepUntil(std::int64_t time) override {
    const std::timespec end{time / 1000, time % 1000 * 1'000'000};
    while (clock_nanosleep(kSteady, TIMER_ABSTIME, &end, nullptr) == EINTR) {
    }
  }
};

constinit tPcClock pcClock;
constinit std::atomic<host::Clock*> theClock = &pcClock;

}  // namespace

host::Clock& host::TheClock() { return *theClock; }

void host::SetClock(Clock* clock) { theClock = clock ? clock : &pcClock; }
