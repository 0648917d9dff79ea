#pragma once

#include <span>

#include "graphics/pixel.h"
#include "sonar/sonar_settings.h"

/** The colours of echoes, from the faintest to the strongest. */
struct tSonarPalette {
  /** Samples at the upper edge of each echo that are drawn as a line. Negative: no palette. */
  int lineWidth = -1;
  int lineIndex = 0;  // of the screen's palette
  int backgroundIndex = 0;
  std::array<tRgb, 256> colours{};

  /** A colour that the palette passes through. */
  struct tStop {
    int position;
    tRgb colour;
  };
  /** Runs evenly from each stop to the next. Those out of order or out of range are passed over;
   *  before the first and behind the last the colour stays. */
  void Interpolate(std::span<const tStop> stops);

  bool IsDefined() const { return lineWidth >= 0; }
  bool operator==(const tSonarPalette&) const = default;
  void Fields(auto& record) {
    record.Int16(lineWidth).UInt8(lineIndex, backgroundIndex);
    for (tRgb& colour : colours) record.UInt8(colour.red, colour.green, colour.blue);
  }
};

/** The parts of a ping, which may have colours of their own. */
enum tRegion : int { kSurfaceRegion = 0, kWaterRegion = 1, kBottomRegion = 2 };

struct tSonarPalettes {
  std::array<tSonarPalette, 3> regions;

  void Fields(auto& record) { record.Part(regions[0], regions[1], regions[2]); }
};

/** The user's own, from a file (palette_file.h). */
inline constexpr tSettingsRecord<tSonarPalette> kUserPalette{.number = 73,
                                                             .onSave = TellOwner<tSonarPalette>};
inline constexpr tSettingsRecord<tSonarPalettes> kUserPalettes{.number = 74,
                                                               .onSave = TellOwner<tSonarPalettes>};

constexpr bool HasRegions(tChartMode mode) {
  return mode == tChartMode::BottomTracking || mode == tChartMode::UserRegions;
}

/** Three times the same for a mode without regions. While the user has none of his own, the like
 *  of the built-in ones stands in. */
tSonarPalettes PalettesOf(tChartMode mode);
