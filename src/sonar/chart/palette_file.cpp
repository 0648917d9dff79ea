#include "sonar/chart/palette_file.h"

#include <algorithm>
#include <ranges>
#include <vector>

#include "core/memory_stream.h"
#include "graphics/colours.h"
#include "graphics/display.h"
#include "sonar/presets.h"
#include "storage/flash_proxy.h"

namespace {

constexpr int kVersion = 2;
constexpr int kSamplesOfPixel = 4;  // the file gives lines in pixels
constexpr int kLongestFile = 1 << 20;

tRgb ReadColour(tStream& stream) {
  tRgb colour;
  int unused = 0;
  stream.ReadUInt8(colour.red).ReadUInt8(colour.green).ReadUInt8(colour.blue).ReadUInt8(unused);
  return colour;
}

}  // namespace

int NearestPaletteIndex(tRgb colour) {
  return std::ranges::min(std::views::iota(0, int{kSonarColours}), {}, [&](int index) {
    const tRgb entry = tDisplay::PaletteRgb(static_cast<std::uint8_t>(index));
    const auto square = [](int difference) { return difference * difference; };
    return square(entry.red - colour.red) + square(entry.green - colour.green) +
           square(entry.blue - colour.blue);
  });
}

std::optional<tPaletteFile> ReadPaletteFile(std::span<const std::uint8_t> bytes) {
  tMemoryStream stream(bytes);
  tPaletteFile file;
  auto& regions = file.palettes.regions;
  int version = 0, unused = 0;
  stream.ReadInt16(version).ReadInt16(unused).ReadInt16(file.hasRegions);
  if (version != kVersion) return std::nullopt;

  std::array<int, 3> stopCounts{};
  for (int& count : stopCounts) stream.ReadInt16(count);
  for (tSonarPalette& palette : regions) {
    stream.ReadInt16(palette.lineWidth);
    palette.lineWidth = std::clamp(palette.lineWidth, 0, 600) * kSamplesOfPixel;
  }
  for (tSonarPalette& palette : regions) {
    palette.lineIndex = NearestPaletteIndex(ReadColour(stream));
  }
  for (tSonarPalette& palette : regions) {
    palette.backgroundIndex = NearestPaletteIndex(ReadColour(stream));
  }
  for (std::size_t region = 0; region < regions.size(); ++region) {
    std::vector<tSonarPalette::tStop> stops(std::max(stopCounts[region], 0));
    for (auto& stop : stops) {
      stream.ReadInt16(stop.position);
      stop.colour = ReadColour(stream);
    }
    regions[region].Interpolate(stops);
  }
  return stream.Underflow() ? std::nullopt : std::optional(file);
}

tPaletteImport ImportPaletteFile(std::int32_t fileId) {
  const tFlashProxy flash;
  const int size = std::min(flash.GetFileInfoById(fileId).size, kLongestFile);
  const std::vector<std::uint8_t> bytes = flash.ReadFileRange(fileId, 0, size);
  if (bytes.empty()) return tPaletteImport::NotOpened;
  const auto file = ReadPaletteFile(bytes);
  if (!file) return tPaletteImport::NotUnderstood;

  if (file->hasRegions) {
    kUserPalettes.Save(file->palettes);
  } else {
    kUserPalette.Save(file->palettes.regions[kWaterRegion]);
  }
  ChangeOfPreset(kSonarChartModes, [&](tSonarChartModes& chosen) {
    chosen.modes[kChartDisplay] = file->hasRegions ? tChartMode::UserRegions : tChartMode::User;
  });
  return tPaletteImport::Done;
}
