#include "core/heap_blocks.h"

#include <algorithm>
#include <cstdint>
#include <new>
#include <utility>

#include "core/page_runs.h"

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/asan_interface.h>
#else
#define ASAN_POISON_MEMORY_REGION(memory, size) static_cast<void>(0)
#define ASAN_UNPOISON_MEMORY_REGION(memory, size) static_cast<void>(0)
#endif

// Small blocks are cut from pieces, each of which serves one size class until all its blocks are
// back. Sizes grow by an eighth, so at most that much is lost, and taking or giving back is a few
// instructions. Large blocks and pieces are runs of whole pages, which grow together again.
namespace {

constexpr std::size_t kArenaSize = 1u << 28;
constexpr std::size_t kPage = 4096;
constexpr std::size_t kLargestSmall = 4 * kPage;
constexpr std::size_t kPiecePages = 32;
constexpr std::size_t kPiece = kPiecePages * kPage;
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

struct tPiece {
  std::byte* start;
  tFreeBlock* givenBack;
  std::size_t cut;  // bytes from the start that have been lent at some time
  int lent;
  tPiece *before, *after;  // in the list of its class, while it has room

  bool HasRoom(std::size_t size) const { return givenBack || cut + size <= kPiece; }
};

// Pieces do not overlap, so no two begin in the same stretch of a piece's length.
tPiece pieces[kArenaSize / kPiece];
std::uint16_t pieceOfPage[kArenaSize / kPage];
tPiece* withRoom[kClasses];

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

std::size_t PageOf(const void* p) {
  return static_cast<std::size_t>(static_cast<const std::byte*>(p) - arena) / kPage;
}

void Enlist(tPiece& piece, tPiece*& list) {
  piece.before = nullptr;
  piece.after = std::exchange(list, &piece);
  if (piece.after) piece.after->before = &piece;
}

void Unlist(tPiece& piece, tPiece*& list) {
  (piece.before ? piece.before->after : list) = piece.after;
  if (piece.after) piece.after->before = piece.before;
}

bool AddPiece(tPiece*& list) {
  auto* start = static_cast<std::byte*>(TakePages(kPiece));
  if (!start) return false;
  const auto number = static_cast<std::uint16_t>(PageOf(start) / kPiecePages);
  std::fill_n(&pieceOfPage[PageOf(start)], kPiecePages, number);
  pieces[number] = {start, nullptr, 0, 0, nullptr, nullptr};
  Enlist(pieces[number], list);
  return true;
}

void* TakeSmall(tSizeClass c) {
  tPiece*& list = withRoom[c.index];
  if (!list && !AddPiece(list)) return nullptr;
  tPiece& piece = *list;
  void* block = piece.givenBack;
  if (block) {
    ASAN_UNPOISON_MEMORY_REGION(block, sizeof(tFreeBlock));
    piece.givenBack = piece.givenBack->next;
  } else {
    block = piece.start + std::exchange(piece.cut, piece.cut + c.size);
  }
  ++piece.lent;
  if (!piece.HasRoom(c.size)) Unlist(piece, list);
  return block;
}

void GiveBackSmall(void* block, tSizeClass c) {
  tPiece*& list = withRoom[c.index];
  tPiece& piece = pieces[pieceOfPage[PageOf(block)]];
  if (!piece.HasRoom(c.size)) Enlist(piece, list);
  piece.givenBack = new (block) tFreeBlock{piece.givenBack};
  // A class keeps its last piece: one block that comes and goes shall cost no pages each time.
  if (--piece.lent > 0 || (!piece.before && !piece.after)) return;
  Unlist(piece, list);
  Pages().GiveBack(PageOf(piece.start), kPiecePages);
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
    Pages().GiveBack(PageOf(block), PagesFor(n + kFence));
  } else {
    GiveBackSmall(block, SizeClass(n + kFence));
  }
  ASAN_POISON_MEMORY_REGION(block, n);
}

std::size_t heap_blocks::SpareFor(std::size_t n) {
  n += kFence;
  const tPiece* piece = n <= kLargestSmall ? withRoom[SizeClass(n).index] : nullptr;
  if (piece && piece->givenBack) return SizeClass(n).size - n;
  const std::size_t gap = Pages().GapFor(PagesFor(n)) * kPage;
  return gap > n ? gap - n : 0;
}

bool heap_blocks::Contains(const void* p) { return p >= arena && p < arena + kArenaSize; }
