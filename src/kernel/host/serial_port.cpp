#include "kernel/host/serial_port.h"

#include <algorithm>
#include <array>
#include <utility>

#include "host/clock.h"
#include "kernel/tick.h"

namespace {

constexpr std::size_t kMostWrites = 40;
constexpr int kReceiveBytes = 1274;
constexpr int kBitsPerByte = 10;
/** The line gets its next write this early, so that it never runs dry between two polls. */
constexpr std::int64_t kAheadUs = 10'000;
/** An autopilot that is plugged in must not be given old positions. */
constexpr std::int64_t kStaleUs = 2'000'000;

std::int64_t NowUs() { return host::TheClock().Milliseconds() * 1000; }

}  // namespace

tSerialPort::tSerialPort(std::unique_ptr<host::SerialLine> line, int baud,
                         tSerialPorts::tReceiver receiver)
    : receiver(std::move(receiver)), baud(baud) {
  Connect(std::move(line));
}

void tSerialPort::Connect(std::unique_ptr<host::SerialLine> newLine) {
  DropStale();
  line = std::move(newLine);
  lineBaud = 0;
  busyUntil = 0;
  SwitchRate(writes.empty() ? baud : writes.front().baud);
}

bool tSerialPort::Queue(std::vector<std::uint8_t> bytes) {
  if (IsLost()) DropStale();
  if (writes.size() >= kMostWrites) return false;
  writes.push_back({std::move(bytes), baud, 0, NowUs()});
  Send();
  return true;
}

void tSerialPort::SetBaudRate(int newBaud) {
  if (newBaud == baud) return;
  if (IsLost()) {
    // Whoever comes has heard nothing yet that he must be led away from.
    baud = newBaud;
    for (tWrite& write : writes) write.baud = newBaud;
    return;
  }
  if (!writes.empty() && writes.back().delayMs > 0) {
    // The peer is still being led away from the old rate: he may go straight to the last one, and a
    // peer who does not read piles up no changes.
    writes.back().baud = baud = newBaud;
    return;
  }
  writes.push_back({std::vector<std::uint8_t>(17), baud, 0, NowUs()});
  baud = newBaud;
  writes.push_back({{0}, baud, 20, NowUs()});
  Send();
}

bool tSerialPort::IsDrained() const {
  return line && writes.empty() && busyUntil <= NowUs() && line->IsDrained();
}

void tSerialPort::Poll(int elapsedMs) {
  Receive();
  if (line && (!writes.empty() || busyUntil > NowUs())) HurryTick();
  if (!writes.empty() && busyUntil <= NowUs()) writes.front().delayMs -= elapsedMs;
  Send();
}

void tSerialPort::DropStale() {
  while (!writes.empty() && NowUs() - writes.front().queuedUs > kStaleUs) writes.pop_front();
}

void tSerialPort::Receive() {
  std::array<std::uint8_t, kReceiveBytes> buffer;
  int count = kReceiveBytes;
  while (line && count == kReceiveBytes) {
    const auto read = line->Read(buffer);
    if (!read) line = nullptr;
    count = read.value_or(0);
    if (count > 0) HurryTick();
    if (count > 0 && receiver) receiver({buffer.data(), static_cast<std::size_t>(count)});
  }
}

void tSerialPort::Send() {
  while (line && !writes.empty() && busyUntil <= NowUs() + kAheadUs) {
    tWrite& write = writes.front();
    if (write.sent == write.bytes.size()) {
      writes.pop_front();
      continue;
    }
    if (write.delayMs > 0 || !SwitchRate(write.baud)) return;
    const std::size_t count = Put(std::span(write.bytes).subspan(write.sent));
    if (count == 0) return;
    write.sent += count;
  }
}

/** False while the line still sends at its old rate. */
bool tSerialPort::SwitchRate(int newBaud) {
  if (newBaud == lineBaud || !line) return true;
  if (busyUntil > NowUs() || !line->IsDrained()) return false;
  lineBaud = newBaud;
  line->SetRate(newBaud);
  Put(std::array<std::uint8_t, 1>{});
  return true;
}

std::size_t tSerialPort::Put(std::span<const std::uint8_t> bytes) {
  const auto written = line->Write(bytes);
  if (!written) line = nullptr;
  const int count = written.value_or(0);
  HurryTick();  // a peer may answer
  busyUntil = std::max(busyUntil, NowUs()) + count * kBitsPerByte * 1'000'000LL / lineBaud;
  return static_cast<std::size_t>(count);
}
