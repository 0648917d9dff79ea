#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

#include "nav/gps/receiver_mail.h"

/** The built-in receiver's binary protocol. A frame is little-endian words: 0x81FF, the message's
 *  id, the number n of data words, flags, a checksum, then n data words and their checksum. A
 *  checksum brings the sum of its words to 0. */
class tReceiverFramer {
 public:
  using tTaker = std::function<void(tReceiverMessage message)>;
  /** Hands on each good message. A damaged one costs only its first word, so that a good one inside
   *  it is still found. */
  void Feed(std::span<const std::uint8_t> bytes, const tTaker& take);

 private:
  std::vector<std::uint8_t> held;
};

std::vector<std::uint8_t> ReceiverFrame(const tReceiverMessage& message);
