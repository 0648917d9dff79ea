#include "sonar/engine/bottom_candidates.h"

#include <algorithm>
#include <numeric>

#include "core/geo/rounding.h"

namespace {

constexpr int kSamples = tScoredPing::kSamples;
constexpr std::size_t kMostCandidates = 20;
constexpr std::size_t kSightings = 8;

// What confidence changes by.
constexpr int kClear = 3;
constexpr int kDoubtful = -4;
constexpr int kUseless = -6;

constexpr int kScoreReach = 5;  // samples about a candidate that count as its own
constexpr int kEchoReach = 23;

int LargestAbout(const auto& values, int index, int reach) {
  return *std::max_element(values.begin() + std::max(index - reach, 0),
                           values.begin() + std::min(index + reach + 1, kSamples));
}

int PeakTenths(const tScoredPing& ping) { return RoundToInt32(10 * ping.PeakDepth()); }

/** The least that a bottom at this depth gives back. */
int ExpectedEcho(float feet) {
  return feet < 5 ? TruncateToInt32(175 - 15 * feet)
                  : std::max(TruncateToInt32(69 - 2.76 * feet), 1);
}

/** The mean echo of the water above the peak. */
int WaterEcho(const tScoredPing& ping, float surface) {
  const int first = TruncateToInt32(surface / ping.feetPerSample);
  if (ping.peak <= first) return 255;
  return std::accumulate(&ping.echoes[first], &ping.echoes[ping.peak], 0) / (ping.peak - first);
}

/** Other depths look nearly as good as the peak. */
bool HasRivals(const tScoredPing& ping, int water) {
  constexpr int kApart = 100;
  const int least = ping.PeakDepth() < 5 ? PeakTenths(ping) * 2 / 3 + 41 : 75;
  const int share = std::clamp(ping.PeakEcho() - water + 75, least, 110);  // of 128
  const auto good = static_cast<int>(std::int64_t{ping.scores[ping.peak]} * share / 128);
  int rivals = 0;
  for (int i = kApart; i < kSamples; ++i) {
    rivals += ping.scores[i] >= good && std::abs(i - ping.peak) >= kApart;
  }
  return rivals > 3;
}

/** The edge could as well begin further up. */
bool IsBlurred(const tScoredPing& ping) {
  const int best = ping.scores[ping.peak];
  for (int i = ping.peak - 1; i >= std::max(ping.peak - 50, 0); --i) {
    if (ping.scores[i] < best - 1500) return false;
    if (ping.scores[i] >= best - 1000) return true;
  }
  return false;
}

}  // namespace

bool tBottomCandidates::tCandidate::IsNear(int otherTenths) const {
  return std::abs(tenths - otherTenths) <= otherTenths / 5 + 50;
}

void tBottomCandidates::tCandidate::Record(const tSighting& sighting, int contrast) {
  if (sightings.size() == kSightings) sightings.erase(sightings.begin());
  sightings.push_back(sighting);

  const auto count = static_cast<int>(sightings.size());
  int sum = 0, moves = 0, flicker = 0;
  for (int i = 0; i < count; ++i) {
    const tSighting& before = sightings[std::max(i - 1, 0)];
    sum += sightings[i].tenths;
    moves += std::abs(sightings[i].tenths - before.tenths);
    flicker += std::abs(sightings[i].echo - before.echo);
  }
  tenths = sum / count;

  // A strong bottom may be a steep one; a faint echo that jumps about is none.
  if (moves > count * (tenths / 75 + 2) * std::clamp(contrast / 10, 1, 4)) {
    confidence += kUseless;
  } else if (sightings.size() == kSightings && tenths < 20 && flicker < count && confidence > 2) {
    confidence += kDoubtful;  // so near and so lifeless is only the hull
  }
}

int tBottomCandidates::Judge(const tScoredPing& ping, const tLimits& limits, int water,
                             bool isSearching) {
  const float depth = ping.PeakDepth();
  const bool isCredible = ping.PeakEcho() >= ExpectedEcho(depth) && depth >= limits.shallowest &&
                          depth <= limits.deepest;
  int worth = isCredible ? kClear : kUseless;
  for (tCandidate& candidate : candidates) {
    const int index = TruncateToInt32(candidate.tenths / 10.0 / ping.feetPerSample);
    if (index >= kSamples) {
      if (!isSearching) --candidate.confidence;
    } else if (candidate.IsNear(PeakTenths(ping))) {
      if (HasRivals(ping, water)) worth = kUseless;
      if (index + kScoreReach >= kSamples - 1) worth = std::min(worth, 0);
    } else {
      const int behind = ping.scores[ping.peak] - LargestAbout(ping.scores, index, kScoreReach);
      const int weaker = ping.PeakEcho() - LargestAbout(ping.echoes, index, kEchoReach);
      if (behind > 2000) candidate.confidence += kDoubtful;
      if (weaker > 20) candidate.confidence += kDoubtful;
      if (behind < 100 && weaker < 20 && candidate.tenths > 10) worth = std::min(worth, kDoubtful);
    }
  }
  return worth;
}

void tBottomCandidates::Follow(const tScoredPing& ping, const tLimits& limits, int water) {
  const int tenths = PeakTenths(ping);
  bool isKnown = false;
  for (tCandidate& candidate : candidates) {
    if (!candidate.IsNear(tenths)) continue;
    candidate.Record({tenths, ping.PeakEcho()}, ping.PeakEcho() - water);
    isKnown = true;
  }
  if (!isKnown && ping.PeakDepth() > limits.newCandidate && candidates.size() < kMostCandidates) {
    candidates.push_back({kClear, tenths});
  }
}

tBottomCandidates::tBest tBottomCandidates::ChooseBest() {
  if (candidates.empty()) return {};
  const auto best = std::ranges::max_element(candidates, {}, &tCandidate::confidence);
  const auto isTwin = [&](const tCandidate& other) { return other.tenths == best->tenths; };
  candidates.erase(std::remove_if(best + 1, candidates.end(), isTwin), candidates.end());
  return {static_cast<float>(best->tenths) / 10, best->confidence};
}

tBottomCandidates::tBest tBottomCandidates::Update(const tScoredPing& ping, const tLimits& limits,
                                                   bool isSearching) {
  const int water = WaterEcho(ping, limits.surface);
  const int worth = Judge(ping, limits, water, isSearching);
  const int gain = worth > 0 && IsBlurred(ping) ? worth + kDoubtful : worth;
  for (tCandidate& candidate : candidates) {
    if (!candidate.IsNear(PeakTenths(ping))) continue;
    candidate.confidence = std::min(candidate.confidence + gain, kFullConfidence);
  }
  std::erase_if(candidates, [](const tCandidate& candidate) { return candidate.confidence <= 0; });

  if (worth == kClear && ping.PeakDepth() > limits.surface) {
    Follow(ping, limits, water);
  } else {
    for (tCandidate& candidate : candidates) candidate.confidence += kUseless;
  }
  return ChooseBest();
}
