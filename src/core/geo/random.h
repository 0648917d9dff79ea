#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

/** The additive generator of 31 words. Results may be negative. */
class tRandom {
 public:
  tRandom();

  int32_t Next();
  void Seed(int32_t seed);

 private:
  void Restart(uint32_t first, uint32_t multiplier);

  std::array<uint32_t, 31> state;
  size_t front = 0;
  size_t rear = 0;
};

/** The generator that the whole system draws from; any thread may call. */
int32_t NextRandom();
