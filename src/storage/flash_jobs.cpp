#include "storage/flash_jobs.h"

#include "kernel/job_queue.h"

namespace {

tJobQueue& Jobs() {
  static auto& jobs = *new tJobQueue;
  return jobs;
}

}  // namespace

void AddFlashJob(std::function<void()> job) { Jobs().Add(std::move(job)); }

int FlashJobsWaiting() { return Jobs().Waiting(); }

void FlashProgrammerMain() { Jobs().Work(); }
