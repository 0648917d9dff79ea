#include "sonar/chart/colour_map.h"

#include <algorithm>

#include "core/geo/rounding.h"
#include "graphics/display.h"

namespace {

struct tEntries {
  int lowest, highest;
};
constexpr tEntries kAllEntries{kSonarColours, kFillSlotColour - 1};
constexpr tEntries kEntriesOfRegion[] = {{188, 203}, {220, 252}, {204, 219}};

/** An automatic gain that wavers by no more changes no colour. */
constexpr int kThresholdSlack = 5;

/** The lower half of the scale stretches them more and more, until all echoes look faint. */
int StepsOf(int grayline) {
  const int steps = std::max(256 - grayline * 256 / tSonarGrayline::kHighest, 1);
  return steps <= 128 ? steps : steps + RoundToInt32((4 * steps - 512) * steps / 128.0);
}

/** A white ground would dazzle, and the figures could not be read on it. On a black one the darkest
 *  echoes need some light of their own. */
void TurnToNight(tSonarPalette& palette) {
  constexpr int kFaintest = 80;
  if (palette.backgroundIndex != kWhite) return;
  palette.backgroundIndex = kBlack;
  if (palette.lineIndex == kBlack) palette.lineIndex = kLightGray;
  for (tRgb& colour : palette.colours) {
    const int lacking = std::max(0, kFaintest - std::max({colour.red, colour.green, colour.blue}));
    for (std::uint8_t* part : {&colour.red, &colour.green, &colour.blue}) *part += lacking;
  }
}

}  // namespace

tSonarColourMap::tSonarColourMap(tChartMode mode, int grayline) : steps(StepsOf(grayline)) {
  tSonarPalettes palettes = PalettesOf(mode);
  for (std::size_t region = 0; region < regions.size(); ++region) {
    tSonarPalette& palette = palettes.regions[region];
    if (tDisplay::IsNight()) TurnToNight(palette);
    const auto [lowest, highest] = HasRegions(mode) ? kEntriesOfRegion[region] : kAllEntries;
    regions[region] = {
        lowest, highest, palette.lineWidth, palette.lineIndex, palette.backgroundIndex, {}};
    const int parts = highest - lowest + (HasRegions(mode) ? 1 : 0);
    for (int i = 0; i <= highest - lowest; ++i) {
      entries[lowest - kSonarColours + i] = palette.colours[i * 255 / parts];
    }
  }
}

void tSonarColourMap::Install() const {
  for (std::size_t i = 0; i < entries.size(); ++i) {
    const auto index = static_cast<std::uint8_t>(kSonarColours + i);
    if (tDisplay::PaletteRgb(index) != entries[i]) tDisplay::SetPaletteEntry(index, entries[i]);
  }
}

int tSonarColourMap::IndexOf(tRegion region, int excess) const {
  const tRegionColours& colours = regions[region];
  const int count = colours.highest - colours.lowest + 1;
  return std::clamp(colours.lowest + excess * count / steps, colours.lowest, colours.highest);
}

void tSonarColourMap::BuildRamps(int threshold) {
  rampThreshold = threshold;
  for (const tRegion region : {kSurfaceRegion, kWaterRegion, kBottomRegion}) {
    for (int echo = 0; echo < 256; ++echo) {
      regions[region].ramp[echo] = static_cast<std::uint8_t>(IndexOf(region, echo - threshold));
    }
  }
}

void tSonarColourMap::Paint(std::span<const std::uint8_t> samples, const tColumnLook& look,
                            std::span<std::uint8_t> indexes) {
  if (!rampThreshold || std::abs(look.threshold - *rampThreshold) > kThresholdSlack) {
    BuildRamps(look.threshold);
  }
  const auto count = static_cast<int>(samples.size());
  const int bottom = look.bottom > 0 ? std::min(look.bottom, count) : count;
  const int ends[] = {std::clamp(look.surfaceEnd, 0, bottom), bottom, count};
  const int width = regions[ends[0] > 0 ? kSurfaceRegion : kWaterRegion].lineWidth;
  const int line = width > 0 ? std::max(RoundToInt32(width * look.pixelsPerSample), 2) : 0;

  int i = look.blanksWater ? bottom : 0;
  std::fill_n(indexes.begin(), i, Background());
  int lineLeft = look.beginsAtTop || look.blanksWater ? line : 0;
  for (std::size_t region = 0; region < regions.size(); ++region) {
    const tRegionColours& colours = regions[region];
    for (; i < ends[region]; ++i) {
      const bool isEcho = samples[i] >= look.threshold;
      const int index = !isEcho        ? colours.backgroundIndex
                        : lineLeft > 0 ? colours.lineIndex
                                       : colours.ramp[samples[i]];
      indexes[i] = static_cast<std::uint8_t>(index);
      lineLeft = isEcho ? lineLeft - 1 : line;
    }
  }
}
