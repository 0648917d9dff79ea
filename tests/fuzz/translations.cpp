// links: core
#include "core/text/translations.h"

#include <algorithm>

#include "fuzz/fuzz.h"

/** Each row has both texts, and every text is found again. */
bool FuzzTranslations(std::span<const std::uint8_t> bytes) {
  const std::string csv(bytes.begin(), bytes.end());
  return std::ranges::all_of(std::array{true, false}, [&](bool names) {
    const tTranslations rows = ReadTranslations(csv, names, [](auto&, auto&) {});
    return std::ranges::all_of(rows, [&](const tTranslation& row) {
      return !row.key.IsEmpty() && !row.text.IsEmpty() && FindTranslation(rows, row.key);
    });
  });
}
FUZZ(FuzzTranslations,
     {"Depth,,Tiefe\r\n\"Lat, Lon\",x,\"B \"\"L\"\"\",FEMININE2\ndepth,,DEPTH\nDepth,,Tief\n",
      "North,Nord,MASCULINE1\nNorth,North\n"})
