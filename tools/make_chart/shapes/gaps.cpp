#include "make_chart/shapes/gaps.h"

#include "make_chart/shapes/areas.h"
#include "make_chart/shapes/dangers.h"
#include "make_chart/shapes/raster.h"

namespace chartmaker {
namespace {

/** The soundings of a cell that is finer still would lie on top of one another. */
constexpr double kFinestToBorrow = 0.5;
/** Beyond all that a cell may hold outside its coverage. */
constexpr int kFarOutsideMetres = 1'000'000;

/** As rounding leaves between cells that are meant to meet. */
bool IsSliver(const tPaths& region) {
  constexpr double kHalfWidthMetres = 2;
  return Widened(region, -kHalfWidthMetres).empty();
}

/** Gives back what is left of the gap. */
tPaths Borrow(tMap& map, const tPaths& gap, const tMap& lender) {
  const tPaths rest = Without(gap, lender.coverage), lent = Without(gap, rest);
  if (IsSliver(lent)) return gap;
  const tPaths elsewhere = Without({lender.bounds.Widened(kFarOutsideMetres).Ring()}, lent);
  for (tFeature feature : lender.features) {
    if (feature.shape == tShape::Area) {
      feature.paths = Without(feature.paths, elsewhere);
    } else if (feature.shape == tShape::Line) {
      feature.paths = LinesOutside(feature.paths, elsewhere);
    } else if (!Covers(lent, feature.Place())) {
      continue;
    }
    if (!feature.paths.empty()) map.features.push_back(std::move(feature));
  }
  for (const tSounding& sounding : lender.soundings) {
    if (Covers(lent, sounding.place)) map.soundings.push_back(sounding);
  }
  return rest;
}

}  // namespace

void FillRectangles(std::vector<tMap>& maps) {
  std::vector<tMap> cells = maps;
  std::ranges::stable_sort(cells, {}, &tMap::scale);
  for (tMap& map : maps) {
    if (map.coverage.empty()) continue;
    tPaths gap = Without({map.bounds.Ring()}, map.coverage);
    for (const tMap& cell : cells) {
      if (cell.scale >= map.scale * kFinestToBorrow) gap = Borrow(map, gap, cell);
    }
    for (tPaths& area : Areas(gap)) {
      if (IsSliver(area)) continue;
      map.features.push_back(
          {"UNSARE", tShape::Area, std::move(area), {{"INFORM", "Not on this chart"}}});
    }
  }
}

void KeepSmallDangers(tMap& map) {
  constexpr int kPointUnits = 2;
  const tRaster raster(map);
  for (tFeature& feature : map.features) {
    if (feature.shape != tShape::Area || !DangerOf(feature)) continue;
    if (!Areas(raster.ToUnits(feature)).empty()) continue;
    const tBox box = BoxOf(feature.paths);
    const tPoint low = raster.ToUnits({box.x0, box.y0}), high = raster.ToUnits({box.x1, box.y1});
    const bool isPoint = std::max(high.x - low.x, high.y - low.y) <= kPointUnits;
    feature.shape = isPoint ? tShape::Point : tShape::Line;
    if (isPoint) feature.paths = {{{box.x0 + box.Width() / 2, box.y0 + box.Height() / 2}}};
  }
}

}  // namespace chartmaker
