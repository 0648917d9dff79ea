#include "make_map/shapes/cutting.h"

#include <cmath>
#include <numeric>

namespace mapmaker {
namespace {

/** A stretch of a path on one side of the cut, and where along the cut its two ends lie. */
struct tChain {
  tPath path;
  double ends[2] = {};
};

struct tCrossing {
  tPoint point;
  double order;
};

tCrossing Crossing(tPoint a, tPoint b, tCut cut) {
  const auto along = cut.axis == &tPoint::x ? &tPoint::y : &tPoint::x;
  if (b < a) std::swap(a, b);
  const auto where = [&](double at) {
    return std::lerp(a.*along, b.*along, (at - a.*cut.axis) / (double(b.*cut.axis) - a.*cut.axis));
  };
  tCrossing crossing;
  crossing.point.*cut.axis = cut.at;
  crossing.point.*along = static_cast<int32_t>(std::lround(where(cut.at)));
  // No point lies half a unit before the cut, so edges that meet on the cut keep their order there.
  crossing.order = where(cut.at - 0.5);
  return crossing;
}

void Extend(tPath& path, tPoint point) {
  if (path.empty() || path.back() != point) path.push_back(point);
}

/** Along the cut the area begins at every other end and stops at the next. */
void CloseChains(std::vector<tChain>& chains, tPaths& rings) {
  std::vector<size_t> ends(2 * chains.size()), partner(ends.size());
  std::iota(ends.begin(), ends.end(), 0);
  std::ranges::stable_sort(ends, {}, [&](size_t end) { return chains[end / 2].ends[end % 2]; });
  for (size_t i = 0; i < ends.size(); ++i) partner[ends[i]] = ends[i ^ 1];
  for (size_t first = 0; first < ends.size(); first += 2) {
    tPath ring;
    for (size_t end = first; !chains[end / 2].path.empty(); end = partner[end ^ 1]) {
      tPath& path = chains[end / 2].path;
      if (end % 2 == 1) std::ranges::reverse(path);
      for (tPoint point : path) Extend(ring, point);
      path.clear();
    }
    if (ring.size() < 3) continue;
    Extend(ring, ring.front());
    rings.push_back(std::move(ring));
  }
}

}  // namespace

tHalves Split(tPaths paths, tFigure figure, tCut cut) {
  const auto sideOf = [&](tPoint point) { return point.*cut.axis >= cut.at; };
  tPaths whole[2];
  std::vector<tChain> chains[2];
  for (tPath& path : paths) {
    if (path.size() < 2) continue;
    const bool firstSide = sideOf(path.front());
    if (std::ranges::all_of(path, [&](tPoint point) { return sideOf(point) == firstSide; })) {
      whole[firstSide].push_back(std::move(path));
      continue;
    }
    const size_t firstChain = chains[firstSide].size();
    tChain chain{{path.front()}};
    for (size_t i = 1; i < path.size(); ++i) {
      if (sideOf(path[i]) != sideOf(path[i - 1])) {
        const tCrossing crossing = Crossing(path[i - 1], path[i], cut);
        Extend(chain.path, crossing.point);
        chain.ends[1] = crossing.order;
        chains[sideOf(path[i - 1])].push_back(std::move(chain));
        chain = {{crossing.point}, {crossing.order}};
      }
      Extend(chain.path, path[i]);
    }
    if (figure == tFigure::Lines) {
      chains[sideOf(path.back())].push_back(std::move(chain));
      continue;
    }
    // A ring's last stretch goes on into its first.
    tChain& first = chains[firstSide][firstChain];
    for (tPoint point : first.path) Extend(chain.path, point);
    chain.ends[1] = first.ends[1];
    first = std::move(chain);
  }
  for (int side : {0, 1}) {
    if (figure == tFigure::Rings) CloseChains(chains[side], whole[side]);
    for (tChain& chain : chains[side]) {
      if (chain.path.size() > 1) whole[side].push_back(std::move(chain.path));
    }
  }
  return {std::move(whole[0]), std::move(whole[1])};
}

tPaths Clipped(tPaths paths, tFigure figure, const tBox& box) {
  paths = Split(std::move(paths), figure, {&tPoint::x, box.x0}).above;
  paths = Split(std::move(paths), figure, {&tPoint::x, box.x1}).below;
  paths = Split(std::move(paths), figure, {&tPoint::y, box.y0}).above;
  return Split(std::move(paths), figure, {&tPoint::y, box.y1}).below;
}

}  // namespace mapmaker
