#include "make_map/town/terrain.h"

#include <cmath>

#include "make_map/shapes/plane.h"
#include "make_map/writer/tile_coding.h"

namespace mapmaker {
namespace {

/** The unit shades a sample that is higher or lower than its neighbour, by whole metres: the finer they
 *  are, the more gaps a gentle slope has. */
constexpr int kSamplesAcross = 64;
/** Each is the mean of so many by so many heights. */
constexpr int kPartsAcross = 4;
/** Inside the highest contour the ground rises by less than the next would be. */
constexpr double kHilltopMetres = 8, kHilltopReach = 100;

double HeightAt(const std::vector<tContour>& contours, tPoint at) {
  const tContour* below = nullptr;
  for (const tContour& contour : contours) {
    if ((!below || contour.metres > below->metres) && Encloses(contour.ring, at)) below = &contour;
  }
  if (!below) return 0;
  const double fromBelow = Nearest(below->ring, at).distance;
  double rise = -1;
  for (const tContour& contour : contours) {
    if (contour.metres <= below->metres || !Encloses(below->ring, contour.ring.front())) continue;
    const double share = fromBelow / (fromBelow + Nearest(contour.ring, at).distance + 1);
    if (std::ranges::none_of(contours, [&](const tContour& between) {
          return between.metres > below->metres && between.metres < contour.metres;
        })) {
      rise = std::max(rise, (contour.metres - below->metres) * share);
    }
  }
  if (rise < 0) rise = kHilltopMetres * fromBelow / (fromBelow + kHilltopReach);
  return below->metres + rise;
}

}  // namespace

tTerrain TerrainOf(const std::vector<tContour>& given) {
  tBox box;
  for (const tContour& contour : given) box.Add(contour.ring);
  const int step = std::max(box.Width(), box.Height()) / kSamplesAcross + 1;
  const int width = box.Width() / step + 1, height = box.Height() / step + 1;
  std::vector<tContour> contours;
  for (const auto& [metres, ring] : given)
    contours.push_back({metres, Simplified(ring, step / 4.0)});
  std::vector<std::optional<int>> metres;
  for (int i = 0; i < width * height; ++i) {
    double sum = 0;
    for (int part = 0; part < kPartsAcross * kPartsAcross; ++part) {
      const auto within = [&](int n) { return (2 * n + 1) * step / (2 * kPartsAcross); };
      sum += HeightAt(contours, {box.x0 + i % width * step + within(part % kPartsAcross),
                                 box.y0 + i / width * step + within(part / kPartsAcross)});
    }
    metres.push_back(static_cast<int>(std::lround(sum / (kPartsAcross * kPartsAcross))));
  }
  return {{box.x0, box.y0, box.x0 + width * step, box.y0 + height * step},
          HeightTile(width, height, metres, tTileCoding::Huffman)};
}

}  // namespace mapmaker
