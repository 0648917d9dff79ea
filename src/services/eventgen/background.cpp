#include "services/eventgen/background.h"

#include <deque>
#include <utility>

#include "core/kernel_lock.h"
#include "kernel/event_flags.h"
#include "kernel/task.h"

namespace {

constexpr int kPriority = 30;

std::deque<std::function<void()>>& Jobs() {
  static auto& jobs = *new std::deque<std::function<void()>>;
  return jobs;
}
constinit tEventFlags hasJobs(1);
bool hasWorker = false;

std::function<void()> TakeJob() {
  tKernelLock lock;
  if (Jobs().empty()) return nullptr;
  auto job = std::move(Jobs().front());
  Jobs().pop_front();
  return job;
}

void Work() {
  while (true) {
    hasJobs.Wait();
    while (const auto job = TakeJob()) job();
  }
}

}  // namespace

void RunInBackground(std::function<void()> job) {
  tKernelLock lock;
  Jobs().push_back(std::move(job));
  if (!std::exchange(hasWorker, true)) StartTask(CreateTask(kPriority, "Background", Work));
  hasJobs.Set(1);
}
