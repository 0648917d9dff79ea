#include "map/database/at5/tables.h"

#include <cstdlib>
#include <limits>

#include "core/kernel_lock.h"

namespace {
constexpr int kWord = 4;
constexpr int kMostEntries = 0x7FFF;
}  // namespace

tAT5OffsetTable tAT5OffsetTable::Read(tAT5Reader& in) {
  const int count = in.Count(kWord);
  return {in.Position(), count, in.Position() + count * kWord};
}

bool tAT5OffsetTable::Seek(tAT5Reader& in, int index) const {
  if (index < 0 || index >= count) return false;
  in.SeekTo(position + std::int64_t{index} * kWord);
  in.SeekTo(std::int64_t{pool} + in.UInt32());
  return in.IsGood();
}

int SelectDisplayVariant(tAT5Reader& in) {
  constexpr int kEntry = 7, kColourKind = 1, kDepth = 64, kWidth = 800, kHeight = 600;
  int best = -1, leastOff = std::numeric_limits<int>::max();
  const int count = std::min(in.Count(kEntry), kMostEntries);
  for (int i = 0; i < count; ++i) {
    const int width = in.UInt16(), height = in.UInt16(), kind = in.Byte(), depth = in.UInt16();
    const int off = std::max(std::abs(width - kWidth), std::abs(height - kHeight));
    if (kind == kColourKind && depth == kDepth && off < leastOff) best = i, leastOff = off;
  }
  return best;
}

std::vector<tAT5TableEntry> ReadTableEntryList(tAT5Reader& in, int variant) {
  constexpr int kShortestEntry = 5, kOffsetAndLength = 8;
  in.Byte();
  const int count = in.Checked(in.UInt32(), kShortestEntry);
  if (count > kMostEntries) return {};
  std::vector<tAT5TableEntry> entries(count);
  for (tAT5TableEntry& entry : entries) {
    KernelSafePoint();
    entry.name = in.Text().ToMarkupText();
    const int variants = in.Checked(in.UInt32(), kOffsetAndLength);
    const std::int64_t next = in.Position() + std::int64_t{variants} * kOffsetAndLength;
    if (variant < variants) {
      in.Skip(variant * kOffsetAndLength);
      entry.position = in.UInt32();
    }
    in.SeekTo(next);
  }
  if (!in.IsGood()) return {};
  for (tAT5TableEntry& entry : entries) {
    if (entry.position) *entry.position += in.Position();
  }
  return entries;
}

std::optional<tAT5Symbol> ReadPatternBitmap(tAT5Reader& in) {
  constexpr int kSymbolKind = 0x80, kWidest = 266, kHighest = 200;
  const int kind = in.Byte(), width = in.Int16(), height = in.Int16();
  const int hotX = in.Int16(), hotY = in.Int16();
  in.Byte();
  if (kind != kSymbolKind || width <= 0 || height <= 0) return std::nullopt;
  if ((width > kWidest && height > kHighest) || !in.Checked(height, width)) return std::nullopt;
  const tBitmap bitmap({width, height});
  if (!bitmap) return std::nullopt;
  in.ReadBytes({bitmap.Row(0), static_cast<std::size_t>(width * height)});
  return tAT5Symbol{bitmap, {hotX, hotY}};
}
