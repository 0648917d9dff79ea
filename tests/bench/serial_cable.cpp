#include "bench/serial_cable.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "core/kernel_lock.h"
#include "host/clock.h"

struct tSerialCable::tState {
  bool plugged = false;
  std::deque<char> toPort;
  std::string fromPort;
  std::vector<int> rates;
  int room = std::numeric_limits<int>::max();
  /** When the last byte read had arrived, in microseconds. */
  std::int64_t readUntil = 0;
};

class tSerialCable::tLine : public host::SerialLine {
 public:
  explicit tLine(std::shared_ptr<tState> state) : state(std::move(state)) {}

  std::optional<int> Read(std::span<std::uint8_t> to) override {
    if (!state->plugged) return std::nullopt;
    const std::int64_t now = host::TheClock().Milliseconds() * 1000;
    const std::int64_t byteUs = 10'000'000 / std::max(state->rates.back(), 1);
    if (state->toPort.empty()) state->readUntil = now;
    std::size_t count = 0;
    while (count < to.size() && !state->toPort.empty() && state->readUntil + byteUs <= now) {
      to[count++] = static_cast<std::uint8_t>(state->toPort.front());
      state->toPort.pop_front();
      state->readUntil += byteUs;
    }
    return static_cast<int>(count);
  }

  std::optional<int> Write(std::span<const std::uint8_t> from) override {
    if (!state->plugged) return std::nullopt;
    const int count = std::min(state->room, static_cast<int>(from.size()));
    state->room -= count;
    state->fromPort.append(from.begin(), from.begin() + count);
    return count;
  }

  bool IsDrained() override { return true; }
  void SetRate(int baud) override { state->rates.push_back(baud); }

 private:
  std::shared_ptr<tState> state;
};

tSerialCable::tSerialCable() : state(std::make_shared<tState>()) {}
tSerialCable::~tSerialCable() = default;

std::unique_ptr<host::SerialLine> tSerialCable::Plug() {
  tKernelLock lock;
  state->plugged = true;
  return std::make_unique<tLine>(state);
}

void tSerialCable::PullOut() {
  tKernelLock lock;
  state->plugged = false;
}

void tSerialCable::Send(const std::string& bytes) {
  tKernelLock lock;
  if (state->toPort.empty()) state->readUntil = host::TheClock().Milliseconds() * 1000;
  state->toPort.insert(state->toPort.end(), bytes.begin(), bytes.end());
}

std::string tSerialCable::TakeReceived() {
  tKernelLock lock;
  return std::exchange(state->fromPort, {});
}

const std::vector<int>& tSerialCable::Rates() const { return state->rates; }

void tSerialCable::SetRoom(int bytes) {
  tKernelLock lock;
  state->room = bytes < 0 ? std::numeric_limits<int>::max() : bytes;
}
