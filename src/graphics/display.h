#pragma once

#include "graphics/colours.h"
#include "graphics/pixel.h"

/** The display modes, as the screen options store them. */
enum tDisplayMode : int { kDayMode = 0, kHighContrastMode = 1, kNightMode = 2, kUserMode = 3 };

/** How colours get onto the screen: the palette of 256 entries, worked out for the display mode and
 *  the contrast. What is drawn keeps its colour; a change shows in what is drawn next.
 *
 *  One palette serves all drawing. Entries 22 to 187 may be taken over for a time by map pictures;
 *  logical colours keep their look then. */
class tDisplay {
 public:
  /** Gives an entry another colour. It passes through the display mode and the contrast. */
  static void SetPaletteEntry(std::uint8_t index, tRgb colour);
  /** The colour that the entry was given. */
  static tRgb PaletteRgb(std::uint8_t index);
  /** The entry as it is drawn. */
  static tPixel PalettePixel(std::uint8_t index);
  /** All 256 of them, for loops that turn indexes into pixels. */
  static const tPixel* PalettePixels();

  /** A colour as the screen shows it now: dimmed and without its blue in night mode. */
  static tPixel Shown(tRgb colour);

  static tPixel LogicalPixel(int logicalColour);

  static tDisplayMode Mode();
  static bool IsNight() { return Mode() == kNightMode; }
  static void SetMode(tDisplayMode mode);
  static void SetUserScheme(const tColourScheme& scheme);

  /** Works out all pixels again after a change of the contrast. */
  static void RebuildPaletteMap();
  /** Counts all changes: palette entries, mode and contrast. */
  static unsigned Changes();
  /** Counts the changes of mode and contrast only. */
  static unsigned LookChanges();
  /** True while colours are shown as they were given. */
  static bool ShowsPlainColours();
};

/** RGB555 of a colour; `adjusted` passes it through the display mode and the contrast. */
inline tPixel MakeRgb555(int red, int green, int blue, bool adjusted = false) {
  const tRgb colour{static_cast<std::uint8_t>(red), static_cast<std::uint8_t>(green),
                    static_cast<std::uint8_t>(blue)};
  return adjusted ? tDisplay::Shown(colour) : PackRgb(colour);
}
