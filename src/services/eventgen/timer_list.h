#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "kernel/message.h"

/** The timers of all services. For any task and interrupt. */
class tTimerList {
 public:
  static constexpr int kMostTimers = 50;

  /** One tTimerMessage with the key. Timers beyond the limit are dropped, with a line in the trace.
   */
  void Start(int delayMs, std::int16_t key, const tMailAddress& owner);
  /** The first that matches. */
  void Cancel(std::int16_t key, const tMailAddress& owner);
  /** A tPeriodMessage every `periodMs`, 5 ms the shortest. Ends with its owner's mailbox. */
  void StartPeriodic(int periodMs, const tMailAddress& owner);
  void StopPeriodic(int periodMs, const tMailAddress& owner);

  /** Time has passed: sends what is due. */
  void Advance(int ms);
  int Count() const;

 private:
  struct tTimer {
    /** Of a periodic timer the period that was asked for. */
    int key;
    tMailAddress owner;
    std::int64_t dueMs;
    /** None: once. */
    std::optional<int> periodMs;
  };

  void Add(int ms, const tTimer& timer);
  void Remove(int key, const tMailAddress& owner, bool periodic);

  std::int64_t nowMs = 0;
  std::vector<tTimer> timers;
};
