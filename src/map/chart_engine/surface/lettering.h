#pragma once

#include <string_view>

#include "map/chart_engine/surface/surface.h"
#include "map/chart_engine/symbols/symbol.h"
#include "map/chart_engine/util/depth.h"

/** Texts and symbols on a surface, from the faces and symbol fonts of graphics/assets. */
namespace chart {

/** The faces that charts use, of those of tChartFace. */
enum tFace : uint8_t { kDigitFace = 0, kSmallFace = 1, kMediumFace = 2, kLargeFace = 3 };

/** How the cell of a letter or a symbol is put down. */
struct tCellStyle {
  /** Against the clock, about its lower left pixel. */
  int quarterTurns = 0;
  tPoint magnification = {1, 1};
  /** The ground of a letter becomes colour 0, that of a symbol light grey. */
  bool opaque = false;
};

struct tTextStyle {
  uint8_t face = kSmallFace;
  tInk ink = {};
  /** Of a pixel round each letter, which keeps it apart from lines and symbols. */
  std::optional<tInk> edge = {};
  /** The line of the text rises by so many degrees, 0 to 359; its letters stay upright, and it is
   *  always read from the left. */
  int angle = 0;
  tCellStyle cell = {};
};

/** From the lower left corner of its first letter. */
void DrawText(tSurface& surface, tPoint at, std::string_view text, const tTextStyle& style);

/** Where a text begins that has a certain point of it on `anchor`: docs/chart_files.md. */
tPoint AlignText(tPoint anchor, size_t length, uint8_t face, int alignment);

void DrawSounding(tSurface& surface, tPoint at, const tSounding& sounding, tInk ink);

/** With its anchor on the place. */
void DrawSymbol(tSurface& surface, tPoint at, tSymbol symbol, const tCellStyle& style = {});

}  // namespace chart
