#include "sonar/engine/bottom_tracker.h"

#include <algorithm>
#include <numeric>

#include "core/geo/rounding.h"

namespace {

constexpr int kSamples = tScoredPing::kSamples;
constexpr float kDeepest = 10000;

/** The depth lies so many samples below the crest of the echo. */
constexpr int kOffsetSamples = 24;

constexpr int kLostConfidence = 3;
constexpr int kFoundConfidence = 12;
constexpr int kFirmConfidence = 15;

constexpr int kPingsOfSearchStep = 6;

/** Feet. */
struct tChannel {
  std::array<float, 3> searchSteps;
  float ringing;
  float ringingInSearch;  // when the transducer pings at full power
};
constexpr tPerFrequency<tChannel> kChannels = {
    {{{3300, 330, 33}, 2, 3}, {{1300, 130, 13}, 0.5F, 1}}};

}  // namespace

float tBottomTracker::ExpectedDepth() const {
  float depth = lastDepth;
  if (!isSearching) {
    const float doubt = 1 - static_cast<float>(confidence) / tBottomCandidates::kFullConfidence;
    depth += std::min(doubt * lastDepth + (lastDepth < 5 ? 10 : 15), 500.0F);
  } else if (const int step = searchCountdown / kPingsOfSearchStep; step <= 2) {
    depth = kChannels[frequency].searchSteps[step];
  }
  return std::min(depth, kDeepest);
}

std::optional<int> tBottomTracker::BottomEcho() const {
  return isSearching ? std::nullopt : std::optional(bottomEcho);
}

void tBottomTracker::TakePing(const tEchoes& samples, const tDepthSpan& span) {
  std::shift_right(earlier.begin(), earlier.end(), 1);
  earlier.front() = ping.echoes;
  const float feetPerSample = span.lower / kSamples;
  if (feetPerSample != ping.feetPerSample) {
    for (tRow& row : earlier) {
      const tRow was = row;
      PlaceSamples(was, {0, ping.feetPerSample * kSamples}, row, {0, span.lower});
    }
    ping.feetPerSample = feetPerSample;
  }
  PlaceSamples(samples, span, ping.echoes, {0, span.lower});
}

void tBottomTracker::FindEdges(bool isPlayed) {
  auto& edges = ping.scores;
  edges.fill(0);
  if (isPlayed) {
    for (int i = 0; i < kSamples - 2; ++i) edges[i] = ping.echoes[i + 1] - ping.echoes[i];
    return;
  }
  const auto add = [&](const tRow& v) {
    for (int i = 0; i < kSamples - 6; ++i) {
      edges[i] += v[i + 3] + v[i + 4] + v[i + 5] - v[i] - v[i + 1] - v[i + 2];
    }
  };
  add(ping.echoes);
  std::ranges::for_each(earlier, add);
}

/** Deep echoes are fainter, and a bottom seldom jumps. */
void tBottomTracker::FavourKnownBottom() {
  constexpr int kReach = 250;
  auto& edges = ping.scores;
  const float perSample = ping.feetPerSample * 0.001F;
  for (int i = 0; i < kSamples; ++i) {
    edges[i] =
        static_cast<int>(static_cast<float>(edges[i]) * (1 + static_cast<float>(i) * perSample));
  }
  if (confidence <= kFirmConfidence) return;
  const int known = TruncateToInt32(lastDepth / ping.feetPerSample);
  for (int i = std::max(known - kReach, 0); i < std::min(known + kReach, kSamples - 1); ++i) {
    const int nearness = (confidence - kFirmConfidence) * (kReach - std::abs(known - i)) / 9;
    edges[i] = TruncateToInt32(edges[i] * (1 + nearness * 0.004));
  }
}

/** Turns the edges into scores: how far the echo rises from each sample on, times how strong it
 *  gets. The peak is the best from `first` on. */
void tBottomTracker::Score(int first) {
  constexpr int kLongestRise = 150;
  constexpr int kLeastRise = 2;
  constexpr int kLongestPause = 6;
  auto& values = ping.scores;
  ping.peak = ping.crest = std::min(first, kSamples - 1);
  for (int i = 0; i < kSamples - 1; ++i) {
    int rise = values[i], highest = rise, crest = i, pause = 0;
    for (int j = i + 1; j < std::min(i + kLongestRise, kSamples - 1); ++j) {
      rise += values[j];
      highest = std::max(highest, rise);
      if (ping.echoes[j] > ping.echoes[crest]) crest = j;
      pause = values[j] < kLeastRise ? pause + 1 : 0;
      if (rise < kLeastRise || pause == kLongestPause) break;
    }
    values[i] = ping.echoes[crest] * highest;
    if (i == first || (i > first && values[i] > values[ping.peak])) {
      ping.peak = i;
      ping.crest = crest;
    }
  }
  values.back() = 0;
}

