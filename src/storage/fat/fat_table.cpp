#include "storage/fat/fat_table.h"

#include <algorithm>

#include "core/kernel_lock.h"
#include "core/little_endian.h"
#include "storage/fat/fat_sectors.h"

namespace {

constexpr uint32_t kSummarySector = 1;
constexpr uint32_t kSummaryStart = 0x41615252;
constexpr uint32_t kSummarySignature = 0x61417272;
constexpr uint32_t kUnknown = 0xFFFFFFFF;

/** Entries from that of a bad cluster on are marks, whatever their width. Those right below may be
 *  clusters: the longest FAT12 volumes have them. */
uint32_t WidenMark(uint32_t value, uint32_t bad) {
  return value >= bad ? tFatTable::kBad + (value - bad) : value;
}

}  // namespace

tFatTable::tFatTable(tFatSectors& sectors, const tFatLayout& layout)
    : sectors(sectors),
      layout(layout),
      blocks((layout.sectorsPerFat + kBlockSectors - 1) / kBlockSectors) {
  if (layout.type == tFatType::Fat32) ReadSummary();
}

tFatTable::tBlock* tFatTable::Load(uint32_t offset) {
  const uint32_t number = offset / (kBlockSectors * 512);
  if (number >= blocks.size()) return nullptr;
  if (!blocks[number]) {
    const uint32_t first = number * kBlockSectors;
    const uint32_t count = std::min(kBlockSectors, layout.sectorsPerFat - first);
    auto block = std::make_unique<tBlock>();
    if (!sectors.Read(layout.reservedSectors + first, count, block->bytes.data())) return nullptr;
    blocks[number] = std::move(block);
  }
  return blocks[number].get();
}

std::optional<uint32_t> tFatTable::Get(uint32_t cluster) {
  const uint32_t offset = layout.type == tFatType::Fat12   ? cluster + cluster / 2
                          : layout.type == tFatType::Fat16 ? cluster * 2
                                                           : cluster * 4;
  const tBlock* block = Load(offset);
  if (!block) return std::nullopt;
  const uint8_t* entry = &block->bytes[offset % sizeof block->bytes];
  uint32_t value = 0;
  switch (layout.type) {
    case tFatType::Fat12:  // a table of 12-bit entries is so small that it is all in one block
      value = LoadLittle<uint16_t>(entry);
      value = WidenMark(cluster & 1 ? value >> 4 : value & 0xFFF, 0xFF7);
      break;
    case tFatType::Fat16:
      value = WidenMark(LoadLittle<uint16_t>(entry), 0xFFF7);
      break;
    case tFatType::Fat32:
      value = LoadLittle<uint32_t>(entry) & 0x0FFFFFFF;
      break;
  }
  return value > kBad ? kEnd : value;
}

bool tFatTable::Set(uint32_t cluster, uint32_t value) {
  const uint32_t offset = layout.type == tFatType::Fat12   ? cluster + cluster / 2
                          : layout.type == tFatType::Fat16 ? cluster * 2
                                                           : cluster * 4;
  tBlock* block = Load(offset);
  if (!block) return false;
  const uint32_t inBlock = offset % sizeof block->bytes;
  uint8_t* entry = &block->bytes[inBlock];
  uint32_t lastByte = inBlock + 1;
  switch (layout.type) {
    case tFatType::Fat12: {
      const uint32_t old = LoadLittle<uint16_t>(entry);
      value &= 0xFFF;
      StoreLittle<uint16_t>(
          entry, uint16_t(cluster & 1 ? (old & 0x000F) | value << 4 : (old & 0xF000) | value));
      break;
    }
    case tFatType::Fat16:
      StoreLittle<uint16_t>(entry, uint16_t(value));
      break;
    case tFatType::Fat32:
      StoreLittle<uint32_t>(entry, value);
      lastByte = inBlock + 3;
      break;
  }
  if (!block->changed) changedBlocks.push_back(offset / sizeof block->bytes);
  block->changed |= uint64_t(1) << inBlock / 512 | uint64_t(1) << lastByte / 512;
  return true;
}

std::optional<uint32_t> tFatTable::Next(uint32_t cluster) {
  const auto next = Get(cluster);
  if (!next) return std::nullopt;
  if (*next == kFree || *next == kEnd) return kEnd;
  if (!layout.IsCluster(*next)) return std::nullopt;
  return next;
}

std::optional<uint32_t> tFatTable::FindFree(uint32_t from, uint32_t to) {
  for (uint32_t cluster = from; cluster <= to; cluster++) {
    KernelSafePoint();
    const auto value = Get(cluster);
    if (!value) return std::nullopt;
    if (*value == kFree) return cluster;
  }
  return 0;
}

bool tFatTable::Link(uint32_t last, tClusterRun run) {
  for (uint32_t i = 0; i < run.count; i++) {
    if (!Set(run.first + i, i + 1 < run.count ? run.first + i + 1 : kEnd)) return false;
  }
  if (last && !Set(last, run.first)) return false;
  if (freeClusters) *freeClusters -= std::min(*freeClusters, run.count);
  return true;
}

