#include "kernel/job_queue.h"

#include "core/kernel_lock.h"

void tJobQueue::Add(std::function<void()> job) {
  {
    const tKernelLock lock;
    jobs.push_back(std::move(job));
  }
  wakeUp.Set(kJobWaits);
}

int tJobQueue::Waiting() const {
  const tKernelLock lock;
  return static_cast<int>(jobs.size());
}

void tJobQueue::Work() {
  for (;;) {
    wakeUp.Wait();
    while (const auto job = Take()) job();
  }
}

std::function<void()> tJobQueue::Take() {
  const tKernelLock lock;
  if (jobs.empty()) return nullptr;
  auto job = std::move(jobs.front());
  jobs.pop_front();
  return job;
}
