#include "make_map/town/sea.h"

#include <cmath>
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

bool IsOpen(const tPath& coast) { return coast.front() != coast.back(); }

/** Islands stay whole: each is an area of its own, which may touch another coast or lie across it.
 *  The others are joined, and cut at the border. */
tPaths Coasts(tPaths coastlines, const tBox& box) {
  tPaths coasts;
  const auto takeIslands = [&] {
    const auto isOther = [](const tPath& coast) { return IsOpen(coast) || SignedArea(coast) < 0; };
    const auto islands = std::ranges::partition(coastlines, isOther);
    std::ranges::move(islands, std::back_inserter(coasts));
    coastlines.erase(islands.begin(), islands.end());
  };
  takeIslands();
  coastlines = Joined(std::move(coastlines), false);
  takeIslands();
  coastlines = Joined(Clipped(std::move(coastlines), tFigure::Lines, box), false);
  std::ranges::move(coastlines, std::back_inserter(coasts));
  return coasts;
}

}  // namespace

tPaths WithoutGaps(tPaths coastlines, const tBox& box) {
  constexpr int kMuchNearer = 3;
  coastlines = Coasts(std::move(coastlines), box);
  tPaths open;
  std::ranges::copy_if(coastlines, std::back_inserter(open), IsOpen);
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
  double largest = 0;                 // of the closed coasts' signed areas: an island's is positive
  std::multimap<double, tPath> open;  // by where they come in
  for (tPath& coast : Coasts(std::move(coastlines), box)) {
    if (!IsOpen(coast)) {
      const double area = SignedArea(coast);
      tPaths inside = Clipped({std::move(coast)}, tFigure::Rings, box);
      if (!inside.empty() && std::abs(area) > std::abs(largest)) largest = area;
      std::ranges::move(inside, std::back_inserter(rings));
      continue;
    }
    const tOnBorder start = OnBorder(border, coast.front());
    coast.insert(coast.begin(), start.point);
    open.emplace(start.round, std::move(coast));
  }
  // Where no open coast leaves the box, the largest closed one tells what lies round it.
  if (open.empty() && largest > 0) rings.push_back(border);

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
