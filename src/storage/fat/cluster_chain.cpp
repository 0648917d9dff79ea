#include "storage/fat/cluster_chain.h"

#include <algorithm>

#include "core/kernel_lock.h"

tClusterChain::tClusterChain(uint32_t first) : complete(first == 0) {
  if (first) Append({first, 1});
}

void tClusterChain::Append(tClusterRun run) {
  if (!runs.empty() && runs.back().first + runs.back().count == run.first) {
    runs.back().count += run.count;
  } else {
    if (!complete) runsByCluster[run.first] = runs.size();
    runs.push_back({Known(), run.first, run.count});
  }
}

bool tClusterChain::Contains(uint32_t cluster) const {
  const auto after = runsByCluster.upper_bound(cluster);
  if (after == runsByCluster.begin()) return false;
  const tRun& run = runs[std::prev(after)->second];
  return cluster - run.first < run.count;
}

void tClusterChain::Complete() {
  complete = true;
  runsByCluster.clear();
}

bool tClusterChain::Learn(tFatTable& table, uint32_t length) {
  while (!complete && Known() < length) {
    KernelSafePoint();
    const auto next = table.Next(runs.back().first + runs.back().count - 1);
    if (!next) return false;
    if (*next == tFatTable::kEnd) {
      Complete();
    } else {
      if (Contains(*next)) return false;  // the chain runs in a circle
      Append({*next, 1});
    }
  }
  return true;
}

std::optional<tClusterRun> tClusterChain::Find(tFatTable& table, uint32_t index, uint32_t wanted) {
  if (!Learn(table, index + wanted)) return std::nullopt;
  if (index >= Known()) return tClusterRun{};
  const auto after = std::upper_bound(runs.begin(), runs.end(), index,
                                      [](uint32_t at, const tRun& run) { return at < run.index; });
  const tRun& run = *std::prev(after);
  const uint32_t skipped = index - run.index;
  return tClusterRun{run.first + skipped, std::min(wanted, run.count - skipped)};
}

std::optional<uint32_t> tClusterChain::Length(tFatTable& table) {
  if (!Learn(table, UINT32_MAX)) return std::nullopt;
  return Known();
}

std::optional<uint32_t> tClusterChain::Last(tFatTable& table) {
  if (!Learn(table, UINT32_MAX)) return std::nullopt;
  return runs.empty() ? 0 : runs.back().first + runs.back().count - 1;
}

void tClusterChain::Cut(uint32_t length) {
  while (!runs.empty() && runs.back().index >= length) runs.pop_back();
  if (!runs.empty()) runs.back().count = std::min(runs.back().count, length - runs.back().index);
  Complete();
}
