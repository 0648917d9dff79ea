#include "make_map/town/sea.h"

#include <map>

#include "make_map/shapes/cutting.h"
#include "make_map/shapes/plane.h"

namespace mapmaker {
namespace {

/** The point of the border that is nearest, and how far round it lies: a side counts 1. */
struct tOnBorder {
  tPoint point;
  double round;
};

tOnBorder OnBorder(const tPath& border, tPoint point) {
  const tNearest nearest = Nearest(border, point);
  return {Between(border[nearest.step], border[nearest.step + 1], nearest.share),
          nearest.step + nearest.share};
}

}  // namespace

tPaths WithoutGaps(tPaths coastlines, const tBox& box) {
  constexpr int kMuchNearer = 3;
  coastlines = Joined(Clipped(Joined(std::move(coastlines), false), tFigure::Lines, box), false);
  tPaths open = coastlines;
  std::erase_if(open, [](const tPath& coast) { return coast.front() == coast.back(); });
  for (const tPath& coast : open) {
    const tPoint end = coast.back();
    const auto distance = [&](const tPath& next) { return Distance(end, next.front()); };
    const tPoint next = std::ranges::min_element(open, {}, distance)->front();
    if (Distance(end, next) < kMuchNearer * Nearest(box.Ring(), end).distance)
      coastlines.push_back({end, next});
  }
  return coastlines;
}

tPaths SeaRings(tPaths coastlines, const tBox& box) {
  const tPath border = box.Ring();
  tPaths rings;
  std::multimap<double, tPath> open;  // by where they come in
  for (tPath& coast :
       Joined(Clipped(Joined(std::move(coastlines), false), tFigure::Lines, box), false)) {
    if (coast.front() == coast.back()) {
      rings.push_back(std::move(coast));
      continue;
    }
    const tOnBorder start = OnBorder(border, coast.front());
    coast.insert(coast.begin(), start.point);
    open.emplace(start.round, std::move(coast));
  }
  const auto isIsland = [](const tPath& ring) { return SignedArea(ring) > 0; };
  if (open.empty() && std::ranges::any_of(rings, isIsland)) rings.push_back(border);

  // With the water on the right, the way leads clockwise along the border to the next coast.
  while (!open.empty()) {
    const auto first = open.begin();
    tPath ring;
    for (auto coast = first;;) {
      ring.insert(ring.end(), coast->second.begin(), coast->second.end());
      if (coast != first) open.erase(coast);
      const tOnBorder end = OnBorder(border, ring.back());
      ring.push_back(end.point);
      coast = open.lower_bound(end.round);
      const bool passesTheStart = coast == open.end();
      if (passesTheStart) coast = open.begin();
      const double until = coast->first + (passesTheStart ? 4 : 0);
      for (int corner = static_cast<int>(end.round) + 1; corner <= until; ++corner) {
        ring.push_back(border[corner % 4]);
      }
      if (coast == first) break;
    }
    open.erase(first);
    ring.push_back(ring.front());
    rings.push_back(std::move(ring));
  }
  return rings;
}

tPath PlacesAllOver(const tBox& box) {
  constexpr int kAcross = 16;
  tPath places;
  for (int i = 0; i < kAcross * kAcross; ++i) {
    places.push_back({box.x0 + box.Width() * (2 * (i % kAcross) + 1) / (2 * kAcross),
                      box.y0 + box.Height() * (2 * (i / kAcross) + 1) / (2 * kAcross)});
  }
  return places;
}

tPaths WaterRings(tPaths shores, tPaths islands, const tBox& box, const tPath& dry) {
  const tPath border = box.Ring();
  shores = Joined(std::move(shores), true);
  islands = Clipped(std::move(islands), tFigure::Rings, box);
  // One that hardly reaches into the map says nothing of the water beside it.
  std::erase_if(islands, [](const tPath& island) {
    const tBox reach = BoxOf(island);
    return std::min(reach.Width(), reach.Height()) < 2;
  });
  if (shores.empty() && islands.empty()) return {};
  // In narrows each shore bends the other way, so one goes on from the near end of the last.
  tPath round;
  for (tPath& shore : shores) {
    const tPoint last = round.empty() ? shore.front() : round.back();
    if (Distance(last, shore.back()) < Distance(last, shore.front())) std::ranges::reverse(shore);
    round.insert(round.end(), shore.begin(), shore.end());
  }
  if (!round.empty()) round.push_back(round.front());
  if (SignedArea(round) > 0) std::ranges::for_each(shores, std::ranges::reverse);
  tPaths rings = SeaRings(std::move(shores), box);

  tPaths withIslands = rings;
  const size_t onLand = CutOut(withIslands, islands).size();
  const auto inTheBend =
      std::ranges::count_if(PlacesAllOver(box), [&](tPoint at) { return Encloses(round, at); });
  const auto flooded = std::ranges::count_if(dry, [&](tPoint at) { return Fills(rings, at); });
  const bool isInsideOut = islands.empty()
                               ? flooded > 0 && 2 * flooded >= std::ssize(dry) + inTheBend
                               : 2 * onLand > islands.size();
  if (isInsideOut) rings.push_back(border);
  CutOut(rings, std::move(islands));
  return rings;
}

double ShareUnder(const tPaths& water, const tPath& dry) {
  const auto wet = std::ranges::count_if(dry, [&](tPoint at) { return Fills(water, at); });
  return dry.empty() ? 0 : double(wet) / dry.size();
}

}  // namespace mapmaker
