#include "kernel/mailbox_registry.h"

#include <algorithm>

#include "core/assert_failed.h"
#include "core/trace.h"
#include "kernel/task.h"

tMailboxRegistry& MailboxRegistry() {
  static auto& registry = *new tMailboxRegistry;
  return registry;
}

void tMailboxRegistry::Register(tMailbox& mailbox) {
  peak = std::max(peak, ++live);
  // Slots are taken in turn, so that an old address stays dead for long.
  for (unsigned i = 0; i < slots.size(); ++i) {
    const unsigned index = (nextSlot + i) % slots.size();
    if (slots[index].mailbox) continue;
    slots[index] = {&mailbox, nextGeneration};
    mailbox.address = mailbox.forward = {static_cast<std::int16_t>(index), nextGeneration};
    ++nextGeneration;
    nextSlot = index + 1;
    return;
  }
  mailbox.address = mailbox.forward = {};
  DbgPrintf("Mailbox registry full!");
}

void tMailboxRegistry::Unregister(tMailbox& mailbox) {
  --live;
  CancelTimeout(mailbox);
  if (mailbox.address) slots[static_cast<unsigned>(mailbox.address.index)].mailbox = nullptr;
}

tMailbox* tMailboxRegistry::Find(const tMailAddress& address) const {
  const auto index = static_cast<unsigned>(address.index);
  if (index >= slots.size() || slots[index].generation != address.generation) return nullptr;
  return slots[index].mailbox;
}

tMailbox* tMailboxRegistry::Receiver(const tMailAddress& address) const {
  const tMailbox* addressed = Find(address);
  return addressed ? Find(addressed->forward) : nullptr;
}

int tMailboxRegistry::Deliver(const tMailAddress& to, const tRef<tMessage>& message,
                              tMailbox*& replies) {
  if (!message) return kMailboxFull;  // the heap had no room to make it
  if (message->IsRequest()) {
    replies = Find(message->As<tRequestMessage>().replyTo);
    if (!replies) return kNoReplyAddress;
  }
  tMailbox* receiver = Receiver(to);
  if (!receiver) return kNoSuchMailbox;
  STOP_UNLESS(!replies || receiver->reader != CurrentTask(), "a task waits for its own answer");
  const int result = receiver->Receive(to, message);
  mostQueued = std::max(mostQueued, receiver->queue.Count());
  return result;
}

int tMailboxRegistry::MailCount(const tMailAddress& address) const {
  const tMailbox* receiver = Receiver(address);
  return receiver ? receiver->queue.Count() : 0;
}

void tMailboxRegistry::AddTimeout(tMailbox& mailbox, int ticks) {
  mailbox.timeoutTicks = ticks;
  waits.push_back(&mailbox);
}

void tMailboxRegistry::CancelTimeout(tMailbox& mailbox) {
  if (mailbox.timeoutTicks == tMailbox::kNoTimeout) return;
  mailbox.timeoutTicks = tMailbox::kNoTimeout;
  std::erase(waits, &mailbox);
}

void tMailboxRegistry::ServiceTimeouts() {
  for (tMailbox* mailbox : waits) --mailbox->timeoutTicks;
  const auto hasEnded = [](const tMailbox* mailbox) { return mailbox->timeoutTicks == 0; };
  for (auto ended = waits.begin();
       (ended = std::ranges::find_if(waits, hasEnded)) != waits.end();) {
    tMailbox& mailbox = **ended;
    CancelTimeout(mailbox);
    if (!mailbox.pausing) {
      DbgPrintf("Timeout waiting for mail %i", mailbox.address.index);
      DbgPrintf("Timeout waiting for mail (%s)", TaskName(mailbox.waiter));
    }
    mailbox.timedOut = true;
    mailbox.WakeWaiter();
  }
}
