#pragma once

#include <array>
#include <cstdint>
#include <span>

/** The strength of the echoes of one ping, from the upper to the lower limit of the range. */
constexpr int kPingSamples = 2400;
using tEchoes = std::array<std::uint8_t, kPingSamples>;

/** Feet below the transducer, from the first sample to the end of the last. */
struct tDepthSpan {
  float upper = 0;
  float lower = 0;

  float Height() const { return lower - upper; }
  bool operator==(const tDepthSpan&) const = default;
};

/** Stretches samples by repeating them, or shrinks them to the strongest of each group, so that no
 *  echo is lost. Nothing when either is empty. */
void ResampleColumn(std::span<const std::uint8_t> from, std::span<std::uint8_t> to);

/** Echoes of one span of depths as a ping over another would have them. Where they say nothing, all
 *  is quiet. */
void PlaceSamples(std::span<const std::uint8_t> from, const tDepthSpan& fromSpan,
                  std::span<std::uint8_t> to, const tDepthSpan& toSpan);

// ---- The user sets a sensitivity in percent; echoes below its gain byte are left out. The last
// 30 % take one step of the byte each, since there every step shows.

constexpr int kLowestGainByte = 2;
constexpr int kHighestGainByte = 245;

constexpr int SonarPercentFromGainByte(int byte) {
  if (byte < kLowestGainByte + 30) return kLowestGainByte - byte + 100;
  return (kLowestGainByte - byte + 30) * 70 / (kHighestGainByte - kLowestGainByte - 30) + 70;
}

constexpr int SonarGainByteFromPercent(int percent) {
  if (percent > 70) return kLowestGainByte - percent + 100;
  return (kHighestGainByte - kLowestGainByte - 30) * (70 - percent) / 70 + kLowestGainByte + 30;
}

/** No lower than the floor that keeps the bottom in sight, and within 0 to 100. */
constexpr int SensitivityAbove(int floor, int percent) {
  const int least = floor > 0 ? floor : 0;
  const int raised = percent < least ? least : percent;
  return raised > 100 ? 100 : raised;
}
