#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "host/thread.h"
#include "kernel/baton.h"
#include "kernel/mutex.h"
#include "kernel/task_list.h"

/** The kernel's own side of tasks; services use kernel/task.h. The kernel lock guards all of it. */
class tTask {
 public:
  enum tState { Created, Ready, Running, Waiting, Sleeping, Ended };

  tTask(int priority, const char* name, std::function<void()> entry)
      : name(name), entry(std::move(entry)), basePriority(priority) {}

  int Priority() const { return priority; }
  /** The base, or what a boost says. Counts at once, or when the last held mutex is free. */
  void SetOwnPriority(int to);
  /** Follows the most urgent task that waits for a mutex of this one. */
  void UpdatePriority();
  /** False when it holds a mutex that has to be taken after one of the given rank. */
  bool MayLock(tLockRank rank) const;
  void Hold(tMutex& mutex);
  void LetGo(tMutex& mutex);

  const std::string name;
  std::function<void()> entry;
  const int basePriority;
  tState state = Created;
  int boostTicks = 0;  // 0 without an end
  int sleepTicks = 0;
  tBaton baton;
  std::optional<host::tThreadTime> time;
  std::int64_t timeAtSnapshot = 0;
  int lastSecond = 0;

 private:
  friend class tTaskList;
  int ownPriority = basePriority;
  int priority = basePriority;
  tMutex* held = nullptr;
  tTask* next = nullptr;
};

namespace scheduler {

/** Every task there was; none is ever taken out. */
std::vector<tTask*>& Tasks();
/** For a task that stands in no list. It runs at the next safe point at which it is the most
 *  urgent. */
void MakeReady(tTask* task);
/** The calling task waits until somebody makes it ready. Call it with the kernel lock held once: it
 *  is free meanwhile and held again afterwards. */
void Block(tTask::tState state = tTask::Waiting);
/** The calling task lets the others run while its thread goes on; false where it must not. */
bool StepAside();
/** Returns when it is the turn of the task that stepped aside. */
void ComeBack();
/** The kernel's own duty every 100 ms: sleeps, boosts, turns between equals. */
void Service();

}  // namespace scheduler
