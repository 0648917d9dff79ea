#include "services/sensors/sample_history.h"

#include <algorithm>
#include <utility>

namespace {

constexpr tSampleHistory::tSamples kNothing{tSampleHistory::kNone, tSampleHistory::kNone,
                                            tSampleHistory::kNone};

int PeriodFor(int minutes, int capacity) { return std::max(minutes * 60000 / capacity, 1); }

}  // namespace

tSampleHistory::tSampleHistory(int minutes, int capacity)
    : minutes(minutes), capacity(capacity), periodMs(PeriodFor(minutes, capacity)) {}

void tSampleHistory::Add(std::int64_t nowMs, const std::array<tReading, 3>& readings) {
  if (samples.empty()) {
    newestMs = nowMs;
    samples.push_back(kNothing);
  }
  const std::int64_t periods = (nowMs - newestMs) / periodMs;
  newestMs += periods * periodMs;
  for (auto left = std::min<std::int64_t>(periods, capacity); left > 0; --left) {
    samples.push_back(kNothing);
    if (static_cast<int>(samples.size()) > capacity) samples.pop_front();
  }
  for (std::size_t i = 0; i < readings.size(); ++i) {
    if (readings[i].isValid) samples.back()[i] = readings[i].value;
  }
}

void tSampleHistory::Resize(int newMinutes, int newCapacity) {
  const int newPeriod = PeriodFor(newMinutes, newCapacity);
  const std::deque<tSamples> old = std::exchange(samples, {});
  for (int back = 0; back < newCapacity; ++back) {
    const std::int64_t source = std::int64_t{back} * newPeriod / periodMs;
    if (source >= static_cast<std::int64_t>(old.size())) break;
    // Short periods may lie between two readings: a longer one takes the last that there was.
    const std::int64_t older = std::max(std::int64_t{back + 1} * newPeriod / periodMs, source + 1);
    tSamples& sample = samples.emplace_front(kNothing);
    for (auto age = std::min<std::int64_t>(older, std::ssize(old)) - 1; age >= source; --age) {
      const tSamples& was = old[old.size() - 1 - static_cast<std::size_t>(age)];
      for (std::size_t i = 0; i < was.size(); ++i) {
        if (was[i] != kNone) sample[i] = was[i];
      }
    }
  }
  minutes = newMinutes;
  capacity = newCapacity;
  periodMs = newPeriod;
}
