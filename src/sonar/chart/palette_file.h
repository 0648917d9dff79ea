#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "sonar/chart/palettes.h"

/** Colours of echoes that a user has made on his PC. */
struct tPaletteFile {
  bool hasRegions = false;  // without, only those of kWaterRegion count
  tSonarPalettes palettes;
};

/** Nothing for a file of another version, or one that ends too early. */
std::optional<tPaletteFile> ReadPaletteFile(std::span<const std::uint8_t> bytes);

enum class tPaletteImport { Done = 0, NotOpened = 1, NotUnderstood = 2 };

/** Keeps the colours of a file as the user's own and has the chart show them. Nothing changes when
 *  it fails. */
[[nodiscard]] tPaletteImport ImportPaletteFile(std::int32_t fileId);

/** Of the screen's palette below the sonar's own entries. */
int NearestPaletteIndex(tRgb colour);
