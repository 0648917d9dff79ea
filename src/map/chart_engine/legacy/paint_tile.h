#pragma once

#include "map/chart_engine/drawing/paint_map.h"

/** A map of a legacy file is drawn in steps, in this order. */
namespace chart {

/** Its colours are not those of tColour. */
enum tTileColour : uint8_t {
  kTileInk = 0,
  kTileContour = 6,
  kTileWhite = 12,
  kTileWater = 13,
  kTileLand = 14
};

/** Land is flooded from places on it, which may lie outside what is shown: the surface should be so
 *  many pixels larger on every side. */
constexpr int kTileMargin = 128;

/** The whole of the map, with a line round it. */
void PaintTileWater(const tPainting& painting, tTileColour water);
void PaintTileLand(const tPainting& painting);
void PaintTileContours(const tPainting& painting);
/** Names and soundings. */
void PaintTileTexts(const tPainting& painting);

}  // namespace chart
