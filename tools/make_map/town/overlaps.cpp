#include "make_map/town/overlaps.h"

#include "make_map/shapes/layers.h"
#include "make_map/shapes/plane.h"

namespace mapmaker {
namespace {

struct tBoxed {
  tTownArea* area;
  tBox box;
  size_t points = 0;
};

/** Tried at some places of what their boxes share, which may miss a sliver. */
bool Overlap(const tBoxed& a, const tBoxed& b) {
  constexpr int kProbes = 5;  // each way
  const tBox shared{std::max(a.box.x0, b.box.x0), std::max(a.box.y0, b.box.y0),
                    std::min(a.box.x1, b.box.x1), std::min(a.box.y1, b.box.y1)};
  if (shared.Width() <= 0 || shared.Height() <= 0) return false;
  if (a.points > b.points) return Overlap(b, a);  // the simpler one is asked first
  for (int i = 0; i < kProbes * kProbes; ++i) {
    const tPoint at{shared.x0 + shared.Width() * (2 * (i % kProbes) + 1) / (2 * kProbes),
                    shared.y0 + shared.Height() * (2 * (i / kProbes) + 1) / (2 * kProbes)};
    if (Fills(a.area->rings, at) && Fills(b.area->rings, at)) return true;
  }
  return false;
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
    inReach.push_back(&next);
  }
}

}  // namespace

void PutOverlapsInTiers(std::vector<tTownArea>& areas) {
  std::map<const tAreaKind*, std::vector<tBoxed>> byKind;
  for (tTownArea& area : areas) {
    if (area.kind->layer == kLayerBuildings) continue;
    tBoxed boxed{&area, {}};
    for (const tPath& ring : area.rings) {
      boxed.box.Add(ring);
      boxed.points += ring.size();
    }
    if (boxed.points > 0) byKind[area.kind].push_back(boxed);
  }
  for (auto& [kind, alike] : byKind) PutInTiers(alike);
}

}  // namespace mapmaker
