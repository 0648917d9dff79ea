#pragma once

#include <cstdint>
#include <string>

struct tLogCounts {
  std::int64_t pings = 0;
  std::int64_t spokes = 0;
};

struct tPlayedLogs : tLogCounts {
  int files = 0;
  /** Of the radar's log, which has each one; that at which a leg begins twice. */
  std::int64_t fixes = 0;
  /** For how many spokes a quarter of the radar's picture has stayed the same at most. */
  std::int64_t longestStill = 0;
  /** Why a log could not be played to its end; empty when all could. */
  std::string fault;
};

/** Goes through the logs on the card whose names begin so, with the unit's players. For a task. */
tPlayedLogs PlayLogs(const std::string& name);
