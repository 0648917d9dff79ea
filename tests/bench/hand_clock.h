#pragma once

#include <atomic>

#include "host/clock.h"

/** A clock that stands still until it is turned. It starts at noon UTC of 15 June 2008, in a zone
 *  an hour ahead. */
class tHandClock : public host::Clock {
 public:
  std::int64_t Milliseconds() override { return now; }
  std::int64_t UtcSeconds() override;
  std::int32_t ZoneOffset(std::int64_t) override { return 3600; }
  void SleepUntil(std::int64_t milliseconds) override;

  void Turn(int ms);

 private:
  std::atomic<std::int64_t> now = 0;
};
