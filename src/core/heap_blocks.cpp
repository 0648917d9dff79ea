#include "core/heap_blocks.h"

#include <new>
#include <utility>

#include "core/page_runs.h"

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/asan_interface.h>
#else
#define ASAN_POISON_MEMORY_REGION(memory, size) static_cast<void>(0)
#define ASAN_UNPOISON_MEMORY_REGION(memory, size) static_cast<void>(0)
#endif

// Small blocks wait in lists by size class, and a block keeps its class for life. Sizes grow by an
// eighth, so at most that much is lost, and taking or giving back is a few instructions. Large ones
// are runs of whole pages, which grow together again.
namespace {

constexpr std::size_t kArenaSize = 1u << 28;
constexpr std::size_t kPage = 4096;
constexpr std::size_t kLargestSmall = 4 * kPage;
// Small blocks are cut from pieces of this size.
constexpr std::size_t kPiece = 64 * kPage;
constexpr int kClasses = 80;
#ifdef __SANITIZE_ADDRESS__
constexpr std::size_t kFence = 16;  // never lent, so a step over the end is seen
#else
constexpr std::size_t kFence = 0;
#endif

alignas(kPage) std::byte arena[kArenaSize];

struct tFreeBlock {
  tFreeBlock* next;
};
tFreeBlock* freeBlocks[kClasses];
std::byte* piece = nullptr;
std::size_t leftInPiece = 0;

tPageRuns& Pages() {
  static auto& pages = *new tPageRuns(kArenaSize / kPage);
  return pages;
}

std::size_t PagesFor(std::size_t n) { return (n + kPage - 1) / kPage; }

struct tSizeClass {
  int index;
  std::size_t size;
};

tSizeClass SizeClass(std::size_t n) {
  std::size_t units = (n + 15) / 16;
  if (units < 16) return {static_cast<int>(units), (units + !units) * 16};
  const int shift = 63 - __builtin_clzll(units) - 3;
  const std::size_t step = std::size_t{1} << shift;
  units = (units + step - 1) & ~(step - 1);
  const int top = 63 - __builtin_clzll(units);
  return {16 + (top - 4) * 8 + static_cast<int>((units >> (top - 3)) & 7), units * 16};
}

void* TakePages(std::size_t n) {
  const std::size_t first = Pages().Take(PagesFor(n));
  return first == tPageRuns::kNone ? nullptr : arena + first * kPage;
}

void* CutFromPiece(std::size_t size) {
  if (leftInPiece < size) {
    auto* fresh = static_cast<std::byte*>(TakePages(kPiece));
    if (!fresh) return nullptr;
    piece = fresh;
    leftInPiece = kPiece;
  }
  leftInPiece -= size;
  return std::exchange(piece, piece + size);
}

void* TakeSmall(tSizeClass c) {
  tFreeBlock* block = freeBlocks[c.index];
  if (!block) return CutFromPiece(c.size);
  ASAN_UNPOISON_MEMORY_REGION(block, sizeof *block);
  freeBlocks[c.index] = block->next;
  return block;
}

}  // namespace

void* heap_blocks::Take(std::size_t n) {
  if (n > kArenaSize) return nullptr;
  void* block =
      n + kFence > kLargestSmall ? TakePages(n + kFence) : TakeSmall(SizeClass(n + kFence));
  if (!block) return nullptr;
  ASAN_POISON_MEMORY_REGION(block, n + kFence);
  ASAN_UNPOISON_MEMORY_REGION(block, n);
  return block;
}

void heap_blocks::GiveBack(void* block, std::size_t n) {
  if (n + kFence > kLargestSmall) {
    const auto place = static_cast<std::size_t>(static_cast<std::byte*>(block) - arena);
    Pages().GiveBack(place / kPage, PagesFor(n + kFence));
  } else {
    const int index = SizeClass(n + kFence).index;
    freeBlocks[index] = new (block) tFreeBlock{freeBlocks[index]};
  }
  ASAN_POISON_MEMORY_REGION(block, n);
}

std::size_t heap_blocks::SpareFor(std::size_t n) {
  n += kFence;
  if (n <= kLargestSmall && freeBlocks[SizeClass(n).index]) return SizeClass(n).size - n;
  const std::size_t gap = Pages().GapFor(PagesFor(n)) * kPage;
  return gap > n ? gap - n : 0;
}

bool heap_blocks::Contains(const void* p) { return p >= arena && p < arena + kArenaSize; }
