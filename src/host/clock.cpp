#include "host/clock.h"

#include <atomic>
#include <chrono>
#include <ctime>
#include <thread>

namespace {

using namespace std::chrono;

class tPcClock : public host::Clock {
 public:
  std::int64_t Milliseconds() override {
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
  }
  std::int64_t UtcSeconds() override {
    constexpr sys_seconds kEpoch = sys_days{year{2000} / 1 / 1};
    return duration_cast<seconds>(system_clock::now() - kEpoch).count();
  }
  std::int32_t ZoneOffset() override {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return static_cast<std::int32_t>(local.tm_gmtoff);
  }
  void SleepUntil(std::int64_t time) override {
    std::this_thread::sleep_until(steady_clock::time_point(milliseconds(time)));
  }
};

constinit tPcClock pcClock;
constinit std::atomic<host::Clock*> theClock = &pcClock;

}  // namespace

host::Clock& host::TheClock() { return *theClock; }

void host::SetClock(Clock* clock) { theClock = clock ? clock : &pcClock; }
