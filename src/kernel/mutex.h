#pragma once

#include <cstdint>

#include "kernel/task_list.h"

/** The order in which mutexes are taken, outermost first. Debug builds stop when a task takes one
 *  that stands before one it holds. `None` is for mutexes that never nest with others. */
enum class tLockRank : std::uint8_t {
  None,
  Window,
  SearchBridge,
  SystemObject,
  MapView,  // the slot of a view that is being drawn or searched
  MapRead,
  MapCatalogue,
  ChartEngine,
  Service,     // who draws a map may ask GPS, radar or alarms; they never call the map
  FileSystem,  // maps and logs are read under any of the above
  UserData,    // settings are read, and waypoints looked up, under any of the others
};

/** Recursive lock between tasks. Who holds it runs at the priority of the most urgent who waits for
 *  it, and hands it to that one. Works with std::lock_guard and std::unique_lock. */
class tMutex {
 public:
  explicit constexpr tMutex(tLockRank rank = tLockRank::None) : rank(rank) {}
  ~tMutex();
  tMutex(const tMutex&) = delete;
  tMutex& operator=(const tMutex&) = delete;

  void Lock();
  void Unlock();
  /** The only form for interrupts: never waits. */
  bool TryLock();
  /** True when the calling task holds it. */
  bool IsMine() const;

  void lock() { Lock(); }
  void unlock() { Unlock(); }
  bool try_lock() { return TryLock(); }

 private:
  friend class tTask;
  const tLockRank rank;
  int nesting = 0;
  tTask* owner = nullptr;
  tTaskList waiters;
  tMutex* nextHeld = nullptr;  // of the owner's
};
