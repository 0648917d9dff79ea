#include "core/geo/random.h"

#include <mutex>

namespace {

std::mutex sharedMutex;

tRandom& Shared() {
  static tRandom random;
  return random;
}

}  // namespace

tRandom::tRandom() { Restart(1, 1103515245); }

void tRandom::Seed(int32_t seed) {
  // The multiplier differs from the one above in a digit. Sequences from a known seed depend on it.
  Restart(static_cast<uint32_t>(seed) ^ static_cast<uint32_t>(Next()), 1103515145);
}

void tRandom::Restart(uint32_t first, uint32_t multiplier) {
  state[0] = first;
  for (size_t i = 1; i < state.size(); ++i) state[i] = state[i - 1] * multiplier + 12345;
  front = 3;
  rear = 0;
  for (size_t i = 0; i < 10 * state.size(); ++i) Next();
}

int32_t tRandom::Next() {
  state[front] += state[rear];
  const int32_t result = static_cast<int32_t>(state[front]) >> 1;
  front = (front + 1) % state.size();
  rear = (rear + 1) % state.size();
  return result;
}

int32_t NextRandom() {
  std::lock_guard lock(sharedMutex);
  return Shared().Next();
}
