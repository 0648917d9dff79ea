#include "ui/shell/keyserver/key_server.h"

#include <atomic>

#include "core/kernel_lock.h"
#include "kernel/host/device_keys.h"
#include "kernel/server.h"
#include "kernel/subscriber_list.h"

namespace {

std::atomic<bool> userActivity{false};

tSubscriberList& Listeners() {
  static tSubscriberList listeners(2);
  return listeners;
}

/** Runs inside the interrupt, which holds the kernel lock. */
void Tell(tDeviceKey key, tKeyMove move) {
  userActivity = true;
  for (const auto& listener : Listeners()) {
    if (move == tKeyMove::Down) {
      Post<tKeyDownMessage>(listener.address, listener.key, key);
    } else {
      Post<tKeyUpMessage>(listener.address, listener.key, key);
    }
  }
}

}  // namespace

void tKeyServer::AddListener(int key, const tMailAddress& address) {
  tKernelLock lock;
  Listeners().Add(key, address);
}

void tKeyServer::RemoveListener(int key, const tMailAddress& address) {
  tKernelLock lock;
  Listeners().Remove(key, address);
}

bool tKeyServer::TakeUserActivity() { return userActivity.exchange(false); }

void StartKeyServer() {
  Listeners();
  OnDeviceKey(Tell);
  StartServer(tComponent::KeyServer, [](const tRef<tMessage>&) {});
}
