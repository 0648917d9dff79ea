#include "sonar/engine/fish_tracker.h"

#include <algorithm>

namespace {

constexpr std::size_t kMostBlobs = 30;
constexpr int kReach = 5;  // samples that a fish may move between two pings
constexpr int kLeastPings = 5;
constexpr int kLeastExcess = 800;
constexpr int kSizeLimits[] = {1600, 6400, 12800};

}  // namespace

void tFishTracker::TakeRun(const tBlob& run, bool isInOpenWater) {
  const auto isAtRun = [&](int i) { return i >= run.first - kReach && i < run.end + kReach; };
  const auto blob = std::ranges::find_if(
      blobs, [&](const tBlob& known) { return isAtRun(known.first) || isAtRun(known.end); });
  if (blob == blobs.end()) {
    if (blobs.size() < kMostBlobs) blobs.push_back(run);
  } else if (isInOpenWater) {
    *blob = {run.first, run.end, blob->excess + run.excess, std::min(blob->top, run.first),
             blob->pings + 1};
    blob->excess = std::min(blob->excess, 2 * std::ranges::max(kSizeLimits));  // a lasting layer
  } else {
    blobs.erase(blob);  // weed, a rock, or the wake
  }
}

std::vector<tFish> tFishTracker::AddPing(const tEchoes& samples, int gainByte, int first, int end) {
  first = std::max(first, 0);
  end = std::min(end, kPingSamples);
  for (int i = first; i < end; ++i) {
    if (samples[i] <= threshold) continue;
    tBlob run{i, i, 0};
    for (; i < end && samples[i] > threshold; ++i) run.excess += samples[i] - threshold;
    run.end = i;
    TakeRun(run, run.first > first && run.end < end);
  }
  // The more there is in the water, the more an echo needs to count.
  threshold = std::clamp(gainByte + static_cast<int>(blobs.size()), 15, 254);

  std::vector<tFish> fish;
  for (const tBlob& blob : blobs) {
    if (blob.isSeen || blob.pings < kLeastPings || blob.excess < kLeastExcess) continue;
    const auto size = std::ranges::lower_bound(kSizeLimits, blob.excess) - kSizeLimits;
    fish.push_back({blob.top, static_cast<int>(size)});
  }
  std::erase_if(blobs, [](const tBlob& blob) { return !blob.isSeen; });
  for (tBlob& blob : blobs) blob.isSeen = false;
  return fish;
}
