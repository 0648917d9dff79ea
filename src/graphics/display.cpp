#include "graphics/display.h"

#include <algorithm>
#include <array>
#include <optional>

#include "graphics/look.h"
#include "graphics/map_colours.h"
#include "kernel/host/lcd.h"

namespace {

struct tEntry {
  tRgb day;
  tRgb night;
};

// Red stays, green and above all blue go: what eyes used to the dark bear best. What is blue or
// green and nothing else keeps some light, or marks of these colours would drown in the dark ground.
constexpr tRgb Dimmed(tRgb c) {
  const int blue = std::max(0, c.blue - std::max(c.red, c.green));
  const int green = std::max(0, c.green - std::max(c.red, c.blue));
  return {static_cast<std::uint8_t>((c.red * 20 + blue * 9 + green * 4) / 32),
          static_cast<std::uint8_t>((c.green * 12 + blue * 7 + green * 4) / 32),
          static_cast<std::uint8_t>((c.blue * 8 + blue * 12) / 32)};
}

/** Five reds by five greens by four blues. */
constexpr tRgb SpreadColour(int entry) {
  const int n = entry - kColourSpread;
  return {static_cast<std::uint8_t>(n / 20 * 255 / 4),
          static_cast<std::uint8_t>(n / 4 % 5 * 255 / 4), static_cast<std::uint8_t>(n % 4 * 85)};
}

struct tPalette {
  std::array<tEntry, 256> entries{};
  std::array<tEntry, 256> start{};  // the entries before map pictures took some over
  std::array<tPixel, 256> pixels{};
  std::array<tLook, kLogicalColours> looks{};
  std::optional<tColourScheme> userScheme;
  std::array<tPixel, kLogicalColours> logicalPixels{};
  tDisplayMode mode = kDayMode;
  unsigned changes = 1;
  unsigned lookChanges = 1;
  bool plain = true;

  tPalette() {
    int used = 0;
    for (const auto& row : PaletteStart()) {
      const tRgb day = RgbOf(row.day);
      start[used++] = {day, row.night == kDimmed ? Dimmed(day) : RgbOf(row.night)};
    }
    for (const auto& row : kMapLooks) start[row.entry] = {RgbOf(row.day), RgbOf(row.night)};
    for (int i = kColourSpread; i < kRadarColours; ++i) {
      start[i] = {SpreadColour(i), Dimmed(SpreadColour(i))};
    }
    looks.fill(*std::ranges::find(Looks(), kColourWindow, &tLook::logicalColour));
    for (const auto& look : Looks()) looks[look.logicalColour] = look;
    entries = start;
    Rebuild();
    OnLcdLevelChange(tDisplay::RebuildPaletteMap);
  }

  tPixel Pixel(const tEntry& entry) const {
    tRgb c = mode == kNightMode ? entry.night : entry.day;
    ApplyLcdContrastRgb(c.red, c.green, c.blue);
    return PackRgb(c);
  }
  tPixel Pixel(const std::array<tEntry, 256>& from, int index) const {
    return index >= kFillSlotColour ? static_cast<tPixel>(index) : Pixel(from[index]);
  }

  tPixel LogicalPixel(int colour) const {
    if (mode == kUserMode && userScheme) return Pixel(start, (*userScheme)[colour]);
    if (colour == kColourNone) return kNoColour;
    const tLook& look = looks[colour];
    const tRgb day = RgbOf(mode == kHighContrastMode ? look.highContrast : look.day);
    return Pixel({day, RgbOf(look.night)});
  }

  void Rebuild() {
    for (int i = 0; i < 256; ++i) pixels[i] = Pixel(entries, i);
    for (int i = 0; i < kLogicalColours; ++i) logicalPixels[i] = LogicalPixel(i);
    // Contrast and night both move this one.
    constexpr tRgb kProbe{64, 64, 64};
    plain = Pixel({kProbe, Dimmed(kProbe)}) == PackRgb(kProbe);
    ++changes;
    ++lookChanges;
  }
};

tPalette& Palette() {
  static tPalette palette;
  return palette;
}

}  // namespace

void tDisplay::SetPaletteEntry(std::uint8_t index, tRgb colour) {
  auto& p = Palette();
  p.entries[index] = {colour, Dimmed(colour)};
  p.pixels[index] = p.Pixel(p.entries, index);
  ++p.changes;
}

tRgb tDisplay::PaletteRgb(std::uint8_t index) { return Palette().entries[index].day; }
tPixel tDisplay::PalettePixel(std::uint8_t index) { return Palette().pixels[index]; }
const tPixel* tDisplay::PalettePixels() { return Palette().pixels.data(); }

tPixel tDisplay::Shown(tRgb colour) { return Palette().Pixel({colour, Dimmed(colour)}); }

tPixel tDisplay::LogicalPixel(int logicalColour) {
  return logicalColour >= 0 && logicalColour < kLogicalColours
             ? Palette().logicalPixels[logicalColour]
             : kTransparentPixel;
}

tDisplayMode tDisplay::Mode() { return Palette().mode; }

void tDisplay::SetMode(tDisplayMode mode) {
  if (mode < kDayMode || mode > kUserMode) mode = kDayMode;
  if (mode == Palette().mode) return;
  Palette().mode = mode;
  Palette().Rebuild();
}

void tDisplay::SetUserScheme(const tColourScheme& scheme) {
  Palette().userScheme = scheme;
  Palette().Rebuild();
}

void tDisplay::RebuildPaletteMap() { Palette().Rebuild(); }

unsigned tDisplay::Changes() { return Palette().changes; }
unsigned tDisplay::LookChanges() { return Palette().lookChanges; }
bool tDisplay::ShowsPlainColours() { return Palette().plain; }
