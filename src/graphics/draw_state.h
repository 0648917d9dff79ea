#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "core/ref.h"
#include "graphics/colours.h"
#include "graphics/parity_mask.h"
#include "graphics/pixmap.h"
#include "graphics/raster.h"
#include "graphics/screen_texts.h"
#include "graphics/styles.h"

/** What a colour slot was given, so that it can be worked out anew when the colour scheme or the
 *  palette changes: what rests on a logical colour follows day and night by itself. */
struct tSlotColour {
  std::uint8_t index = kNoColour;  // palette index
  std::int8_t logical = -1;        // logical colour, or -1 when the index was given
  tPixel pixel = kTransparentPixel;
};

/** Bits of lines and arcs, lowest first. They run on from one segment to the next. */
struct tLinePattern {
  std::uint32_t bits = 0xFFFFFFFF;
  int length = 32;
  int phase = 0;         // steps of thin lines
  double travelled = 0;  // length of wide, dotted and ticked ones since the pattern's begin
};

/** What drawing depends on besides the pixels, and what PushState keeps. */
struct tDrawSettings {
  tRect clip;
  int font = 12;
  tLinePattern pattern;
  std::array<tSlotColour, kSlots> slots;
};

/** A drawing surface: its pixels and the state in which the last canvas left it. Made by
 *  tGraphics::CreateSurface and handed around in a tSharedHandle; several canvases may draw on it
 * in turn, and each sets what it uses. */
class tDrawState : public tSharedObject {
 public:
  explicit tDrawState(tPixmap picture);

  /** The surface behind a handle; null for an empty one. */
  static tDrawState* Of(const tSharedHandle& surface) {
    return static_cast<tDrawState*>(surface.Object().Get());
  }

  /** May be written directly, between drawing calls. */
  tPixmap pixmap;
  tSurfaceTexts texts;

  /** The colour of a slot as the scheme and the palette are now. */
  tPixel Colour(int slot) {
    if (paletteSeen != PaletteChanges()) RefreshColours();
    return settings.slots[slot].pixel;
  }
  /** A palette index, or a logical colour when that is not -1. */
  void SetSlot(int slot, int index, int logical = -1);
  void RestColours();
  void RefreshColours();
  /** Its pixels within the clip rectangle. */
  tRaster Raster() const {
    return {pixmap.pixels, pixmap.stride,
            settings.clip.And({0, 0, pixmap.width - 1, pixmap.height - 1})};
  }

  tDrawSettings settings;
  std::vector<tDrawSettings> saved;
  int iconSet = 0;
  int patternIcon = 0;
  int lineScale = 1;
  int lineExtent = 0;

  tParityMask polygon;
  bool polygonPatterned = false;
  /** The contour being drawn: its first point and its last. */
  std::optional<std::pair<int, int>> contourStart;
  std::pair<int, int> contourEnd;

 private:
  static unsigned PaletteChanges();
  unsigned paletteSeen = 0;
};
