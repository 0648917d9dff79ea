#include "bench/can_bus.h"

#include <algorithm>
#include <deque>
#include <sstream>
#include <utility>
#include <vector>

#include "bench/candump.h"
#include "core/kernel_lock.h"
#include "host/clock.h"

namespace {

std::int64_t NowUs() { return host::TheClock().Milliseconds() * 1000; }

}  // namespace

struct tCanBus::tState {
  /** Among what is still to come of a log that plays. */
  void Add(const tCanLogLine& line) {
    toUnit.insert(
        std::ranges::upper_bound(toUnit, line.microseconds, {}, &tCanLogLine::microseconds), line);
  }

  /** Their moments are those of host::Clock. */
  std::deque<tCanLogLine> toUnit;
  std::string fromUnit;
  std::function<void(const tCanFrame&)> listener;
  int plugged = 0;
  int pulledOut = 0;  // all up to this one
};

class tCanBus::tLine : public host::CanLine {
 public:
  explicit tLine(std::shared_ptr<tState> state)
      : state(std::move(state)), number(++this->state->plugged) {}

  bool Read(tCanFrame& frame) override {
    if (IsGone() || state->toUnit.empty() || state->toUnit.front().microseconds > NowUs())
      return false;
    frame = state->toUnit.front().frame;
    frame.time = static_cast<std::uint16_t>(host::TheClock().Milliseconds());
    state->toUnit.pop_front();
    return true;
  }

  bool IsGone() const override { return number <= state->pulledOut; }

  bool Write(const tCanFrame& frame) override {
    if (IsGone()) return false;
    state->fromUnit += ToCandump({NowUs(), frame}) + "\n";
    if (state->listener) state->listener(frame);
    return true;
  }

 private:
  std::shared_ptr<tState> state;
  const int number;
};

tCanBus::tCanBus() : state(std::make_shared<tState>()) {}
tCanBus::~tCanBus() = default;

std::unique_ptr<host::CanLine> tCanBus::Plug() { return std::make_unique<tLine>(state); }

void tCanBus::PullOut() {
  tKernelLock lock;
  state->pulledOut = state->plugged;
}

bool tCanBus::Play(const std::string& log) {
  std::vector<tCanLogLine> lines;
  std::istringstream text(log);
  for (std::string line; std::getline(text, line);) {
    if (line.empty()) continue;
    const auto read = FromCandump(line);
    if (!read) return false;
    lines.push_back(*read);
  }
  tKernelLock lock;
  for (auto& line : lines) {
    state->Add({NowUs() + line.microseconds - lines[0].microseconds, line.frame});
  }
  return true;
}

void tCanBus::Send(const tCanFrame& frame) {
  tKernelLock lock;
  state->Add({NowUs(), frame});
}

void tCanBus::Listen(std::function<void(const tCanFrame&)> listener) {
  tKernelLock lock;
  state->listener = std::move(listener);
}

std::string tCanBus::TakeLog() {
  tKernelLock lock;
  return std::exchange(state->fromUnit, {});
}
