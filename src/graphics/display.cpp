#include "graphics/display.h"

#include <algorithm>
#include <array>

#include "graphics/look.h"
#include "kernel/host/lcd.h"

namespace {

constexpr int kFirstLookEntry = 32;
constexpr int kLastLookEntry = kRadarColours - 1;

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

struct tPalette {
  std::array<tEntry, 256> entries{};
  std::array<tEntry, 256> start{};  // the entries before map pictures took some over
  std::array<tPixel, 256> pixels{};
  std::array<tColourScheme, 4> schemes{};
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
    used = kFirstLookEntry;
    // Equal colours share an entry, so that three modes fit below the radar's.
    const auto entryOf = [&](std::uint32_t hex) {
      const tRgb colour = RgbOf(hex);
      for (int i = kFirstLookEntry; i < used; ++i) {
        if (PackRgb(start[i].day) == PackRgb(colour)) return i;
      }
      if (used > kLastLookEntry) return kLastLookEntry;
      start[used] = {colour, colour};
      return used++;
    };
    for (const auto& look : Looks()) {
      schemes[kDayMode][look.logicalColour] = entryOf(look.day);
      schemes[kHighContrastMode][look.logicalColour] = entryOf(look.highContrast);
      schemes[kNightMode][look.logicalColour] = entryOf(look.night);
    }
    for (auto& scheme : schemes) {
      for (auto& index : scheme) {
        if (index == 0) index = scheme[kColourWindow];
      }
      scheme[kColourNone] = kNoColour;
    }
    schemes[kUserMode] = schemes[kDayMode];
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

  void Rebuild() {
    for (int i = 0; i < 256; ++i) pixels[i] = Pixel(entries, i);
    for (int i = 0; i < kLogicalColours; ++i) logicalPixels[i] = Pixel(start, schemes[mode][i]);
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

std::uint8_t tDisplay::LogicalIndex(int logicalColour) {
  const auto& p = Palette();
  return logicalColour >= 0 && logicalColour < kLogicalColours ? p.schemes[p.mode][logicalColour]
                                                               : kNoColour;
}

tDisplayMode tDisplay::Mode() { return Palette().mode; }

void tDisplay::SetMode(tDisplayMode mode) {
  if (mode < kDayMode || mode > kUserMode) mode = kDayMode;
  if (mode == Palette().mode) return;
  Palette().mode = mode;
  Palette().Rebuild();
}

void tDisplay::SetUserScheme(const tColourScheme& scheme) {
  Palette().schemes[kUserMode] = scheme;
  Palette().Rebuild();
}

void tDisplay::RebuildPaletteMap() { Palette().Rebuild(); }

unsigned tDisplay::Changes() { return Palette().changes; }
unsigned tDisplay::LookChanges() { return Palette().lookChanges; }
bool tDisplay::ShowsPlainColours() { return Palette().plain; }
