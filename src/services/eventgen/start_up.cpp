#include "services/eventgen/start_up.h"

#include <algorithm>
#include <utility>

#include "core/trace.h"
#include "host/clock.h"

namespace {

constexpr const char* kNames[] = {"resume", "settings",   "waypoints", "disclaimer",
                                  "cards",  "audio",      "sonar",     "serial",
                                  "radar",  "navigation", "search",    "demo"};

}  // namespace

const char* Name(tStartUpStep step) { return kNames[static_cast<int>(step)]; }

void tStartUp::Add(tStartUpRow row) {
  const auto place = std::ranges::upper_bound(rows, row.step, {}, &tPlannedRow::step);
  rows.insert(place, {std::move(row)});
}

std::vector<tComponent> tStartUp::AwaitedServices() const {
  std::vector<tComponent> services;
  for (const auto& row : rows) {
    for (const tComponent service : row.services) {
      if (std::ranges::count(services, service) == 0) services.push_back(service);
    }
  }
  return services;
}

bool tStartUp::IsDone(tStartUpStep step) const {
  return std::ranges::all_of(rows, [step](auto& row) { return row.step != step || row.done; });
}

bool tStartUp::CanRun(const tPlannedRow& row) const {
  return !row.done && std::ranges::all_of(row.services, [&](auto service) {
    return std::ranges::count(registered, service);
  }) && std::ranges::all_of(row.after, [&](auto step) { return IsDone(step); });
}

void tStartUp::OnRegistered(tComponent service) {
  if (std::ranges::count(registered, service) == 0) registered.push_back(service);
  // From the start after each: it may have been what an earlier row waited for.
  while (true) {
    const auto row = std::ranges::find_if(rows, [&](auto& row) { return CanRun(row); });
    if (row == rows.end()) return;
    row->run();
    row->done = true;
    log.push_back({row->step, host::TheClock().Milliseconds()});
    DbgPrintf("Start-up: %s", Name(row->step));
  }
}

void tStartUp::Repeat(tStartUpStep step) {
  for (const auto& row : rows) {
    if (row.step == step && row.done) row.run();
  }
}
