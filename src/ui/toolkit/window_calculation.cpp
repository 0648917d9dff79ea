#include "ui/toolkit/window_calculation.h"

#include <algorithm>
#include <mutex>
#include <vector>

#include "kernel/event_flags.h"
#include "kernel/mutex.h"
#include "ui/toolkit/window.h"

namespace {
constexpr std::uint32_t kWake = 1;
tEventFlags gWork(kWake);
tMutex gLock(tLockRank::Service);
std::vector<tRef<tWindow>> gTargets;

std::vector<tRef<tWindow>> Targets() {
  std::lock_guard guard(gLock);
  return gTargets;
}
}  // namespace

void tWindowCalculation::Join(const tRef<tWindow>& window) {
  std::lock_guard guard(gLock);
  if (std::find(gTargets.begin(), gTargets.end(), window) == gTargets.end()) {
    gTargets.push_back(window);
  }
}

void tWindowCalculation::Withdraw(const tWindow& window) {
  tRef<tWindow> last;  // ends outside the lock
  std::lock_guard guard(gLock);
  const auto at = std::find_if(gTargets.begin(), gTargets.end(),
                               [&](auto& target) { return target.Get() == &window; });
  if (at == gTargets.end()) return;
  last = *at;
  gTargets.erase(at);
}

void tWindowCalculation::Wake() { gWork.Set(kWake); }

void WindowCalculationMain() {
  while (true) {
    gWork.Wait();
    for (bool more = true; more;) {
      more = false;
      for (const tRef<tWindow>& target : Targets()) more |= target->Calculate();
    }
  }
}
