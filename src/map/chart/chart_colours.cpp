#include "map/chart/chart_colours.h"

#include <array>

#include "core/kernel_lock.h"
#include "graphics/display.h"
#include "graphics/look.h"
#include "map/chart_engine/legacy/paint_tile.h"
#include "userdata/settings/map_view.h"

namespace {

constexpr int kColours = 16;
using tColourSet = std::array<std::uint32_t, kColours>;

constexpr tColourSet kUnitedStates = {0x000000, 0x800000, 0xBED1AD, 0xE9DDB6, 0x5589DB, 0x800080,
                                      0xC8D4E6, 0xB8B8B8, 0x808080, 0xF00000, 0x79BD7F, 0xF0F000,
                                      0x0000F0, 0xD237A0, 0xD0EAF0, 0xFFFFFF};
constexpr tColourSet kInternational = {0x000000, 0x800000, 0xB4C86D, 0xF0DC69, 0x0000FF, 0xCC00CC,
                                       0x82E7EE, 0xEAEAEA, 0x969696, 0xFF3300, 0x22B422, 0xFFFF00,
                                       0x00FFFF, 0x9651C7, 0xDEF0F0, 0xFFFFFF};
constexpr tColourSet kNight = {0xFFFFFF, 0x800000, 0xC8C864, 0x808032, 0x0000FF, 0xCC00CC,
                               0x2482FE, 0xEAEAEA, 0x969696, 0xFF3300, 0x00FF00, 0xFFFF00,
                               0x00FFFF, 0xFF00FF, 0x3333CC, 0x000000};
constexpr tColourSet kLegacy = {0x000000, 0x000080, 0x008000, 0x008080, 0x800000, 0x808000,
                                0x0000FF, 0x00FF00, 0x00FFFF, 0xFF0000, 0xFF00FF, 0xFFFF00,
                                0xFFFFFF, 0x8CC8F0, 0xF0F0C0, 0x000000};

/** Legacy charts are drawn in the palette's own first colours. */
constexpr std::uint8_t kLegacyEntries[kColours] = {0,  1,  2,  3,  4,  6,  9,  10,
                                                   11, 12, 13, 14, 15, 16, 21, kNoColour};

/** What has no colour of its own in the palette, and the ink: soundings must be read on dark water. By
 *  night they are the display's black or white. */
constexpr struct {
  chart::tColour colour, byDay;
  std::uint8_t byNight;
} kMeanings[] = {
    {chart::kBlack, chart::kBlack, kWhite},        {chart::kBlackPaint, chart::kBlack, kBlack},
    {chart::kWhitePaint, chart::kWhite, kWhite},   {chart::kWhiteLight, chart::kMagenta, kWhite},
    {chart::kWhiteSector, chart::kViolet, kWhite}, {chart::kPierLine, chart::kGrey, kWhite}};

using tPixels = std::array<tPixel, chart::kNoMap + 1>;

tPixels PixelsOf(chart::tFormat format) {
  const bool isLegacy = format == chart::tFormat::Legacy, isNight = tDisplay::IsNight();
  tPixels pixels{};
  for (int i = 0; i < kColours; ++i)
    pixels[i] = tDisplay::PalettePixel(isLegacy ? kLegacyEntries[i] : kChartColours + i);
  if (!isLegacy) {
    for (const auto& [colour, byDay, byNight] : kMeanings)
      pixels[colour] = isNight ? tDisplay::PalettePixel(byNight) : pixels[byDay];
  } else if (isNight) {
    pixels[chart::kTileInk] = tDisplay::PalettePixel(kWhite);
    pixels[chart::kTileWhite] = tDisplay::PalettePixel(kBlack);
  }
  pixels[chart::kNoMap] = tDisplay::LogicalPixel(kColourNoMap);
  return pixels;
}

}  // namespace

void LoadChartColours(chart::tFormat format) {
  const tColourSet& set = format == chart::tFormat::Legacy ? kLegacy
                          : tDisplay::IsNight()            ? kNight
                          : kMapData.Load().usSymbols      ? kUnitedStates
                                                           : kInternational;
  for (int i = 0; i < kColours; ++i) {
    const auto entry = static_cast<std::uint8_t>(kChartColours + i);
    if (tDisplay::PaletteRgb(entry) != RgbOf(set[i]))
      tDisplay::SetPaletteEntry(entry, RgbOf(set[i]));
  }
}

void CopyChartToPicture(const chart::tSurface& surface, int margin, chart::tFormat format,
                        const tPixmap& picture) {
  if (surface.Size() != chart::tPoint{picture.width + 2 * margin, picture.height + 2 * margin})
    return;
  const tPixels pixels = PixelsOf(format);

  constexpr int kRun = 8;
  constexpr std::uint64_t kEachByte = 0x0101010101010101;
  for (int row = 0; row < picture.height; ++row) {
    KernelSafePoint();
    const std::uint8_t* from = &surface.Row(margin + picture.height - 1 - row)[margin];
    tPixel* to = picture.Row(row);
    int x = 0;
    // Most of a chart is plain water or land.
    for (; x + kRun <= picture.width; x += kRun) {
      if (LoadLittle<std::uint64_t>(from + x) == from[x] * kEachByte) {
        std::fill_n(to + x, kRun, pixels[from[x]]);
      } else {
        for (int i = x; i < x + kRun; ++i) to[i] = pixels[from[i]];
      }
    }
    for (; x < picture.width; ++x) to[x] = pixels[from[x]];
  }
}
