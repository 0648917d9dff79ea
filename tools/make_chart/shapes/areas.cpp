#include "make_chart/shapes/areas.h"

#include "make_map/shapes/plane.h"

namespace chartmaker {

bool Covers(const tPaths& region, tPoint point) {
  const auto encloses = [&](const tPath& ring) { return mapmaker::Encloses(ring, point); };
  return std::ranges::count_if(region, encloses) % 2;
}

tBox BoxOf(const tPaths& paths) {
  tBox box;
  for (const tPath& path : paths) box.Add(path);
  return box;
}

std::vector<int> Crossings(const tPaths& region, int y) {
  std::vector<int> crossings;
  for (const tPath& ring : region) {
    for (size_t i = 1; i < ring.size(); ++i) {
      const tPoint a = ring[i - 1], b = ring[i];
      if ((a.y <= y) == (b.y <= y)) continue;
      crossings.push_back(mapmaker::Between(a, b, double(y - a.y) / (b.y - a.y)).x);
    }
  }
  std::ranges::sort(crossings);
  return crossings;
}

std::pair<tPoint, int> Heart(const tPaths& area) {
  const tBox box = BoxOf(area);
  std::pair<tPoint, int> best{area.at(0).at(0), 0};
  for (const double share : {0.5, 0.4, 0.6, 0.3, 0.7}) {
    const int y = box.y0 + static_cast<int>(share * box.Height());
    const std::vector<int> crossings = Crossings(area, y);
    for (size_t i = 1; i < crossings.size(); i += 2) {
      const int width = crossings[i] - crossings[i - 1];
      if (width > best.second * 1.2) best = {{crossings[i] - width / 2, y}, width};
    }
  }
  return best;
}

}  // namespace chartmaker
