#pragma once

#include <optional>

#include "graphics/colours.h"
#include "sonar/chart/palettes.h"

/** How the samples of a column are to be seen. */
struct tColumnLook {
  int threshold = 0;  // fainter samples are background
  /** The first samples of the water and of the bottom; both 0 when all is water. */
  int surfaceEnd = 0;
  int bottom = 0;
  bool blanksWater = false;  // fish symbols stand for what is in it
  bool beginsAtTop = true;   // so that an echo in the first sample has its upper edge there
  double pixelsPerSample = 1;
};

/** Gives echoes their colours, as entries of the screen's palette. All maps share the same 65
 *  entries: Install() comes before drawing with one. */
class tSonarColourMap {
 public:
  /** `grayline` as in tSonarGrayline. It is made for the display mode as it is now. */
  explicit tSonarColourMap(tChartMode mode = tChartMode::Grayscale, int grayline = 35);

  void Install() const;

  /** One palette index for each sample. */
  void Paint(std::span<const std::uint8_t> samples, const tColumnLook& look,
             std::span<std::uint8_t> indexes);
  /** Of an echo so far above the threshold. */
  int IndexOf(tRegion region, int excess) const;
  int Background(tRegion region = kWaterRegion) const { return regions[region].backgroundIndex; }

 private:
  struct tRegionColours {
    int lowest, highest;  // palette indexes
    int lineWidth, lineIndex, backgroundIndex;
    std::array<std::uint8_t, 256> ramp;  // by echo
  };

  void BuildRamps(int threshold);

  std::array<tRgb, kFillSlotColour - kSonarColours> entries;
  std::array<tRegionColours, 3> regions;
  int steps;  // of an echo's strength, over which a ramp runs through its colours
  std::optional<int> rampThreshold;
};
