#include "dialogs/service/updates/serial_update_screen.h"

#include "core/text/translate.h"
#include "dialogs/service/updates/update_screen.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/system_event.h"

namespace {

class tSerialUpdateScreen : public tUpdateScreen {
 public:
  tSerialUpdateScreen(const tRef<tWindow>& opener, std::unique_ptr<tSerialJob> job)
      : tUpdateScreen(opener), job(std::move(job)) {
    events = {kHeartbeatEvent};
  }

  void Open() override { Step(); }
  void OnHide() override { job = nullptr; }
  void OnTimer(int event) override {
    if (!job) return;
    if (event == kHeartbeatEvent) job->OnHeartbeat();
    Step();
  }

 private:
  void Step() {
    job->Step();
    SetPercent(job->Percent());
    if (!job->HasEnded()) return StartTimer(tSerialJob::kStepMs);

    const tString failure = std::exchange(job, nullptr)->Failure();
    Close();
    if (!failure.IsEmpty()) return ShowError(*this, failure);
    ShowNote(*this, Tr("Done sending image"), kReadingMs, Tr("Serial"));
  }

  std::unique_ptr<tSerialJob> job;
};

}  // namespace

void RunSerialUpdate(tWindow& opener, std::unique_ptr<tSerialJob> job) {
  job->Step();  // has the port before whatever the opener sends next
  OpenPopup<tSerialUpdateScreen>(tRef<tWindow>(&opener), std::move(job));
}
