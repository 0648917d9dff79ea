#include <cmath>

#include "core/kernel_lock.h"
#include "map/search/user/stored_places.h"
#include "userdata/data_storage_proxy.h"

namespace {

using tPoints = std::vector<tMercatorPoint>;

constexpr std::size_t kMostPoints = 30, kEnoughPoints = 20;
/** On the ground: no leg is cut shorter than the one, and no deviation below the other matters. */
constexpr double kShortestLegMetres = 50, kFinestMetres = 20;
constexpr double kLostFixMetres = 500;

struct tDeviation {
  std::int64_t metres = 0;
  int at = 0;
};

/** The point that is furthest from the chord between two others, measured along one axis. */
tDeviation Furthest(const tPoints& trail, int from, int to) {
  KernelSafePoint();
  const auto northOf = [&](int i) { return double(DifferenceY(trail[i].y, trail[to].y)); };
  const auto eastOf = [&](int i) { return double(DifferenceX(trail[i].x, trail[to].x)); };
  const double slope = eastOf(from) == 0 ? 1e10 : northOf(from) / eastOf(from);
  tDeviation furthest{0, from};
  for (int i = from; i < to; ++i) {
    const double off = std::abs(slope) > 1 ? std::trunc(northOf(i) / slope) - eastOf(i)
                                           : std::trunc(eastOf(i) * slope) - northOf(i);
    const auto metres = static_cast<std::int64_t>(std::abs(off));
    if (metres > furthest.metres) furthest = {metres, i};
  }
  return furthest;
}

struct tLine {
  tPoints points;
  /** The largest deviation below the tolerance: what a finer line could mend. */
  std::int64_t leftOver = 0;
};

/** Nothing when it would take too many points. */
std::optional<tLine> Follow(const tPoints& trail, std::int64_t tolerance,
                            std::int64_t shortestLeg) {
  const int last = static_cast<int>(trail.size()) - 1;
  const auto areApart = [&](int a, int b) {
    return std::llabs(DifferenceY(trail[a].y, trail[b].y)) >= shortestLeg ||
           std::llabs(DifferenceX(trail[a].x, trail[b].x)) >= shortestLeg;
  };
  tLine line{{trail.front()}};
  int from = 0;
  do {
    int to = last;
    tDeviation off = Furthest(trail, from, to);
    while (off.metres > tolerance && off.at != from && areApart(from, off.at)) {
      to = off.at;
      off = Furthest(trail, from, to);
    }
    if (off.metres < tolerance) line.leftOver = std::max(line.leftOver, off.metres);
    if (line.points.size() == kMostPoints) return std::nullopt;
    line.points.push_back(trail[to]);
    from = to;
  } while (from != last);
  return line;
}

tTrailPoints ReadTrail(int trail) {
  const tDataStorageProxy store;
  const auto lock = store->Lock();
  return store->GetTrailPoints(trail, 0, store->GetTrailPointCount(trail)).value_or(tTrailPoints());
}

/** The longest stretch that the boat has sailed without a gap. One that is as short as this is a fix
 *  that was lost for a moment, and the trail goes on. */
tPoints LongestStretch(const tTrailPoints& trail, double mostGap) {
  std::pair<int, int> longest;
  double most = -1, length = 0;
  for (int start = 0, i = 1; i <= trail.Count(); ++i) {
    const bool isEnd = i == trail.Count();
    const auto& here = trail.points[isEnd ? i - 1 : i];
    const auto& before = trail.points[i - 1];
    const double way = std::hypot(DifferenceX(before.x, here.x), DifferenceY(before.y, here.y));
    if (!isEnd && (trail.IsConnected(i) || way <= mostGap)) {
      length += way;
      continue;
    }
    if (length > most) {
      most = length;
      longest = {start, i};
    }
    start = i;
    length = 0;
  }
  return {trail.points.begin() + longest.first, trail.points.begin() + longest.second};
}

}  // namespace

std::vector<tMercatorPoint> SimplifyTrail(int id) {
  const tTrailPoints all = ReadTrail(id);
  if (all.points.empty()) return {};
  const double stretch = 1 / std::max(std::cos(tLatLon(all.points.front()).lat), 0.01);
  tPoints trail = LongestStretch(all, kLostFixMetres * stretch);
  const auto shortestLeg = static_cast<std::int64_t>(kShortestLegMetres * stretch);
  const auto finest = static_cast<std::int64_t>(kFinestMetres * stretch);

  const auto coarsest = [&] {
    return std::max(Furthest(trail, 0, int(trail.size()) - 1).metres / 2, finest);
  };
  // With too many turns only its last part is followed, at whose end the boat may be: a straight line
  // home could lead across land.
  while (!Follow(trail, coarsest(), shortestLeg)) {
    trail.erase(trail.begin(), trail.begin() + std::ssize(trail) / 4);
  }

  // Ever finer lines, until one has points enough or the next would have too many.
  tPoints best;
  std::int64_t tolerance = coarsest();
  while (const std::optional<tLine> line = Follow(trail, tolerance, shortestLeg)) {
    best = line->points;
    if (line->leftOver <= finest || best.size() >= kEnoughPoints) break;
    tolerance = line->leftOver / 2 >= 2 * finest ? line->leftOver / 2 : finest;
  }
  return best;
}
