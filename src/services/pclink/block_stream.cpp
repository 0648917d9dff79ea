#include "services/pclink/block_stream.h"

#include <algorithm>
#include <array>

#include "core/kernel_lock.h"
#include "services/pclink/pc_frame.h"

void tBlockStream::Append(std::span<const std::uint8_t> bytes) {
  tKernelLock lock;
  if (buffer.size() + bytes.size() > kRoom) return;
  buffer.insert(buffer.end(), bytes.begin(), bytes.end());
}

int tBlockStream::Buffered() const {
  tKernelLock lock;
  return static_cast<int>(buffer.size());
}

tBlockStream::tResult tBlockStream::TakeFrame() {
  std::array<std::uint8_t, kFrameSize> frame;
  {
    tKernelLock lock;
    if (buffer.size() < kFrameSize) return Waiting;
    std::copy_n(buffer.begin(), kFrameSize, frame.begin());
    buffer.erase(buffer.begin(), buffer.begin() + kFrameSize);
  }
  if (HasGoodChecksum(frame) && (frame[0] << 8 | frame[1]) == received) {
    ++received;
    return Block;
  }
  Realign(frame);
  return Damaged;
}

void tBlockStream::Realign(std::span<const std::uint8_t> frame) {
  const std::array<std::uint8_t, 2> wanted{static_cast<std::uint8_t>(received >> 8),
                                           static_cast<std::uint8_t>(received)};
  const auto begin = std::search(frame.begin() + 1, frame.end(), wanted.begin(), wanted.end());
  if (begin == frame.end()) return;
  tKernelLock lock;
  buffer.insert(buffer.begin(), begin, frame.end());
}
