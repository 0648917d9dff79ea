#include "make_map/shapes/plane.h"

#include <cmath>
#include <map>
#include <numbers>

#include "core/geo/mercator.h"

namespace mapmaker {
namespace {

constexpr double kDegree = std::numbers::pi / 180;

int32_t Rounded(double value) { return static_cast<int32_t>(std::lround(value)); }

tNearest NearestOnStep(tPoint a, tPoint b, tPoint to) {
  const double dx = double(b.x) - a.x, dy = double(b.y) - a.y;
  const double x = double(to.x) - a.x, y = double(to.y) - a.y;
  const double share = a == b ? 0 : std::clamp((x * dx + y * dy) / (dx * dx + dy * dy), 0.0, 1.0);
  const double offX = x - share * dx, offY = y - share * dy;
  return {std::sqrt(offX * offX + offY * offY), 0, share, dx * y > dy * x};
}

double UnitsForAMetre(int32_t y, int metresPerUnit) {
  return StretchAt({0, y * metresPerUnit}) / metresPerUnit;
}

}  // namespace

tPoint Projected(double latitude, double longitude, int metresPerUnit) {
  const double radius = kMercatorRadius / metresPerUnit;
  return {Rounded(longitude * kDegree * radius),
          Rounded(std::asinh(std::tan(std::clamp(latitude, -89.0, 89.0) * kDegree)) * radius)};
}

double LatitudeAt(double north) { return std::atan(std::sinh(north / kMercatorRadius)) / kDegree; }
double StretchAt(tPoint point) { return std::cosh(point.y / kMercatorRadius); }
double Distance(tPoint a, tPoint b) { return NearestOnStep(a, a, b).distance; }

tPoint Between(tPoint a, tPoint b, double share) {
  return {Rounded(std::lerp(a.x, b.x, share)), Rounded(std::lerp(a.y, b.y, share))};
}

tNearest Nearest(const tPath& path, tPoint to) {
  tNearest best;
  for (size_t i = 0; i + 1 < path.size(); ++i) {
    const tNearest here = NearestOnStep(path[i], path[i + 1], to);
    if (here.distance < best.distance) best = {here.distance, i, here.share, here.onTheLeft};
  }
  return best;
}

double SignedArea(const tPath& ring) {
  double twice = 0;
  for (size_t i = 1; i < ring.size(); ++i) {
    twice += (double(ring[i - 1].x) - ring[i].x) * (double(ring[i - 1].y) + ring[i].y);
  }
  return twice / 2;
}

bool Encloses(const tPath& ring, tPoint p) {
  bool inside = false;
  for (size_t i = 1; i < ring.size(); ++i) {
    const tPoint a = ring[i - 1], b = ring[i];
    if ((a.y > p.y) == (b.y > p.y)) continue;
    inside ^= p.x < std::lerp(a.x, b.x, double(p.y - a.y) / (b.y - a.y));
  }
  return inside;
}

bool Fills(const tPaths& rings, tPoint point) {
  return std::ranges::count_if(rings, [&](const tPath& ring) { return Encloses(ring, point); }) % 2;
}

std::vector<double> CrossingsAt(const tPaths& rings, int32_t y) {
  std::vector<double> crossings;
  for (const tPath& ring : rings) {
    for (size_t i = 1; i < ring.size(); ++i) {
      const tPoint a = ring[i - 1], b = ring[i];
      if ((a.y > y) != (b.y > y))
        crossings.push_back(std::lerp(a.x, b.x, double(y - a.y) / (b.y - a.y)));
    }
  }
  std::ranges::sort(crossings);
  return crossings;
}

tPoint JustInside(const tPath& ring) {
  const int32_t y = MiddleOf(ring).y;
  const std::vector<double> crossings = CrossingsAt({ring}, y);
  if (crossings.size() < 2) return ring.front();
  return {Rounded(std::min(crossings[0] + 1, (crossings[0] + crossings[1]) / 2)), y};
}

tPaths CutOut(tPaths& rings, tPaths holes) {
  // What lies in a hole comes after it.
  std::ranges::sort(holes, std::greater(), [](const tPath& h) { return std::abs(SignedArea(h)); });
  tPaths outside;
  for (tPath& hole : holes) {
    (Fills(rings, JustInside(hole)) ? rings : outside).push_back(std::move(hole));
  }
  return outside;
}

tBox BoxOf(const tPath& path) {
  tBox box;
  box.Add(path);
  return box;
}

tPoint MiddleOf(const tPath& path) {
  const tBox box = BoxOf(path);
  return Between({box.x0, box.y0}, {box.x1, box.y1}, 0.5);
}

tPath Simplified(const tPath& path, double tolerance, int metresPerUnit) {
  tPath kept;
  if (path.empty()) return kept;
  // Douglas and Peucker: `ends` are the points ahead that are known to stay.
  kept.push_back(path.front());
  std::vector<size_t> ends{path.size() - 1};
  for (size_t from = 0; !ends.empty();) {
    const size_t to = ends.back();
    size_t farthest = tolerance > 0 ? to : std::min(from + 1, to);
    double most = tolerance * UnitsForAMetre(std::min(std::abs(path[from].y), std::abs(path[to].y)),
                                             metresPerUnit);
    for (size_t i = from + 1; tolerance > 0 && i < to; ++i) {
      const double distance = NearestOnStep(path[from], path[to], path[i]).distance;
      if (distance > most) most = distance, farthest = i;
    }
    if (farthest != to) {
      ends.push_back(farthest);
      continue;
    }
    if (path[to] != kept.back()) kept.push_back(path[to]);
    from = to;
    ends.pop_back();
  }
  return kept;
}

tPaths Simplified(const tPaths& paths, double tolerance, double speck, int metresPerUnit) {
  tPaths kept;
  for (const tPath& path : paths) {
    const tBox box = BoxOf(path);
    if (path.empty()) continue;
    const double least = speck * UnitsForAMetre(box.y1, metresPerUnit);
    if (std::max(box.Width(), box.Height()) > least)
      kept.push_back(Simplified(path, tolerance, metresPerUnit));
  }
  return kept;
}

tPaths Joined(tPaths paths, bool mayTurn) {
  std::erase_if(paths, [](const tPath& path) { return path.size() < 2; });
  std::multimap<tPoint, size_t> byEnd;
  for (size_t i = 0; i < paths.size(); ++i) {
    byEnd.emplace(paths[i].front(), i);
    byEnd.emplace(paths[i].back(), i);
  }
  // Takes a path that goes on from the end of `whole`, which runs against the others if `turned`.
  const auto extend = [&](tPath& whole, bool turned) {
    if (whole.front() == whole.back()) return false;
    for (auto [entry, end] = byEnd.equal_range(whole.back()); entry != end; ++entry) {
      tPath& next = paths[entry->second];
      if (next.empty()) continue;
      const bool begins = next.front() == whole.back();
      if (!mayTurn && begins == turned) continue;
      if (!begins) std::ranges::reverse(next);
      whole.insert(whole.end(), next.begin() + 1, next.end());
      next.clear();
      return true;
    }
    return false;
  };
  tPaths joined;
  for (tPath& path : paths) {
    if (path.empty()) continue;
    tPath whole;
    whole.swap(path);
    for (bool turned : {false, true}) {
      while (extend(whole, turned)) continue;
      std::ranges::reverse(whole);
    }
    joined.push_back(std::move(whole));
  }
  return joined;
}

}  // namespace mapmaker
