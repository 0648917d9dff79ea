#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "kernel/component.h"

/** What happens once while the unit starts, in this order where several could go on at once. */
enum class tStartUpStep {
  Resume,      // what goes on where it stood at power-off: position, distances, hours
  Settings,    // all that goes by the user's settings takes them over; again after a settings reset
  Waypoints,   // those that nothing needs any more go
  Disclaimer,  // the charts are no official ones
  Cards,
  Audio,
  Sonar,
  Serial,
  Radar,
  Navigation,
  Search,
  Demo,
};
const char* Name(tStartUpStep step);

struct tStartUpRow {
  tStartUpStep step;
  /** Services that must have registered. Name only those that the unit has. */
  std::vector<tComponent> services;
  /** Steps that must be done, as far as the unit has rows for them. */
  std::vector<tStartUpStep> after;
  std::function<void()> run;
};

/** Brings the areas up as the services that they stand on register, in whatever order those do:
 *  every row runs once, as soon as it can. Used by the EventGenerator task alone once that runs. */
class tStartUp {
 public:
  void Add(tStartUpRow row);
  /** Services that any row waits for. */
  std::vector<tComponent> AwaitedServices() const;
  void OnRegistered(tComponent service);
  /** All rows of a step that have run do so again. */
  void Repeat(tStartUpStep step);
  /** Whether all rows of a step have run. */
  bool IsDone(tStartUpStep step) const;

  /** Which ran when, in milliseconds of host::Clock. */
  struct tRecord {
    tStartUpStep step;
    std::int64_t atMs;
  };
  const std::vector<tRecord>& Log() const { return log; }

 private:
  struct tPlannedRow : tStartUpRow {
    bool done = false;
  };

  bool CanRun(const tPlannedRow& row) const;

  std::vector<tPlannedRow> rows;  // in the order of their steps
  std::vector<tComponent> registered;
  std::vector<tRecord> log;
};
