#pragma once

#include <functional>
#include <vector>

/** What the unit looks after all the time, in this order within a tick. */
enum class tTickStep {
  Bus,
  PcLink,
  Storage,
  Supply,
  SonarLog,
  Navigator,
  OperatingTime,
  Load,
  Heartbeat,
};

struct tTickRow {
  tTickStep step;
  int everyMs;  // a multiple of 5
  std::function<void()> run;
  int firstAfterMs = 5;
};

/** The areas' periodic work. Used by the EventGenerator task alone once that runs. */
class tTickSteps {
 public:
  void Add(tTickRow row);
  /** 5 ms have passed. */
  void Tick();

 private:
  struct tTimedRow : tTickRow {
    int leftMs;
  };
  std::vector<tTimedRow> rows;  // in the order of their steps
};
