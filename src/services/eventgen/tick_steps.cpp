#include "services/eventgen/tick_steps.h"

#include <algorithm>
#include <utility>

#include "core/kernel_lock.h"

void tTickSteps::Add(tTickRow row) {
  const auto place = std::ranges::upper_bound(rows, row.step, {}, &tTimedRow::step);
  const std::int64_t dueMs = nowMs + row.firstAfterMs;
  rows.insert(place, {std::move(row), dueMs});
}

bool tTickSteps::Advance(int ms) {
  tKernelLock lock;
  nowMs += ms;
  bool isAnyDue = false;
  for (auto& row : rows) {
    if (row.dueMs <= nowMs && !row.hasWork()) row.dueMs = nowMs + row.everyMs;
    isAnyDue |= row.dueMs <= nowMs;
  }
  return isAnyDue;
}

void tTickSteps::Serve() {
  for (auto& row : rows) {
    {
      tKernelLock lock;
      if (row.dueMs > nowMs) continue;
      row.dueMs += row.everyMs;
      if (row.dueMs <= nowMs) row.dueMs = nowMs + row.everyMs;
    }
    row.run();
  }
}
