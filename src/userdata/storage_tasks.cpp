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

}  // namespace

void StartUserData() {
  static tDSStore flash;
  opened = flash.Open(HostFiles().dataStore);
  static tDataStorage store(flash);
  store.garbageMade.Listen([] { garbage.Set(kGarbage); });
  garbage.Set(kGarbage);  // what the last run has left
  tDataStorageProxy::SetStore(&store);
}

bool IsUserDataInUse() { return opened == tFlashImage::tOpened::InUse; }

bool IsUserDataKept() { return opened == tFlashImage::tOpened::Kept; }

void DataStorageMain() {
  constexpr int kSaveEveryMs = 60000;
  tMailbox mailbox;
  tComponentServer::Register(tComponent::DataStorage, {mailbox.Address(), {}});
  while (true) {
    TaskSleep(kSaveEveryMs);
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
