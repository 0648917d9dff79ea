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

/** Whether `which(colour)` holds for a pixel or one of its neighbours. */
bool AnyNear(const tSurface& surface, tPoint at, auto which) {
  for (int y = -1; y <= 1; ++y) {
    for (int x = -1; x <= 1; ++x) {
      if (which(surface.At(at + tPoint{x, y}))) return true;
    }
  }
  return false;
}

/** Rounding moves both seed and coast by up to a pixel: one that is this near to the coast, or to
 *  the edge where the coast can't be seen, might lie in the sea. */
bool IsSafeSeed(const tSurface& surface, tPoint seed) {
  constexpr tPoint kRoom{4, 4};
  return surface.Contains(seed - kRoom) && surface.Contains(seed + kRoom) &&
         !AnyNear(surface, seed, [](auto colour) { return colour == kTileLand; });
}

/** A map has its seeds about as far apart as suits its own scale: closer in, the land in sight may
 *  hold none. So there the map is drawn at its own scale first, and what is land then is sown. */
std::vector<tPoint> SeedsOf(const tPainting& painting) {
  constexpr int kSpacing = 4;
  constexpr tPoint kMargin{kTileMargin, kTileMargin};
  const tChartView& view = painting.lens.View();
  std::vector<tPoint> seeds = TileOf(painting).Seeds();
  if (!view.IsMagnified()) return seeds;

  const int times = 1 << (tMap::kNativeZoom - view.Zoom());
  const tPoint shown{painting.surface.Size().x / times, painting.surface.Size().y / times};
  tViewport viewport = painting.lens.Viewport();
  viewport.centreX /= times;
  viewport.centreY /= times;
  viewport.metresPerPixelX *= times;
  viewport.metresPerPixelY *= times;
  const tLens lens({view.Map(), tMap::kNativeZoom, viewport.centre, shown},
                   viewport.Part(tPoint{} - kMargin, shown + kMargin + kMargin));
  tSurface surface(lens.Viewport().size);
  tOptions options = painting.options;
  options.coastline = true;  // what lies beside it is no sure land
  PaintTileLand({painting.file, lens, options, surface, painting.pace});
  for (int y = 0; y < shown.y; y += kSpacing) {
    for (int x = 0; x < shown.x; x += kSpacing) {
      const tPoint place = kMargin + tPoint{x, y};
      if (!AnyNear(surface, place, [](auto colour) { return colour != kTileLand; }))
        seeds.push_back(painting.lens.FromMetres(lens.ToMetres(place)));
    }
  }
  return seeds;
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
    for (const tPoint seed : SeedsOf(painting)) {
      if (IsSafeSeed(painting.surface, seed)) painting.surface.Flood(seed, kTileLand);
    }
  }
  if (painting.options.coastline) DrawLines(painting, tTile::kCoast, {kTileInk});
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
    const auto sounding = ParseSounding(label.text, painting.options.depthUnit);
    if (!(sounding ? painting.options.soundings : painting.options.texts)) continue;
    const tPoint at = label.at + label.offset;
    const tFace face = label.large ? kMediumFace : kSmallFace;
    if (sounding ? painting.IsCut(at, *sounding) : painting.IsCut(at, label.text.size(), face))
      continue;
    if (label.hasDot) DrawDot(surface, label.at);
    if (sounding)
      DrawSounding(surface, at, *sounding, kTileInk);
    else
      DrawText(surface, at, label.text, {face, kTileInk, kTileWhite});
  }
}

}  // namespace chart
