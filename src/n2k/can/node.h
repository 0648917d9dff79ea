#pragma once

#include "host/can_line.h"
#include "n2k/can/message.h"

constexpr std::size_t kFrameBytes = 8;

/** A place on the bus, which the parts of the stack share. */
struct tCanNode {
  host::CanLine* line = nullptr;
  std::uint64_t name = 0;
  std::uint8_t address = kNullAddress;
  /** Not while a claim is under way. Without any address there is nothing left to settle. */
  bool isSettled = false;
  std::int64_t nowMs = 0;

  bool MaySend() const { return isSettled && address != kNullAddress; }

  /** One frame from the node's address, settled or not. False when the driver refuses it. */
  bool Write(tN2kHeader header, tBytes data) const;
  /** A frame of a longer message: a counting byte and up to seven more, filled up. */
  bool WritePiece(const tN2kHeader& header, int counter, tBytes data) const;
};
