#include "dialogs/service/factory/memory_test.h"

#include <span>

#include "core/geo/random.h"
#include "core/kernel_lock.h"
#include "core/ref.h"

namespace {

using tWords = std::span<volatile std::int32_t>;

constexpr int kBlockWords = 262144;
constexpr int kReserveBytes = 4 << 20;

std::optional<tMemoryFault> Check(volatile std::int32_t& word, std::int32_t expected) {
  const std::int32_t read = word;
  if (read == expected) return std::nullopt;
  return tMemoryFault{reinterpret_cast<std::uintptr_t>(&word), read, expected};
}

/** A word for each line. Where two lines are joined, or one is stuck, writing all the other words
 *  hits it. */
std::optional<tMemoryFault> TestAddressLines(tWords block, std::int32_t flip) {
  const auto markOf = [flip](std::size_t at) { return (std::countr_zero(at) + 2) ^ flip; };
  for (std::size_t at = 1; at < block.size(); at *= 2) block[at] = markOf(at);
  tRandom noise;
  for (std::size_t at = 0; at < block.size(); ++at) {
    if (!std::has_single_bit(at)) block[at] = noise.Next();
  }
  for (std::size_t at = 1; at < block.size(); at *= 2) {
    if (const auto fault = Check(block[at], markOf(at))) return fault;
  }
  return std::nullopt;
}

std::optional<tMemoryFault> TestDataLines(tWords block) {
  tRandom written;
  written.Seed(42);
  tRandom expected = written;
  for (volatile std::int32_t& word : block) word = written.Next();
  KernelSafePoint();
  for (volatile std::int32_t& word : block) {
    if (const auto fault = Check(word, expected.Next())) return fault;
  }
  return std::nullopt;
}

}  // namespace

std::optional<tMemoryFault> TestMemory() {
  if (DeviceHeapBytesInUse() > kDeviceHeapSize - kReserveBytes) return std::nullopt;
  const tRefArray<std::int32_t> memory(kBlockWords);
  if (!memory) return std::nullopt;
  const tWords block(memory.Get(), kBlockWords);
  for (const std::int32_t flip : {0, ~0}) {
    if (const auto fault = TestAddressLines(block, flip)) return fault;
    KernelSafePoint();
  }
  return TestDataLines(block);
}
