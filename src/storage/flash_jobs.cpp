#include "storage/flash_jobs.h"

#include <deque>

#include "core/kernel_lock.h"
#include "kernel/event_flags.h"

namespace {

constexpr uint32_t kJob = 1;
constinit tEventFlags wake(kJob);

/** Guarded by the kernel lock. */
std::deque<std::function<void()>>& Jobs() {
  static auto& jobs = *new std::deque<std::function<void()>>;
  return jobs;
}

std::function<void()> TakeJob() {
  tKernelLock lock;
  if (Jobs().empty()) return nullptr;
  auto job = std::move(Jobs().front());
  Jobs().pop_front();
  return job;
}

}  // namespace

void AddFlashJob(std::function<void()> job) {
  {
    tKernelLock lock;
    Jobs().push_back(std::move(job));
  }
  wake.Set(kJob);
}

int FlashJobsWaiting() {
  tKernelLock lock;
  return static_cast<int>(Jobs().size());
}

void FlashProgrammerMain() {
  for (;;) {
    wake.Wait();
    while (const auto job = TakeJob()) job();
  }
}
