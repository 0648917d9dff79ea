#include "kernel/host/device_keys.h"

#include <utility>

#include "core/kernel_lock.h"
#include "core/news.h"
#include "kernel/component_server.h"
#include "kernel/mailbox.h"
#include "kernel/start.h"
#include "kernel/task.h"

namespace {

tNews<tDeviceKey, tKeyMove>& KeyMoved() {
  static tNews<tDeviceKey, tKeyMove> news;
  return news;
}

}  // namespace

void MoveDeviceKey(tDeviceKey key, tKeyMove move) {
  tInterrupt interrupt;
  KeyMoved().Tell(key, move);
}

void OnDeviceKey(std::function<void(tDeviceKey, tKeyMove)> listener) {
  tKernelLock lock;
  KeyMoved().Listen(std::move(listener));
}

void RequestPowerOff() {
  tInterrupt interrupt;
  const auto groupManager = tComponentServer::Lookup(tComponent::GroupManager).address;
  if (Post<tPowerOffMessage>(groupManager) == kNoSuchMailbox) SetQuitFlag();
}
