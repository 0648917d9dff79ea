#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "storage/fat/fat_layout.h"

class tFatSectors;

/** A run of neighbouring clusters. */
struct tClusterRun {
  uint32_t first = 0;
  uint32_t count = 0;
};

/** The file allocation table of a volume: which cluster follows which, and which are free. Read as
 *  far as it is needed and kept; changes reach the card with Flush. */
class tFatTable {
 public:
  static constexpr uint32_t kFree = 0;
  static constexpr uint32_t kBad = 0x0FFFFFF7;
  static constexpr uint32_t kEnd = 0x0FFFFFFF;

  /** Both must outlive the table. */
  tFatTable(tFatSectors& sectors, const tFatLayout& layout);

  /** What the table holds for a cluster, the same three marks for every type of FAT. Nothing when
   *  the card can't be read. */
  std::optional<uint32_t> Get(uint32_t cluster);

  /** The cluster after this one, kEnd behind the last. Nothing when the chain is damaged. */
  std::optional<uint32_t> Next(uint32_t cluster);

  /** Takes up to `wanted` neighbouring free clusters as near behind `last` as there are any, chains
   *  them and links them to `last`; 0 for `last` begins a new chain. A run of 0 means a full card,
   *  nothing a card that can't be read. */
  std::optional<tClusterRun> Allocate(uint32_t last, uint32_t wanted);

  enum class tFit { First, Exact, Longest };
  /** The same for a run of `wanted` clusters in one piece, or none at all. */
  std::optional<tClusterRun> AllocateWhole(uint32_t last, uint32_t wanted, tFit fit);

  /** The cluster of a new folder: the first free one of the card. 0 when it is full. */
  std::optional<uint32_t> AllocateForFolder(uint32_t last);

  /** Frees a chain from `first` on; `newLast`, when given, becomes the end of what is left. */
  bool FreeChain(uint32_t first, uint32_t newLast = 0);

  /** Free clusters of the volume, counted once and then kept. */
  std::optional<uint32_t> FreeClusters();
  void ForgetFreeClusters() { freeClusters.reset(); }

  bool Flush();

 private:
  static constexpr uint32_t kBlockSectors = 64;
  struct tBlock {
    std::array<uint8_t, kBlockSectors * 512> bytes;
    uint64_t changed = 0;  // one bit for each sector
  };

  tBlock* Load(uint32_t offset);
  bool Set(uint32_t cluster, uint32_t value);
  bool Link(uint32_t last, tClusterRun run);
  std::optional<uint32_t> FindFree(uint32_t from, uint32_t to);
  std::optional<tClusterRun> FindFreeRun(uint32_t from, uint32_t wanted, tFit fit);
  bool FlushBlock(uint32_t number);
  void ReadSummary();
  bool WriteSummary();

  tFatSectors& sectors;
  const tFatLayout& layout;
  std::vector<std::unique_ptr<tBlock>> blocks;
  std::vector<uint32_t> changedBlocks;
  std::optional<uint32_t> freeClusters;
  uint32_t firstToTry = 2;  // where the search for a new file's first cluster begins

  bool hasSummary = false;  // FAT32 cards carry the two numbers above in a sector of their own
  uint32_t storedFreeClusters = 0;
  uint32_t storedFirstToTry = 0;
};
