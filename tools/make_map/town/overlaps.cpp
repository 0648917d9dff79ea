#include "make_map/town/overlaps.h"

#include "make_map/shapes/layers.h"
#include "make_map/shapes/plane.h"
#include "make_map/shapes/regions.h"

namespace mapmaker {
namespace {

struct tBoxed {
  tTownArea* area;
  tBox box;
  size_t points = 0;
};

/** Neighbours share their edges, so the places asked lie a little inside. */
constexpr double kInsideMetres = 3;

bool BothFill(const tBoxed& a, const tBoxed& b, tPoint at) {
  return Fills(a.area->rings, at) && Fills(b.area->rings, at);
}

/** Whether a corner of one shape reaches into the other. */
bool ReachesInto(const tBoxed& a, const tBoxed& b, const tBox& shared) {
  for (const tPath& ring : a.area->rings) {
    for (size_t i = 1; i < ring.size(); ++i) {
      const tPoint corner = ring[i], next = i + 1 < ring.size() ? ring[i + 1] : ring[1];
      if (!shared.Contains(corner)) continue;
      const tPoint across = Between(ring[i - 1], next, 0.5);
      const double share = kInsideMetres / std::max(Distance(corner, across), kInsideMetres);
      for (const double way : {share, -share}) {  // the corner may point inwards
        const tPoint at = Between(corner, across, way);
        if (BothFill(a, b, at)) return true;
      }
    }
  }
  return false;
}

struct tEdge {
  tPoint from, to;

  /** Positive on the left. */
  double SideOf(tPoint p) const {
    return double(to.x - from.x) * (p.y - from.y) - double(to.y - from.y) * (p.x - from.x);
  }
  bool Parts(const tEdge& other) const { return SideOf(other.from) * SideOf(other.to) < 0; }
};

std::vector<tEdge> EdgesIn(const tBox& box, const tPaths& rings) {
  std::vector<tEdge> edges;
  for (const tPath& ring : rings) {
    for (size_t i = 1; i < ring.size(); ++i) {
      const tBox shared = BoxOf({ring[i - 1], ring[i]}).SharedWith(box);
      if (shared.Width() >= 0 && shared.Height() >= 0) edges.push_back({ring[i - 1], ring[i]});
    }
  }
  return edges;
}

/** Whether one leads right through the other, as a canal does through a river: no corner tells that. */
bool CrossThrough(const tBoxed& a, const tBoxed& b, const tBox& shared) {
  const std::vector<tEdge> edgesOfB = EdgesIn(shared, b.area->rings);
  for (const tEdge& ofA : EdgesIn(shared, a.area->rings)) {
    for (const tEdge& ofB : edgesOfB) {
      if (!ofA.Parts(ofB) || !ofB.Parts(ofA)) continue;
      const double before = ofB.SideOf(ofA.from), behind = ofB.SideOf(ofA.to);
      const tPoint crossing = Between(ofA.from, ofA.to, before / (before - behind));
      const auto towards = [&](tPoint end) {
        return Between(crossing, end, std::min(1.0, 2 * kInsideMetres / Distance(crossing, end)));
      };
      for (tPoint endOfA : {ofA.from, ofA.to}) {
        for (tPoint endOfB : {ofB.from, ofB.to}) {
          if (BothFill(a, b, Between(towards(endOfA), towards(endOfB), 0.5))) return true;
        }
      }
    }
  }
  return false;
}

/** Tried at some places of what their boxes share, which may miss a sliver, at their corners, and where
 *  their edges cross. */
bool Overlap(const tBoxed& a, const tBoxed& b) {
  constexpr int kProbes = 5;  // each way
  const tBox shared = a.box.SharedWith(b.box);
  if (shared.Width() <= 0 || shared.Height() <= 0) return false;
  if (a.points > b.points) return Overlap(b, a);  // the simpler one is asked first
  for (int i = 0; i < kProbes * kProbes; ++i) {
    const tPoint at{shared.x0 + shared.Width() * (2 * (i % kProbes) + 1) / (2 * kProbes),
                    shared.y0 + shared.Height() * (2 * (i / kProbes) + 1) / (2 * kProbes)};
    if (BothFill(a, b, at)) return true;
  }
  return ReachesInto(a, b, shared) || ReachesInto(b, a, shared) || CrossThrough(a, b, shared);
}

void PutInTiers(std::vector<tBoxed>& areas) {
  std::ranges::stable_sort(areas, {}, [](const tBoxed& boxed) { return boxed.box.x0; });
  std::vector<const tBoxed*> inReach;
  for (const tBoxed& next : areas) {
    std::erase_if(inReach, [&](const tBoxed* other) { return other->box.x1 <= next.box.x0; });
    int& tier = next.area->tier;
    const auto isInTheWay = [&](const tBoxed* other) {
      return other->area->tier == tier && Overlap(next, *other);
    };
    while (tier + 1 < kTiers && std::ranges::any_of(inReach, isInTheWay)) ++tier;
    for (const tBoxed* other : inReach) {  // in the last tier there may be some all the same
      if (tier + 1 == kTiers && isInTheWay(other))
        next.area->rings = Without(next.area->rings, other->area->rings);
    }
    inReach.push_back(&next);
  }
}

}  // namespace

void PutOverlapsInTiers(std::vector<tTownArea>& areas) {
  std::map<int, std::vector<tBoxed>> byLayer;
  for (tTownArea& area : areas) {
    if (area.kind->layer == kLayerBuildings) continue;
    tBoxed boxed{&area, {}};
    for (const tPath& ring : area.rings) {
      boxed.box.Add(ring);
      boxed.points += ring.size();
    }
    if (boxed.points > 0) byLayer[area.kind->layer].push_back(boxed);
  }
  for (auto& [layer, alike] : byLayer) PutInTiers(alike);
}

}  // namespace mapmaker
