#include "map/chart/maps_in_sight.h"

#include <algorithm>
#include <tuple>

#include "map/chart_engine/drawing/paint_map.h"
#include "map/chart_engine/view/fit_view.h"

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

/** All that are not magnified are as good as each other. */
int Closeness(int zoom) { return std::min(zoom, chart::tMap::kNativeZoom); }

bool IsOnPicture(const chart::tLens& lens) {
  return tBox{{0, 0}, lens.Viewport().size}.Meets(chart::BoxAround(chart::CornersOfMap(lens)));
}

}  // namespace

std::vector<chart::tLens> MapsInSight(const chart::tChartFile& file, double range,
                                      const chart::tViewport& viewport) {
  if (file.Maps().empty()) return {};
  const tPoint middle = viewport.centre;
  const chart::tFitWish wish{.range = std::max(range, chart::ClosestRange(file.Format()))};
  const auto mapAt = [&](tPoint place) -> std::optional<chart::tLens> {
    const auto view = chart::FitView(file, wish, place);
    return view ? std::optional(chart::tLens(*view, viewport)) : std::nullopt;
  };
  const std::optional<chart::tLens> central = mapAt(middle);
  const auto isCentral = [&](const chart::tMap& map) {
    return central && &central->View().Map() == &map;
  };

  // What is in sight does not depend on the map.
  const chart::tLens any({file.Maps().front(), chart::tMap::kNativeZoom, middle, viewport.size},
                         viewport);
  std::vector<tBox> bare = {From(middle, any.VisibleMetres(0))};
  std::vector<const chart::tMap*> candidates;
  for (const chart::tMap& map : file.Maps()) {
    if (Shared(bare[0], From(middle, map.bounds))) candidates.push_back(&map);
  }
  // A magnified map shows only what no other can, so it gets what they have left.
  std::ranges::stable_sort(candidates, {}, [&](const chart::tMap* map) {
    return std::pair(-Closeness(map->ZoomForRange(wish.range)), !isCentral(*map));
  });

  std::vector<chart::tLens> maps;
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
      if (const auto lens = mapAt(place)) return lens;
    }
    return {};
  };
  for (const chart::tMap* map : candidates) {
    KernelSafePoint();
    if (isCentral(*map)) add(*central);
    while (const auto lens = bestWhereBare(*map)) add(*lens);
  }

  std::erase_if(maps, [](const chart::tLens& lens) { return !IsOnPicture(lens); });
  std::ranges::stable_sort(maps, {}, [&](const chart::tLens& lens) {
    const int zoom = lens.View().Zoom();
    return std::tuple(Closeness(zoom), isCentral(lens.View().Map()), zoom);
  });
  return maps;
}
