#include "dialogs/service/updates/file_sender.h"

#include <deque>

#include "core/kernel_lock.h"
#include "dialogs/service/updates/serial_job.h"
#include "services/eventgen/event_generator.h"
#include "services/pclink/pc_link.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/window.h"

namespace {

class tFrameJob : public tSerialJob {
 public:
  tFrameJob(tWindow& owner, tByteArray frame)
      : tSerialJob(tBorrowedPort::kLinkPort, tPcLink::kBaud),
        owner(&owner),
        frame(std::move(frame)) {}

  const tRef<tWindow> owner;

 private:
  void Work() override {
    if (!frame.empty()) return Write(std::exchange(frame, {}));
    if (IsSent()) Finish();
  }

  tByteArray frame;
};

/** Guarded by the kernel lock. Only the EventGenerator task works on the first, and takes it away. */
std::deque<std::shared_ptr<tFrameJob>>& Jobs() {
  static auto& jobs = *new std::deque<std::shared_ptr<tFrameJob>>;
  return jobs;
}

std::shared_ptr<tFrameJob> FirstJob() {
  tKernelLock lock;
  return Jobs().empty() ? nullptr : Jobs().front();
}

void SendOn() {
  const auto job = FirstJob();
  if (!job) return;
  job->Step();
  if (!job->HasEnded()) return;
  if (!job->Failure().IsEmpty()) ShowError(*job->owner, job->Failure());
  tKernelLock lock;
  Jobs().pop_front();
}

}  // namespace

void SendFrameInBackground(tWindow& owner, tByteArray frame) {
  auto job = std::make_shared<tFrameJob>(owner, std::move(frame));
  tKernelLock lock;
  Jobs().push_back(std::move(job));
}

void StartFileSender() {
  EventGenerator().ticks.Add(
      {.step = tTickStep::PcLink, .everyMs = tSerialJob::kStepMs, .run = SendOn, .hasWork = [] {
         return !Jobs().empty();
       }});
}
