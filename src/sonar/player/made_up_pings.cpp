#include "sonar/player/made_up_pings.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/geo/integer_maths.h"
#include "core/geo/rounding.h"

namespace {

constexpr int kSamples = 960;
constexpr float kFeet = 64;
constexpr float kSurfaceEnd = 6.8F;

/** From its first ping on the bottom lies at: middle + swing * sin(ping / pings + phase). */
struct tStretch {
  int firstPing;
  double middle, swing, pings, phase;
};
constexpr tStretch kBottom[] = {
    {0, 525, -300, 64, 1.57},  {200, 815, 10, 16, 1.57}, {250, 790, -15, 16, 1.57},
    {300, 676, 100, 16, 1.57}, {355, 554, 25, 16, 4.3},  {410, 533, 4, 16, 4.3},
    {450, 381, 156, 42, 3.3},
};

struct tTarget {
  int pingsBefore, pingsAfter, centrePing, extent, strength, depth;
};
constexpr tTarget kTargets[] = {
    {8, 7, 560, 60, 150, 215},   {8, 8, 550, 50, 135, 225},   {10, 8, 547, 65, 155, 250},
    {14, 10, 540, 40, 145, 260}, {30, 25, 200, 20, 180, 605}, {25, 15, 300, 17, 150, 600},
    {30, 20, 320, 25, 150, 610}, {33, 20, 180, 20, 90, 730},  {28, 24, 220, 15, 70, 780},
    {40, 25, 210, 20, 120, 720}, {8, 6, 350, 10, 150, 180},   {9, 8, 380, 20, 160, 100},
    {7, 7, 390, 18, 130, 150},   {10, 9, 80, 20, 110, 190},   {8, 8, 100, 20, 80, 150},
    {8, 7, 90, 25, 70, 240},     {13, 12, 110, 25, 140, 280}, {12, 10, 70, 25, 150, 220},
    {6, 5, 382, 20, 110, 183},   {15, 14, 370, 40, 150, 500}, {20, 14, 360, 30, 120, 520},
    {25, 18, 358, 35, 130, 540}, {22, 15, 368, 28, 110, 550},
};

int BottomAt(int ping) {
  const tStretch& stretch =
      *(std::ranges::upper_bound(kBottom, ping, {}, &tStretch::firstPing) - 1);
  return RoundToInt32(stretch.middle +
                      stretch.swing * std::sin(ping / stretch.pings + stretch.phase));
}

}  // namespace

void tMadeUpPings::Set(int sample, int echo) {
  if (sample < kSamples) column[sample] = static_cast<std::uint8_t>(std::clamp(echo, 0, 255));
}

void tMadeUpPings::DrawSurface() {
  for (int i = 0, echo = 253; echo > 0; ++i, echo -= 2) Set(i, echo - Chance(120));
}

void tMadeUpPings::DrawLayer() {
  for (int i = -75; i <= 75; ++i) Set(625 + i, 76 - Chance(70) - std::abs(i));
}

/** The strength counts in sixty-fourths. */
void tMadeUpPings::DrawArch(int first, int last, int strength, bool isSmooth) {
  if (first >= last) return;
  const int fading = strength / (last - first);
  for (int i = first; i <= last; ++i) {
    strength = std::max(strength, 64);
    Set(i, (strength - Chance(isSmooth ? 2048 : strength / 2 + 2048)) / 64);
    strength -= fading;
  }
}

void tMadeUpPings::DrawTargets() {
  constexpr int kOne = 32768;
  for (const tTarget& target : kTargets) {
    const int away = target.centrePing - ping;
    const int side = away > 0 ? target.pingsBefore : target.pingsAfter;
    if (std::abs(away) >= side) continue;
    const int aside = (20 - target.depth / 65) * away;
    const int first = TruncateToInt32(std::hypot(target.depth, 1.1 * aside));
    const int end = TruncateToInt32(std::hypot(target.depth + target.extent, aside));
    if (end <= first) continue;
    int strength = target.strength * ((side - std::abs(away)) * kOne / side);
    const int fading = strength / (end - first);
    for (int i = first; strength > 0 && i < kSamples; ++i, strength -= fading) {
      Set(i, strength / kOne);
    }
  }
}

void tMadeUpPings::DrawBottom(int first) {
  int strength = 32640 - 16 * first;  // in 128ths
  int fading = (kSamples - Chance(30) - first) / 4 + 1;
  bool isSoft = false, isFaint = false;
  for (int i = first; strength > 0 && i < kSamples - 1; ++i) {
    const int echo = std::max(Chance(30) + strength / 128 - 15, 0);
    Set(i, std::max<int>(column[i], echo));
    if (2 * i < kSamples - 1) {  // once more, by way of the surface
      const int second = echo / 2 - Chance(30);
      Set(2 * i, second);
      Set(2 * i + 1, second);
    }
    if (echo < 70 && !std::exchange(isSoft, true)) fading /= 2;
    if (echo < 20 && !std::exchange(isFaint, true)) fading /= 4;
    strength -= std::max(fading, 1);
  }
}

tLoggedPing tMadeUpPings::Next() {
  ping = (ping + 1) % kPings;
  const auto isIn = [&](int first, int last) { return ping >= first && ping <= last; };
  const auto wave = [&](int middle, int swing, double pings, double phase = 0) {
    return TruncateToInt32(middle + swing * std::sin(ping / pings + phase));
  };

  column.assign(kSamples, 0);
  DrawSurface();
  if (hasLayer && isIn(101, 399)) DrawLayer();
  if (isIn(246, 312)) {
    const int top = ping <= 264   ? wave(330, -120, 8)
                    : ping <= 274 ? wave(200, 10, 8)
                                  : wave(323, 120, 16);
    DrawArch(top, 410, 9600 - 256 * std::abs(279 - ping), false);
  }
  if (isIn(346, 379)) {
    DrawArch(wave(260, -120, 8), 673 - ping, 9600 - 576 * std::abs(364 - ping), false);
  }
  DrawTargets();
  if (isIn(371, 432)) {
    DrawArch(wave(520, -120, 16, 1.5), 600, 14080 - 192 * std::abs(395 - ping), true);
  }
  const int bottom = BottomAt(ping);
  DrawBottom(bottom);

  return {{.span = {0, kFeet},
           .depth = {static_cast<float>(bottom) * kFeet / kSamples, true},
           .celsius = {10 + static_cast<float>(CosDeg16(ping / 2)) / 65536 / 10},
           .surfaceEnd = kSurfaceEnd},
          column};
}
