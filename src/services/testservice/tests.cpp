#include "services/testservice/tests.h"

#include <mutex>

#include "core/heap.h"
#include "core/kernel_lock.h"
#include "kernel/host/hardware.h"
#include "kernel/server.h"
#include "kernel/tick.h"
#include "services/eventgen/event_generator.h"

tSupply tTests::Supply() const {
  tKernelLock lock;
  return supply;
}

void tTests::MonitorSupply(int centivolts) {
  tKernelLock lock;
  supply.isExternal = IsSupplyOk();
  supplyAverage.Add(centivolts);
  if (supply.isExternal) supply.centivolts = supplyAverage.Average();
}

std::deque<std::int32_t> tTests::HeapHistory() const {
  std::lock_guard guard(mutex);
  return heapHistory;
}

void tTests::SampleHeap() {
  std::lock_guard guard(mutex);
  heapHistory.push_back(DeviceHeapBytesInUse());
  if (heapHistory.size() > kHeapSamples) heapHistory.pop_front();
}

tTests& Tests() {
  static auto& tests = *new tTests;
  return tests;
}

void StartTests() {
  constexpr int kSupplyPeriodMs = 5;
  AddTickDuty(SupplyCheck, kSupplyPeriodMs, [](int) { Tests().MonitorSupply(kSupplyCentivolts); });
  EventGenerator().ticks.Add({tTickStep::HeapHistory, 1000, [] { Tests().SampleHeap(); }});
}

void StartTestsServer() { StartServerWithoutAddress(tComponent::Tests); }
