#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "kernel/mailbox.h"

/** Which mailbox an address means. Guarded by the kernel lock. */
class tMailboxRegistry {
 public:
  void Register(tMailbox& mailbox);
  void Unregister(tMailbox& mailbox);
  /** Null when the address is dead. */
  tMailbox* Find(const tMailAddress& address) const;

  /** Queues the message. `replies` is where a request's sender then waits. */
  int Deliver(const tMailAddress& to, const tRef<tMessage>& message, tMailbox*& replies);
  int MailCount(const tMailAddress& address) const;

  /** Wakes the mailbox's task after the ticks, unless mail comes first. */
  void AddTimeout(tMailbox& mailbox, int ticks);
  void CancelTimeout(tMailbox& mailbox);
  /** Every 100 ms. */
  void ServiceTimeouts();

  tMailboxCounts Counts() const { return {live, peak}; }
  /** The most that has ever waited in one mailbox. */
  int MostMailQueued() const { return mostQueued; }

 private:
  /** The mailbox in which mail for the address is queued; null when either is dead. */
  tMailbox* Receiver(const tMailAddress& address) const;

  struct tSlot {
    tMailbox* mailbox = nullptr;
    std::int16_t generation = 0;
  };
  std::array<tSlot, 100> slots;
  unsigned nextSlot = 0;
  std::int16_t nextGeneration = 0;
  int live = 0;
  int peak = 0;
  int mostQueued = 0;
  std::vector<tMailbox*> waits;  // those with a time-out, in the order in which they began
};

tMailboxRegistry& MailboxRegistry();
