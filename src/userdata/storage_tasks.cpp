#include "userdata/storage_tasks.h"

#include "core/trace.h"
#include "kernel/component_server.h"
#include "kernel/event_flags.h"
#include "kernel/mailbox.h"
#include "kernel/start.h"
#include "kernel/task.h"
#include "userdata/data_storage_proxy.h"

namespace {

constexpr std::uint32_t kGarbage = 1;
constinit tEventFlags garbage(kGarbage);
bool isInUse = false;

}  // namespace

void StartUserData() {
  static tDSStore flash;
  switch (flash.Open(HostFiles().dataStore)) {
    case tFlashImage::tOpened::Kept:
      break;
    case tFlashImage::tOpened::MemoryOnly:
      DbgPrintf("User data: no file to keep them in");
      break;
    case tFlashImage::tOpened::InUse:
      isInUse = true;
      break;
  }
  static tDataStorage store(flash);
  store.onGarbage = [] { garbage.Set(kGarbage); };
  store.onGarbage();
  tDataStorageProxy::SetStore(&store);
}

bool IsUserDataInUse() { return isInUse; }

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
