#include "userdata/storage_tasks.h"

#include "kernel/component_server.h"
#include "kernel/event_flags.h"
#include "kernel/mailbox.h"
#include "kernel/start.h"
#include "kernel/task.h"
#include "userdata/data_storage_proxy.h"

namespace {

constexpr std::uint32_t kGarbage = 1;
constinit tEventFlags garbage(kGarbage);
tFlashImage::tOpened opened = tFlashImage::tOpened::Kept;

using tChangeMessage = tMessageOf<tComponent::DataStorage, 0>;
tTask* saver = nullptr;

/** What the saver writes itself has all else with it. */
void WakeSaver() {
  const tMailAddress to = tComponentServer::Lookup(tComponent::DataStorage).address;
  if (CurrentTask() != saver && MailCount(to) == 0) Post<tChangeMessage>(to);
}

}  // namespace

void StartUserData() {
  static tDSStore flash;
  opened = flash.Open(HostFiles().dataStore);
  static tDataStorage store(flash);
  store.garbageMade.Listen([] { garbage.Set(kGarbage); });
  store.changed.Listen(WakeSaver);
  garbage.Set(kGarbage);  // what the last run has left
  tDataStorageProxy::SetStore(&store);
}

bool IsUserDataInUse() { return opened == tFlashImage::tOpened::InUse; }

bool IsUserDataKept() { return opened == tFlashImage::tOpened::Kept; }

void DataStorageMain() {
  constexpr int kSaveEveryMs = 60000, kSaveSoonMs = 1000;
  tMailbox mailbox;
  saver = CurrentTask();
  tComponentServer::Register(tComponent::DataStorage, {mailbox.Address(), {}});
  while (true) {
    if (mailbox.PauseForMail(kSaveEveryMs) == kDone) TaskSleep(kSaveSoonMs);
    mailbox.GetMail();
    tDataStorageProxy()->SaveAll();
  }
}

void CompactionMain() {
  while (true) {
    garbage.Wait();
    while (tDataStorageProxy()->Compact()) {
    }
  }
}
