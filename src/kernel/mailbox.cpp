#include "kernel/mailbox.h"

#include <algorithm>
#include <utility>

#include "core/kernel_lock.h"
#include "core/trace.h"
#include "kernel/mailbox_registry.h"
#include "kernel/scheduler.h"
#include "kernel/task.h"

namespace {
constexpr int kMostMessages = 500;
}  // namespace

void tMessageQueue::Append(tRef<tMessage> message) {
  tMessage* added = message.Get();
  (tail ? tail->next : head) = std::move(message);
  tail = added;
  ++count;
}

tRef<tMessage> tMessageQueue::Take() {
  tRef<tMessage> message = std::move(head);
  if (!message) return nullptr;
  head = std::move(message->next);
  if (!head) tail = nullptr;
  --count;
  return message;
}

tMailbox::tMailbox() {
  tKernelLock lock;
  MailboxRegistry().Register(*this);
}

tMailbox::~tMailbox() {
  {
    tKernelLock lock;
    MailboxRegistry().Unregister(*this);
  }
  while (GetMail()) {
  }
}

int tMailbox::WaitForMail(int timeoutMs) {
  tKernelLock lock;
  reader = CurrentTask();
  if (queue.Count() > 0) return kDone;
  if (timeoutMs != kWaitForever) {
    MailboxRegistry().AddTimeout(*this, std::max(1, timeoutMs / 100));
  }
  waiter = reader;
  timedOut = false;
  scheduler::Block();
  return timedOut ? kTimedOut : kDone;
}

int tMailbox::PauseForMail(int ms) {
  pausing = true;
  const int result = WaitForMail(ms);
  pausing = false;
  return result;
}

tRef<tMessage> tMailbox::GetMail() {
  tKernelLock lock;
  return queue.Take();
}

void tMailbox::SetForward(const tMailAddress& to) {
  tKernelLock lock;
  if (MailboxRegistry().Find(to)) forward = to;
}

void tMailbox::Reset() {
  {
    tKernelLock lock;
    MailboxRegistry().Unregister(*this);
    MailboxRegistry().Register(*this);
  }
  while (GetMail()) {
  }
}

void tMailbox::WakeWaiter() {
  if (tTask* task = std::exchange(waiter, nullptr)) scheduler::MakeReady(task);
}

int tMailbox::Receive(const tMailAddress& to, const tRef<tMessage>& message) {
  if (queue.Count() >= kMostMessages) {
    static bool told = false;
    if (!std::exchange(told, true)) DbgPrintf("Mailbox full - %i", address.index);
    return kMailboxFull;
  }
  MailboxRegistry().CancelTimeout(*this);
  message->destination = to.index;
  queue.Append(message);
  WakeWaiter();
  return kDone;
}

int Send(const tMailAddress& to, const tRef<tMessage>& message, int timeoutMs) {
  tMailbox* replies = nullptr;
  {
    tKernelLock lock;
    const int result = MailboxRegistry().Deliver(to, message, replies);
    if (result != kDone) return result;
  }  // a more urgent receiver runs here
  return replies ? replies->WaitForMail(timeoutMs) : kDone;
}

int MailCount(const tMailAddress& address) {
  tKernelLock lock;
  return MailboxRegistry().MailCount(address);
}

tMailboxCounts CountMailboxes() {
  tKernelLock lock;
  return MailboxRegistry().Counts();
}
