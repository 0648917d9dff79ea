#pragma once

#include <cstdint>

#include "kernel/message.h"
#include "kernel/result.h"

class tTask;

/** A chain of messages, first in, first out. */
class tMessageQueue {
 public:
  int Count() const { return count; }
  void Append(tRef<tMessage> message);
  /** Null when empty. */
  tRef<tMessage> Take();
  const tMessage* First() const { return head.Get(); }

 private:
  int count = 0;
  tRef<tMessage> head;
  tMessage* tail = nullptr;
};

/** Where a task gets its mail. One task waits on a mailbox, its own. */
class tMailbox : public tObject {
 public:
  /** Enters itself in the registry; with all 100 slots taken its address stays the null address. */
  tMailbox();
  ~tMailbox() override;
  tMailbox(const tMailbox&) = delete;
  tMailbox& operator=(const tMailbox&) = delete;

  const tMailAddress& Address() const { return address; }
  /** kDone as soon as mail is queued (it stays queued), or kTimedOut. */
  int WaitForMail(int timeoutMs = kWaitForever);
  /** The same for a task that has work of its own so often: its time-out is nothing to trace. */
  int PauseForMail(int ms);
  /** Null when nothing is queued. The caller owns what it takes. */
  tRef<tMessage> GetMail();
  /** Everything sent here goes to another mailbox instead: so servers share one task's mail. */
  void SetForward(const tMailAddress& to);
  /** Drops all mail and takes a new address; copies of the old one are dead. */
  void Reset();

 private:
  friend class tMailboxRegistry;
  static constexpr int kNoTimeout = -1;
  int Receive(const tMailAddress& to, const tRef<tMessage>& message);
  void WakeWaiter();

  tMailAddress address;
  tMailAddress forward;
  tTask* reader = nullptr;  // who waited here last
  tTask* waiter = nullptr;  // who waits now
  int timeoutTicks = kNoTimeout;
  bool timedOut = false;
  bool pausing = false;
  tMessageQueue queue;
};

/** Sends to a mailbox, from a task or an interrupt. A message of a request code also waits, on the
 *  task's mailbox at its reply address, until the reply is queued there. A more urgent receiver
 *  runs before this returns. */
int Send(const tMailAddress& to, const tRef<tMessage>& message, int timeoutMs = kUsualTimeout);

/** Messages waiting behind an address, 0 for a dead one: services pass over who lags behind. */
int MailCount(const tMailAddress& address);

struct tMailboxCounts {
  int live;
  int peak;
};
tMailboxCounts CountMailboxes();

/** Sends a message of class T, built from the arguments. */
template <class T, class... Args>
int Post(const tMailAddress& to, Args&&... args) {
  return Send(to, MakeRef<T>(std::forward<Args>(args)...));
}
