#include "sonar/engine/echo_filter.h"

#include <algorithm>
#include <utility>

#include "core/geo/rounding.h"

namespace {

struct tClarity {
  int quietRun;       // samples below the threshold that end the clutter
  double firstShare;  // of the usual echo that is taken away, at the surface
  double lastShare;   // and where the clutter ends
  int constant;       // taken away besides
};
constexpr tClarity kLevels[] = {{20, 0, 0.8, 1}, {40, 0.4, 0.9, 7}, {60, 0.7, 1, 14}};

constexpr int kRinging = 4;  // samples of the transducer's own, which mark the surface
constexpr int kSilence = 8;  // half a step: the mean is rounded

int ClutterEnd(const tEchoes& samples, int count, int threshold, int quietRun) {
  int quiet = 0;
  for (int i = 0; i < count; ++i) {
    quiet = samples[i] < threshold ? quiet + 1 : 0;
    if (quiet == quietRun) return i - quietRun;
  }
  return count;
}

}  // namespace

void tPersistence::Apply(std::span<std::uint8_t> samples, int parts) {
  if (parts > 0 && history.size() == samples.size()) {
    for (std::size_t i = 0; i < samples.size(); ++i) {
      samples[i] =
          static_cast<std::uint8_t>(history[i] * parts / (parts + 1) + samples[i] / (parts + 1));
    }
  }
  history.assign(samples.begin(), samples.end());
}

void tSurfaceFilter::Apply(tEchoes& samples, int level, int threshold, int bottom,
                           bool beginsAtSurface) {
  if (level == 0) return Forget();
  const tClarity& clarity = kLevels[level - 1];
  const int count = bottom < 2 || bottom > kPingSamples ? kPingSamples : bottom;
  const int clutter = ClutterEnd(samples, count, threshold, clarity.quietRun);
  if (std::exchange(isFresh, false)) {
    std::ranges::transform(samples, usual.begin(), [](int echo) { return 16 * echo + kSilence; });
    extent.Reset(clutter);
  } else {
    extent.Add(clutter);
  }

  const auto learn = [&](int i) { usual[i] += samples[i] - (usual[i] >> 4); };
  const auto clean = [&](int i, double share, int constant) {
    learn(i);
    const int left = samples[i] - RoundToInt32((usual[i] >> 4) * std::max(share, 0.0)) - constant;
    samples[i] = static_cast<std::uint8_t>(std::max(left, 0));
  };

  const int end = std::min(extent.Average(), kPingSamples);
  double share = clarity.firstShare;
  int i = beginsAtSurface ? kRinging : 0;
  for (; i < end; ++i, share += (clarity.lastShare - clarity.firstShare) / end) {
    clean(i, share, clarity.constant);
  }
  // Below the clutter the filter fades out, so that it leaves no edge.
  for (int eighths = 8 * clarity.constant; i < kPingSamples && eighths > 0; ++i) {
    clean(i, share, eighths >> 3);
    if (share > 0) {
      share -= 0.02;
    } else {
      --eighths;
    }
  }
  for (; i < count; ++i) learn(i);
  std::fill(usual.begin() + i, usual.end(), kSilence);
}
