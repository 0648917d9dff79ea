#include "services/eventgen/background.h"

#include <utility>

#include "core/kernel_lock.h"
#include "kernel/job_queue.h"
#include "kernel/task.h"

namespace {

constexpr int kPriority = 30;

tJobQueue& Jobs() {
  static auto& jobs = *new tJobQueue;
  return jobs;
}

bool hasWorker = false;

}  // namespace

void RunInBackground(std::function<void()> job) {
  tKernelLock lock;
  if (!std::exchange(hasWorker, true)) {
    StartTask(CreateTask(kPriority, "Background", [] { Jobs().Work(); }));
  }
  Jobs().Add(std::move(job));
}
