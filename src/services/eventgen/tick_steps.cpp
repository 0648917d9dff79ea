#include "services/eventgen/tick_steps.h"

#include <algorithm>
#include <utility>

#include "services/eventgen/timer_list.h"

void tTickSteps::Add(tTickRow row) {
  const auto place = std::ranges::upper_bound(rows, row.step, {}, &tTimedRow::step);
  const int firstAfterMs = row.firstAfterMs;
  rows.insert(place, {std::move(row), firstAfterMs});
}

void tTickSteps::Tick() {
  for (auto& row : rows) {
    row.leftMs -= tTimerList::kTickMs;
    if (row.leftMs > 0) continue;
    row.leftMs = row.everyMs;
    row.run();
  }
}