std::optional<tClusterRun> tFatTable::Allocate(uint32_t last, uint32_t wanted) {
  struct {
    uint32_t from, to;
  } const areas[] = {{std::max(last + 1, last ? 2 : firstToTry), layout.highestCluster},
                     {firstToTry, last},
                     {2, layout.highestCluster}};
  std::optional<uint32_t> first = 0;
  for (const auto& area : areas) {
    first = FindFree(area.from, area.to);
    if (!first) return std::nullopt;
    if (*first) break;
  }
  if (*first == 0) return tClusterRun{};

  tClusterRun run{*first, 1};
  while (run.count < wanted && run.first + run.count <= layout.highestCluster) {
    const auto value = Get(run.first + run.count);
    if (!value) return std::nullopt;
    if (*value != kFree) break;
    run.count++;
  }
  if (!Link(last, run)) return std::nullopt;
  firstToTry = std::max(firstToTry, run.first + run.count);
  return run;
}

std::optional<tClusterRun> tFatTable::FindFreeRun(uint32_t from, uint32_t wanted, tFit fit) {
  tClusterRun best, run;
  for (uint32_t cluster = from; cluster <= layout.highestCluster + 1; cluster++) {
    KernelSafePoint();
    const auto value = cluster <= layout.highestCluster ? Get(cluster) : kEnd;
    if (!value) return std::nullopt;
    if (*value == kFree) {
      if (run.count++ == 0) run.first = cluster;
      if (fit == tFit::First && run.count == wanted) return run;
      continue;
    }
    const bool isBetter =
        best.count == 0 || (fit == tFit::Exact ? run.count < best.count : run.count > best.count);
    if (run.count >= wanted && isBetter) best = run;
    run = {};
  }
  return best;
}

std::optional<tClusterRun> tFatTable::AllocateWhole(uint32_t last, uint32_t wanted, tFit fit) {
  auto run = FindFreeRun(last ? last + 1 : 2, wanted, fit);
  if (run && run->count == 0 && last) run = FindFreeRun(2, wanted, fit);
  if (!run || run->count == 0) return run;
  run->count = wanted;
  if (!Link(last, *run)) return std::nullopt;
  return run;
}

std::optional<uint32_t> tFatTable::AllocateForFolder(uint32_t last) {
  const auto cluster = FindFree(2, layout.highestCluster);
  if (cluster && *cluster && !Link(last, {*cluster, 1})) return std::nullopt;
  return cluster;
}

bool tFatTable::FreeChain(uint32_t first, uint32_t newLast) {
  if (newLast && !Set(newLast, kEnd)) return false;
  // A chain that runs in a circle ends where this loop began: that cluster is free by then.
  for (uint32_t cluster = first; layout.IsCluster(cluster);) {
    const auto next = Get(cluster);
    if (!next) return false;
    if (*next == kFree) break;
    if (!Set(cluster, kFree)) return false;
    firstToTry = std::min(firstToTry, cluster);
    if (freeClusters) ++*freeClusters;
    cluster = *next;
  }
  return true;
}

std::optional<uint32_t> tFatTable::FreeClusters() {
  if (freeClusters && *freeClusters) return freeClusters;
  uint32_t count = 0;
  for (uint32_t cluster = 2; cluster <= layout.highestCluster; cluster++) {
    KernelSafePoint();
    const auto value = Get(cluster);
    if (!value) return std::nullopt;
    count += *value == kFree;
  }
  return freeClusters = count;
}

bool tFatTable::FlushBlock(uint32_t number) {
  tBlock& block = *blocks[number];
  // Files grow towards higher numbers: from the end on, what is new in a chain reaches the card
  // before the link that leads to it.
  for (uint32_t sector = kBlockSectors; sector-- > 0;) {
    if (!(block.changed >> sector & 1)) continue;
    // Systems that find the first two copies alike trust them; no more are kept.
    for (uint32_t copy = 0; copy < std::min(layout.fatCount, 2u); copy++) {
      const uint32_t at =
          layout.reservedSectors + copy * layout.sectorsPerFat + number * kBlockSectors + sector;
      if (!sectors.Write(at, 1, &block.bytes[sector * 512])) return false;
    }
  }
  block.changed = 0;
  return true;
}

bool tFatTable::Flush() {
  // A card that was only read stays untouched: it may be write-protected.
  if (changedBlocks.empty() && !sectors.HasWritten()) return true;
  std::sort(changedBlocks.begin(), changedBlocks.end());
  while (!changedBlocks.empty()) {
    if (!FlushBlock(changedBlocks.back())) return false;
    changedBlocks.pop_back();
  }
  return WriteSummary();
}

void tFatTable::ReadSummary() {
  tFatSectors::tSector sector;
  if (layout.reservedSectors <= kSummarySector || !sectors.Read(kSummarySector, 1, sector.data()))
    return;
  if (LoadLittle<uint32_t>(&sector[484]) != kSummarySignature) return;
  hasSummary = true;
  storedFreeClusters = LoadLittle<uint32_t>(&sector[488]);
  storedFirstToTry = LoadLittle<uint32_t>(&sector[492]);
  if (storedFreeClusters < layout.highestCluster) freeClusters = storedFreeClusters;
  if (layout.IsCluster(storedFirstToTry)) firstToTry = storedFirstToTry;
}

bool tFatTable::WriteSummary() {
  if (!hasSummary) return true;
  if (!freeClusters && !FreeClusters()) return false;
  if (*freeClusters == storedFreeClusters) return true;
  tFatSectors::tSector sector;
  if (!sectors.Read(kSummarySector, 1, sector.data())) return false;
  StoreLittle<uint32_t>(&sector[0], kSummaryStart);
  StoreLittle<uint32_t>(&sector[488], *freeClusters);
  StoreLittle<uint32_t>(&sector[492], layout.IsCluster(firstToTry) ? firstToTry : kUnknown);
  if (!sectors.Write(kSummarySector, 1, sector.data())) return false;
  storedFreeClusters = *freeClusters;
  return true;
}
