#pragma once

#include <cstdint>
#include <functional>
#include <vector>

/** What the unit looks after from time to time, in this order when several are due at once. */
enum class tTickStep {
  PcLink,
  Storage,
  Supply,
  SonarLog,
  Navigator,
  OperatingTime,
  Frame,
  Heartbeat,
  HeapHistory,
};

struct tTickRow {
  tTickStep step;
  int everyMs;  // a multiple of 5; each run wakes the task, so no more often than needed
  std::function<void()> run;
  int firstAfterMs = 5;
  /** For a row that mostly has nothing to do: asked in the timer interrupt, and a run is left out
   *  when it says no. */
  std::function<bool()> hasWork = [] { return true; };
};

/** The areas' periodic work. Rows are added before the tasks start. */
class tTickSteps {
 public:
  void Add(tTickRow row);

  /** Time has passed, says the timer interrupt. True when a row is due. */
  bool Advance(int ms);
  /** Runs the rows that are due. One that was held up runs once, not as often as it was missed. */
  void Serve();

 private:
  struct tTimedRow : tTickRow {
    std::int64_t dueMs;
  };

  std::int64_t nowMs = 0;
  std::vector<tTimedRow> rows;  // in the order of their steps
};
