#include "nav/serial/loopback_test.h"

#include <algorithm>
#include <cstdint>
#include <vector>

#include "core/geo/random.h"
#include "core/kernel_lock.h"
#include "kernel/host/serial_ports.h"
#include "kernel/task.h"

namespace {

constexpr std::size_t kBytes = 1024;
constexpr int kBaud = 250000;
constexpr int kWaitMs = 300;
/** Nothing before it counts: opening a port may send a byte or two. */
constexpr std::uint8_t kFirst = 0xAC;

std::vector<std::uint8_t> Pattern() {
  std::vector<std::uint8_t> pattern(kBytes);
  for (std::size_t i = 0; i < kBytes; ++i) {
    pattern[i] = static_cast<std::uint8_t>(
        i < 256 ? 255 - i : static_cast<std::uint32_t>(NextRandom()) % 255);
  }
  pattern[0] = kFirst;
  return pattern;
}

}  // namespace

bool PassesLoopback(int port) {
  const auto sent = Pattern();
  std::vector<std::uint8_t> received;
  const auto collect = [&](std::span<const std::uint8_t> bytes) {
    const auto begin = received.empty() ? std::ranges::find(bytes, kFirst) : bytes.begin();
    received.insert(received.end(), begin, bytes.end());
  };
  tSerialPorts::Open(port, kBaud, collect);
  tSerialPorts::Write(port, sent);
  TaskSleep(kWaitMs);
  tSerialPorts::Close(port);
  received.resize(std::min(received.size(), kBytes));
  return received == sent;
}
