#pragma once

#include <functional>
#include <list>

#include "kernel/event_flags.h"

/** Work that any task hands to one other, which does it in the order in which it came. */
class tJobQueue {
 public:
  void Add(std::function<void()> job);
  /** Without the one that is being done. */
  int Waiting() const;
  /** The whole life of the task that does the work. */
  [[noreturn]] void Work();

 private:
  static constexpr std::uint32_t kJobWaits = 1;

  std::function<void()> Take();

  std::list<std::function<void()>> jobs;  // under the kernel lock
  tEventFlags wakeUp{kJobWaits};
};
