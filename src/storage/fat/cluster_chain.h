#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "storage/fat/fat_table.h"

/** The clusters of one file or folder in their order, kept as runs of neighbours. Learned from the
 *  FAT as far as they are asked for, so that a jump within a long file costs a search in a short
 *  list. Whoever changes the chain in the FAT tells it here. */
class tClusterChain {
 public:
  /** 0: a file without clusters. */
  explicit tClusterChain(uint32_t first = 0);

  uint32_t First() const { return runs.empty() ? 0 : runs.front().first; }

  /** The cluster with this index and up to `wanted` neighbours behind it. A run of 0 lies beyond
   * the end; nothing means a damaged chain or a card that can't be read. */
  std::optional<tClusterRun> Find(tFatTable& table, uint32_t index, uint32_t wanted = 1);

  /** Clusters of the whole chain, and its last one (0 when there is none). */
  std::optional<uint32_t> Length(tFatTable& table);
  std::optional<uint32_t> Last(tFatTable& table);

  void Append(tClusterRun run);
  /** Keeps the first `length` clusters, which must have been found before. */
  void Cut(uint32_t length);

 private:
  struct tRun {
    uint32_t index;  // of its first cluster in the chain
    uint32_t first;
    uint32_t count;
  };
  uint32_t Known() const { return runs.empty() ? 0 : runs.back().index + runs.back().count; }
  bool Contains(uint32_t cluster) const;
  void Complete();
  bool Learn(tFatTable& table, uint32_t length);

  std::vector<tRun> runs;
  /** Their places in `runs`, by their first clusters. Only while the chain is learned: two logs that
   *  grow side by side get a new run with every block. */
  std::map<uint32_t, size_t> runsByCluster;
  bool complete = false;
};
