#include "kernel/host/device_keys.h"

#include <utility>

#include "core/kernel_lock.h"
#include "kernel/component_server.h"
#include "kernel/mailbox.h"
#include "kernel/start.h"
#include "kernel/task.h"

namespace {

std::function<void(tDeviceKey, tKeyMove)>& Listener() {
  static std::function<void(tDeviceKey, tKeyMove)> listener;
  return listener;
}

}  // namespace

void MoveDeviceKey(tDeviceKey key, tKeyMove move) {
  tInterrupt interrupt;
  if (Listener()) Listener()(key, move);
}

void OnDeviceKey(std::function<void(tDeviceKey, tKeyMove)> listener) {
  tKernelLock lock;
  Listener() = std::move(listener);
}

void RequestPowerOff() {
  tInterrupt interrupt;
  const auto groupManager = tComponentServer::Lookup(tComponent::GroupManager).address;
  if (Post<tPowerOffMessage>(groupManager) == kNoSuchMailbox) SetQuitFlag();
}
