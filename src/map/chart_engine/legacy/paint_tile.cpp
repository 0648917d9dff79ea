#include "map/chart_engine/legacy/paint_tile.h"

#include "map/chart_engine/legacy/tile.h"
#include "map/chart_engine/surface/area_mask.h"
#include "map/chart_engine/surface/lettering.h"
#include "map/chart_engine/surface/pen.h"

namespace chart {
namespace {

tTile TileOf(const tPainting& painting) {
  return {painting.file.Bytes(), painting.lens, painting.pace};
}

bool DrawLines(const tPainting& painting, uint8_t section, const tStroke& stroke) {
  tPen pen(painting.surface, stroke);
  return TileOf(painting).ForEachLine(section, [&](auto line) { pen.Polyline(line); });
}

/** Rounding moves both seed and coast by up to a pixel: one that is this near to the coast, or to
 *  the edge where the coast can't be seen, might lie in the sea. */
bool IsSafeSeed(const tSurface& surface, tPoint seed) {
  constexpr tPoint kRoom{4, 4};
  if (!surface.Contains(seed - kRoom) || !surface.Contains(seed + kRoom)) return false;
  for (int y = -1; y <= 1; ++y) {
    for (int x = -1; x <= 1; ++x) {
      if (surface.At(seed + tPoint{x, y}) == kTileLand) return false;
    }
  }
  return true;
}

/** A small ring that stands on the place. */
void DrawDot(tSurface& surface, tPoint at) {
  for (int y = 0; y <= 2; ++y) {
    for (int x = -1; x <= 1; ++x) {
      if (x != 0 || y != 1) surface.Plot(at + tPoint{x, y}, kTileInk);
    }
  }
}

}  // namespace

void PaintTileWater(const tPainting& painting, tTileColour water) {
  const auto [a, b, c, d] = CornersOfMap(painting.lens);
  const tPoint ring[] = {a, b, c, d, a};
  FillPolygon(painting.surface, ring, water);
  tPen(painting.surface, {kTileLand}).Polyline(ring);
}

void PaintTileLand(const tPainting& painting) {
  // A coast that was not read to its end has gaps, through which the land would flood the sea.
  if (DrawLines(painting, tTile::kCoast, {kTileLand})) {
    for (const tPoint seed : TileOf(painting).Seeds()) {
      if (IsSafeSeed(painting.surface, seed)) painting.surface.Flood(seed, kTileLand);
    }
  }
  DrawLines(painting, tTile::kCoast, {kTileInk});
}

void PaintTileContours(const tPainting& painting) {
  DrawLines(painting, tTile::kFirstContours, {kTileContour});
  DrawLines(painting, tTile::kSecondContours, {kTileContour});
  DrawLines(painting, tTile::kDashedContours, {kTileContour, tDash::Long});
}

void PaintTileTexts(const tPainting& painting) {
  tSurface& surface = painting.surface;
  for (const tTileLabel& label : TileOf(painting).Labels(tTile::kTexts)) {
    KernelSafePoint();
    if (label.hasDot) DrawDot(surface, label.at);
    const tPoint at = label.at + label.offset;
    const auto sounding = ParseSounding(label.text, painting.options.depthUnit);
    if (!sounding)
      DrawText(surface, at, label.text, {label.large ? kMediumFace : kSmallFace, kTileInk});
    else if (painting.options.soundings)
      DrawSounding(surface, at, *sounding, kTileInk);
  }
}

}  // namespace chart
