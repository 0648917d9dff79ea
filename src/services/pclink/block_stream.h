#pragma once

#include <cstdint>
#include <span>

#include "core/byte_array.h"

/** Numbered blocks of 1024 bytes as they come over a line that may lose or add bytes. It finds the
 *  next one wanted again after damage; the PC sends again what was lost. */
class tBlockStream {
 public:
  static constexpr int kFrameSize = 2 + 1024 + 2;  // number, data, checksum
  static constexpr int kRoom = 64 * kFrameSize;

  explicit tBlockStream(int blocks) : blocks(blocks) {}

  /** What does not fit is left out as a whole. For interrupts, too. */
  void Append(std::span<const std::uint8_t> bytes);
  enum tResult { Waiting, Block, Damaged };
  /** Takes the next frame, which counts when it is the block that is wanted. */
  tResult TakeFrame();

  int Blocks() const { return blocks; }
  /** Blocks that have come, and so the number of the next. */
  int Received() const { return received; }
  bool IsComplete() const { return received >= blocks; }
  int Buffered() const;

 private:
  /** Goes on where the wanted block may begin inside a frame that was none. */
  void Realign(std::span<const std::uint8_t> frame);

  const int blocks;
  int received = 0;
  tByteArray buffer;
};
