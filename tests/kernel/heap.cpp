#include "core/heap.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <vector>

#include "core/block_header.h"
#include "core/trace.h"

namespace {

TEST(Heap, CountsWhatTheInstrumentsOwnAllocatorWouldTake) {
  struct {
    std::size_t asked;
    int counted;
  } const cases[] = {{0, 16}, {1, 16}, {100, 112}, {40000, 40008}};
  for (const auto& c : cases) {
    const int before = DeviceHeapBytesInUse();
    void* block = DeviceMalloc(c.asked);
    EXPECT_EQ(HeaderOf(block)->count, -1);
    EXPECT_EQ(reinterpret_cast<std::uintptr_t>(block) % 16, 0u);
    EXPECT_EQ(DeviceHeapBytesInUse() - before, c.counted) << c.asked;
    DeviceFree(block);
    EXPECT_EQ(DeviceHeapBytesInUse(), before);
    EXPECT_GE(DeviceHeapPeakBytes(), before + c.counted);
  }
}

TEST(Heap, AsksTheReserveUntilItHasNothingLeft) {
  static std::vector<void*> cache;
  while (void* block = DeviceMalloc(1 << 20)) cache.push_back(block);
  EXPECT_EQ(TraceLine(0), "malloc failure --> returning 0!!");
  EXPECT_GE(cache.size(), 50u);
  SetDeviceHeapReserve([] {
    if (cache.empty()) return false;
    DeviceFree(cache.back());
    cache.pop_back();
    return true;
  });
  void* large = DeviceMalloc(10 << 20);
  EXPECT_TRUE(large);
  EXPECT_GE(cache.size(), 40u);
  DeviceFree(large);
  EXPECT_FALSE(DeviceMalloc(kDeviceHeapSize));
  EXPECT_TRUE(cache.empty());
  SetDeviceHeapReserve([] { return false; });
}

TEST(Heap, BlocksOfEverNewSizesNeverUseItUp) {
  for (std::size_t size = 1000; size < 12'000'000; size += size / 4) {
    std::vector<void*> blocks;
    while (void* block = DeviceMalloc(size)) blocks.push_back(block);
    EXPECT_GT(blocks.size() * (size + 16), kDeviceHeapSize - 2 * size - 10'000) << size;
    for (void* block : blocks) DeviceFree(block);
  }
}

TEST(Heap, SaysWhenABlockOfTheSizeHasBeenGivenBack) {
  void* block = DeviceMalloc(516);
  DeviceFree(block);
  EXPECT_LT(DeviceHeapSpareFor(516), 100);
  EXPECT_GE(DeviceHeapSpareFor(516), 0);
  EXPECT_LT(DeviceHeapSpareFor(kDeviceHeapSize), 0);
}

#ifdef __SANITIZE_ADDRESS__
TEST(HeapDeathTest, UseOfFreeMemoryStopsTheProgram) {
  auto* bytes = static_cast<volatile char*>(DeviceMalloc(100));
  EXPECT_DEATH(bytes[100] = 1, "poison");
  DeviceFree(const_cast<char*>(bytes));
  EXPECT_DEATH(bytes[50] = 1, "poison");
}
#endif

}  // namespace
