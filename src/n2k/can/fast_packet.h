#pragma once

#include "n2k/can/node.h"

/** NMEA 2000's way with messages of up to 223 bytes: a row of frames, the first with the length. Each
 *  begins with a byte that counts frames in its low five bits and messages in the rest. */
constexpr std::size_t kFastPacketRoom = 223;

/** Sends messages one after the other. */
class tFastPacketSender {
 public:
  explicit tFastPacketSender(const tCanNode& node) : node(node) {}

  /** False when it is too long, or 64 are waiting. */
  bool Queue(const tN2kMessage& message);
  /** The first in the queue, from the frame on that the driver refused last time. What has waited for
   *  two seconds is dropped. */
  void Step();
  bool IsBusy() const { return count > 0; }

 private:
  void DropFirst();
  int NextSequence(std::uint32_t pgn);

  struct tWaiting {
    tN2kHeader header;
    std::int64_t queuedMs = 0;
    int counter = 0;  // of the next frame
    std::size_t size = 0;
    std::array<std::uint8_t, 1 + kFastPacketRoom> bytes;  // behind their length
  };
  struct tSequence {
    std::uint32_t pgn = 0;
    int next = 0;
  };

  const tCanNode& node;
  std::array<tWaiting, 64> ring;
  std::size_t first = 0;
  std::size_t count = 0;
  std::array<tSequence, 32> sequences;
};

/** Puts up to 64 messages together at a time, one for each sender and PGN. */
class tFastPacketReceiver {
 public:
  /** The message that the frame completes, valid until the next call; else null. */
  const tN2kMessage* Take(const tN2kHeader& header, tBytes frame, std::int64_t nowMs);

 private:
  struct tAssembly {
    std::int64_t untilMs = 0;  // free from then on
    std::size_t expected = 0;
    int sequence = 0;
    int nextFrame = 0;
    tN2kMessage message;
  };
  std::array<tAssembly, 64> assemblies;
};
