#include "map/chart/maps_in_sight.h"

namespace {

using chart::tBox;
using chart::tPoint;

/** With its x counted from a place, so that it doesn't wrap. */
tBox From(tPoint place, const tBox& box) {
  const auto width = static_cast<int32_t>(box.Width());
  const int32_t west = chart::FoldX(int64_t{box.low.x} + width / 2 - place.x) - width / 2;
  return {{west, box.low.y}, {west + width, box.high.y}};
}

/** Nothing when they do no more than touch. */
std::optional<tBox> Shared(const tBox& a, const tBox& b) {
  const tBox both{{std::max(a.low.x, b.low.x), std::max(a.low.y, b.low.y)},
                  {std::min(a.high.x, b.high.x), std::min(a.high.y, b.high.y)}};
  if (both.high.x <= both.low.x || both.high.y <= both.low.y) return {};
  return both;
}

/** What a map leaves of some boxes. */
std::vector<tBox> Without(const std::vector<tBox>& boxes, const tBox& map) {
  std::vector<tBox> rest;
  for (const tBox& box : boxes) {
    const auto taken = Shared(box, map);
    if (!taken) {
      rest.push_back(box);
      continue;
    }
    const auto& [low, high] = *taken;
    for (const tBox& side : {tBox{box.low, {low.x, box.high.y}},
                             {{high.x, box.low.y}, box.high},
                             {{low.x, box.low.y}, {high.x, low.y}},
                             {{low.x, high.y}, {high.x, box.high.y}}}) {
      if (side.low.x < side.high.x && side.low.y < side.high.y) rest.push_back(side);
    }
  }
  return rest;
}

}  // namespace

std::vector<chart::tLens> MapsInSight(const chart::tChartFile& file, const tChartWindow& window) {
  const tPoint middle = window.lens.Viewport().centre;
  std::vector<chart::tLens> maps;
  std::vector<tBox> bare = {From(middle, window.lens.VisibleMetres(0))};
  const auto add = [&](const chart::tLens& lens) {
    maps.push_back(lens);
    bare = Without(bare, From(middle, lens.View().Map().bounds));
  };
  /** Where this map could show something, another may suit the range better. */
  const auto bestWhereBare = [&](const chart::tMap& map) -> std::optional<chart::tLens> {
    for (const tBox& box : bare) {
      const auto part = Shared(box, From(middle, map.bounds));
      // The place must lie inside it, or a map that begins there would take nothing away.
      if (!part || part->Width() < 2 || part->Height() < 2) continue;
      const tPoint place{chart::FoldX(int64_t{middle.x} + (part->low.x + part->high.x) / 2),
                         (part->low.y + part->high.y) / 2};
      if (const auto lens = window.LensAt(file, place)) return lens;
    }
    return {};
  };
  add(window.lens);
  for (const chart::tMap& map : file.Maps()) {
    while (const auto lens = bestWhereBare(map)) add(*lens);
  }

  std::ranges::rotate(maps, maps.begin() + 1);
  std::stable_sort(maps.begin(), maps.end() - 1,
                   [](auto& a, auto& b) { return a.View().Zoom() < b.View().Zoom(); });
  return maps;
}
