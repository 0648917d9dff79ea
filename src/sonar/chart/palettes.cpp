#include "sonar/chart/palettes.h"

#include <algorithm>

#include "graphics/colours.h"

namespace {

struct tBuiltIn {
  int lineWidth;
  int lineIndex;
  int backgroundIndex;
  tRgb colours[5];  // at even distances
};

// clang-format off
/** By tChartMode. */
constexpr tBuiltIn kPlain[] = {
    {8, kBlack, kWhite, {{0, 0, 0}, {65, 65, 65}, {93, 93, 93}, {122, 121, 121}, {191, 191, 191}}},
    {8, kWhite, kBlack, {{255, 255, 255}, {191, 191, 191}, {127, 127, 127}, {63, 63, 63}, {0, 0, 0}}},
    {0, kBlue,  kBlue,  {{0, 0, 128}, {180, 0, 37}, {232, 80, 0}, {72, 235, 0}, {255, 255, 20}}},
    {8, kBlack, kWhite, {{0, 0, 0}, {0, 0, 157}, {159, 0, 99}, {255, 56, 0}, {255, 255, 0}}},
    {0, kGreen, kBlack, {{15, 15, 15}, {6, 85, 5}, {0, 180, 0}, {39, 255, 0}, {128, 255, 0}}},
    {1, kBlack, kWhite, {{0, 0, 0}, {0, 0, 255}, {0, 255, 0}, {255, 255, 0}, {255, 0, 0}}},
};
/** By tRegion. */
constexpr tBuiltIn kBottomTracking[] = {
    {8, kBlack, kWhite, {{0, 0, 255}, {192, 0, 63}, {255, 176, 0}, {255, 255, 106}, {255, 255, 255}}},
    {8, kBlack, kWhite, {{0, 0, 255}, {192, 0, 63}, {255, 176, 0}, {112, 255, 0}, {0, 128, 0}}},
    {0, kBlack, kBlack, {{0, 0, 0}, {72, 6, 0}, {117, 38, 0}, {162, 71, 0}, {206, 103, 0}}},
};
// clang-format on

tSonarPalette Made(const tBuiltIn& row) {
  std::array<tSonarPalette::tStop, std::size(tBuiltIn().colours)> stops;
  for (int i = 0; i < std::ssize(stops); ++i) stops[i] = {std::min(64 * i, 255), row.colours[i]};
  tSonarPalette palette{row.lineWidth, row.lineIndex, row.backgroundIndex};
  palette.Interpolate(stops);
  return palette;
}

}  // namespace

void tSonarPalette::Interpolate(std::span<const tStop> stops) {
  const tStop* from = nullptr;
  for (const tStop& to : stops) {
    if (to.position < (from ? from->position : 0) || to.position >= std::ssize(colours)) continue;
    std::fill(colours.begin() + (from ? to.position : 0), colours.end(), to.colour);
    for (int i = from ? from->position : to.position; i < to.position; ++i) {
      const auto mixed = [&](std::uint8_t tRgb::*part) {
        const int sum =
            to.colour.*part * (i - from->position) + from->colour.*part * (to.position - i);
        return static_cast<std::uint8_t>(sum / (to.position - from->position));
      };
      colours[i] = {mixed(&tRgb::red), mixed(&tRgb::green), mixed(&tRgb::blue)};
    }
    from = &to;
  }
}

tSonarPalettes PalettesOf(tChartMode mode) {
  if (mode == tChartMode::UserRegions) {
    const tSonarPalettes own = kUserPalettes.Load();
    return own.regions[0].IsDefined() ? own : PalettesOf(tChartMode::BottomTracking);
  }
  if (mode == tChartMode::BottomTracking) {
    return {{Made(kBottomTracking[0]), Made(kBottomTracking[1]), Made(kBottomTracking[2])}};
  }
  const tSonarPalette one =
      mode == tChartMode::User ? kUserPalette.Load() : Made(kPlain[static_cast<int>(mode)]);
  return one.IsDefined() ? tSonarPalettes{{one, one, one}}
                         : PalettesOf(tChartMode::WhiteBackground);
}
