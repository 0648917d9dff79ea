#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "nav/gps/receiver_mail.h"

/** Takes differential corrections to the built-in receiver, in small portions, so that its line
 *  stays free for what else it is told. */
class tCorrectionRelay {
 public:
  /** What finds no room is dropped: the corrections behind it are newer. */
  void Add(std::span<const std::uint8_t> bytes);
  /** True at most every 100 ms, when a portion is waiting. */
  bool IsDue(std::int64_t nowMs) const { return held.size() >= 2 && nowMs >= nextMs; }

  /** The next portion, for a receiver that speaks NMEA 0183: without checksum. */
  std::string TakeSentence(std::int64_t nowMs);
  /** Or its binary protocol. */
  tReceiverMessage TakeMessage(std::int64_t nowMs);

 private:
  std::vector<std::uint8_t> Take(std::size_t count, std::int64_t nowMs);

  std::vector<std::uint8_t> held;
  std::int64_t nextMs = 0;
};