float tBottomTracker::SurfaceEnd(float shallowest) const {
  const int end = std::min(kSamples, TruncateToInt32(lastDepth / ping.feetPerSample));
  for (int i = TruncateToInt32(shallowest / ping.feetPerSample); i < end; ++i) {
    if (ping.echoes[i] < 10 || (i > 100 && ping.scores[i] < 5000)) {
      return static_cast<float>(i) * ping.feetPerSample;
    }
  }
  return shallowest;
}

float tBottomTracker::BottomTop(float depth, int gainByte) {
  constexpr int kClearSamples = 4;
  constexpr int kLevelStep = 15;
  const int from = std::min(RoundToInt32(depth / ping.feetPerSample), kSamples - 1);
  const int highest = std::max(from - 900, 0);
  const auto clearWater = [&](int level) {
    for (int i = from, clear = 0; i > highest; --i) {
      clear = ping.echoes[i] < level ? clear + 1 : 0;
      if (clear == kClearSamples) return i;
    }
    return highest;
  };
  // In murky water more and more has to count as clear.
  int top = highest;
  for (int level = gainByte + kLevelStep; top == highest && level <= 255 + kLevelStep;
       level += kLevelStep) {
    top = clearWater(level);
  }

  std::shift_right(tops.begin(), tops.end(), 1);
  tops.front() = TruncateToInt32(10.0 * top * ping.feetPerSample);
  return static_cast<float>(std::accumulate(tops.begin(), tops.end(), 0)) / 10 / tops.size();
}

tBottomCandidates::tLimits tBottomTracker::Limits(float range) const {
  const tChannel& channel = kChannels[frequency];
  return {.surface = isSearching ? channel.ringingInSearch : channel.ringing,
          .newCandidate = channel.ringingInSearch,
          // A ping this long is too coarse for what a shorter one can see.
          .shallowest = range >= channel.searchSteps[0] ? channel.searchSteps[1] - 1 : 0,
          .deepest = isSearching ? channel.searchSteps[0] : kDeepest};
}

tBottom tBottomTracker::DetectBottom(const tEchoes& samples, const tDepthSpan& span, int gainByte,
                                     bool isPlayed) {
  if (!(span.lower > 0)) return {};
  if (isSearching && --searchCountdown < 1) searchCountdown = 3 * kPingsOfSearchStep;
  const tBottomCandidates::tLimits limits = Limits(span.lower);
  TakePing(samples, span);
  FindEdges(isPlayed);
  if (!isSearching) FavourKnownBottom();
  Score(TruncateToInt32(limits.surface / ping.feetPerSample));

  const tBottomCandidates::tBest best = candidates.Update(ping, limits, isSearching);
  confidence = best.confidence;
  const float depth = best.depth > 0 ? best.depth + kOffsetSamples * ping.feetPerSample : 0;
  tBottom bottom{.top = BottomTop(depth, gainByte), .surfaceEnd = SurfaceEnd(limits.surface)};
  bottomEcho = isSearching ? ping.PeakEcho() : (ping.PeakEcho() + 7 * bottomEcho) / 8;

  if (!isSearching && confidence <= kLostConfidence) {
    isSearching = true;
    searchCountdown = 4 * kPingsOfSearchStep;
  }
  bottom.isFound = !isSearching;
  if (confidence >= kFoundConfidence) {
    isSearching = false;
    lastDepth = depth;
  }
  bottom.depth = lastDepth;
  return bottom;
}

void tBottomTracker::ShowScores(tEchoes& samples, const tDepthSpan& span) const {
  constexpr int kMarkSamples = 10;
  int shift = 0;
  for (const int best = std::ranges::max(ping.scores); best >> shift > 255;) ++shift;
  tRow shown;
  std::ranges::transform(ping.scores, shown.begin(), [&](int score) {
    return static_cast<std::uint8_t>(std::max(score, 0) >> shift);
  });
  PlaceSamples(shown, {0, span.lower}, samples, span);
  const int mark = RoundToInt32((lastDepth - span.upper) / span.Height() * kPingSamples);
  for (int i = std::max(mark, 0); i < std::min(mark + kMarkSamples, kPingSamples); ++i) {
    samples[i] = 255;
  }
}
