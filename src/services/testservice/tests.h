#pragma once

#include <cstdint>
#include <deque>

#include "core/geo/running_average.h"
#include "kernel/mutex.h"

struct tSupply {
  int centivolts = 1470;
  bool isExternal = true;
};

/** What the unit knows about its own state, for information screens and the network. What it is
 *  called and which software it runs stands in ui/shell/software_version.h. For any task. */
class tTests {
 public:
  static constexpr int kHeapSamples = 799;

  tSupply Supply() const;
  /** Bytes in use on the device heap, one sample a second, the newest last. */
  std::deque<std::int32_t> HeapHistory() const;

  /** A reading of the power monitor, in the timer interrupt. */
  void MonitorSupply(int centivolts);
  void SampleHeap();

 private:
  mutable tMutex mutex{tLockRank::Service};
  std::deque<std::int32_t> heapHistory;
  tRunningAverage supplyAverage;
  tSupply supply;
};

tTests& Tests();

/** Before the tasks start. */
void StartTests();
/** The service's row of the task table. It is only called directly. */
void StartTestsServer();
