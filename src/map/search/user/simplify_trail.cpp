#include <algorithm>
#include <cmath>
#include <optional>
#include <queue>
#include <ranges>

#include "core/geo/rounding.h"
#include "core/kernel_lock.h"
#include "map/search/user/stored_places.h"
#include "nav/present.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/route_list.h"
#include "userdata/settings/trail_recording.h"

namespace {

using tPoints = std::vector<tMercatorPoint>;

/** On the ground: no leg is cut shorter than the one, nor does the way leave the trail by more, and no
 *  deviation below the other matters. */
constexpr double kShortestLegMetres = 50, kFinestMetres = 20;
/** A gap that is as short as this is a fix that was lost for a moment, and the trail goes on. */
constexpr double kLostFixMetres = 500;
/** As far apart a boat lies at her berth from one trip to the next. Further off may be across a mole. */
constexpr double kBerthMetres = 30;

struct tDeviation {
  std::int64_t metres = 0;
  int at = 0;
};

/** Of the points that a leg of the way can lead to from both of two others, the one that is furthest
 *  from their chord, measured along one axis. */
tDeviation Furthest(const tPoints& trail, int from, int to, std::int64_t shortestLeg) {
  KernelSafePoint();
  const auto areApart = [&](int a, int b) {
    return std::llabs(DifferenceY(trail[a].y, trail[b].y)) >= shortestLeg ||
           std::llabs(DifferenceX(trail[a].x, trail[b].x)) >= shortestLeg;
  };
  const auto northOf = [&](int i) { return double(DifferenceY(trail[i].y, trail[to].y)); };
  const auto eastOf = [&](int i) { return double(DifferenceX(trail[i].x, trail[to].x)); };
  const double slope = eastOf(from) == 0 ? 1e10 : northOf(from) / eastOf(from);
  tDeviation furthest{0, from};
  for (int i = from; i < to; ++i) {
    const double off = std::abs(slope) > 1 ? std::trunc(northOf(i) / slope) - eastOf(i)
                                           : std::trunc(eastOf(i) * slope) - northOf(i);
    const auto metres = static_cast<std::int64_t>(std::abs(off));
    if (metres > furthest.metres && areApart(from, i) && areApart(i, to)) furthest = {metres, i};
  }
  return furthest;
}

struct tLine {
  tPoints points;
  /** How far it leaves the trail. */
  std::int64_t off = 0;
};

/** With the turns that lie furthest off it, until none matters or a route would hold no more. */
tLine Follow(const tPoints& trail, std::int64_t finest, std::int64_t shortestLeg, int most) {
  struct tLeg {
    int from, to;
    tDeviation off;
    bool operator<(const tLeg& other) const { return off.metres < other.off.metres; }
  };
  std::priority_queue<tLeg> legs;
  const auto add = [&](int from, int to) {
    legs.push({from, to, Furthest(trail, from, to, shortestLeg)});
  };
  std::vector<int> turns{0, static_cast<int>(trail.size()) - 1};
  add(turns[0], turns[1]);
  while (legs.top().off.metres > finest && std::ssize(turns) < most) {
    const tLeg leg = legs.top();
    legs.pop();
    turns.push_back(leg.off.at);
    add(leg.from, leg.off.at);
    add(leg.off.at, leg.to);
  }
  std::ranges::sort(turns);
  tLine line{.points = {}, .off = legs.top().off.metres};
  for (const int turn : turns) line.points.push_back(trail[turn]);
  return line;
}

double Distance(const tMercatorPoint& a, const tMercatorPoint& b) {
  return std::hypot(DifferenceX(a.x, b.x), DifferenceY(a.y, b.y));
}

/** Tells how far places are from the boat, which is far from all when nobody knows where she is. */
auto DistanceToBoat() {
  const tGpsFix fix = PresentNow().nav.fix;
  const auto boat = fix.valid ? std::optional(tMercatorPoint(fix.Position())) : std::nullopt;
  return [boat](const tMercatorPoint& place) { return boat ? Distance(*boat, place) : HUGE_VAL; };
}

/** Where the leg from `a` to `b` crosses that from `c` to `d`. */
std::optional<tMercatorPoint> Crossing(const tMercatorPoint& a, const tMercatorPoint& b,
                                       const tMercatorPoint& c, const tMercatorPoint& d) {
  const double east = DifferenceX(a.x, b.x), north = DifferenceY(a.y, b.y);
  const double otherEast = DifferenceX(c.x, d.x), otherNorth = DifferenceY(c.y, d.y);
  const double toEast = DifferenceX(a.x, c.x), toNorth = DifferenceY(a.y, c.y);
  const double turn = east * otherNorth - north * otherEast;
  const double part = (toEast * otherNorth - toNorth * otherEast) / turn;
  const double otherPart = (toEast * north - toNorth * east) / turn;
  if (!(part >= 0 && part <= 1 && otherPart >= 0 && otherPart <= 1)) return std::nullopt;
  return tMercatorPoint(RoundToInt32(a.y + north * part),
                        tMercatorPoint::Wrapped(RoundToInt32(a.x + east * part)));
}

/** The point of the line from `berth` on that lies furthest from there. */
int Outermost(const tTrailPoints& trail, int berth) {
  int outermost = berth;
  const auto out = [&](int i) { return Distance(trail.points[berth], trail.points[i]); };
  for (int i = berth + 1; i < trail.Count() && trail.IsConnected(i); ++i) {
    if (out(i) > out(outermost)) outermost = i;
  }
  return outermost;
}

/** The trail without the rounds on which she came back to it. The places where the unit was switched on
 *  stay, since one of them is home, and so does the furthest that she then went. */
tPoints WithoutRounds(const tTrailPoints& trail) {
  tPoints way;
  int kept = 0, outermost = 0;
  for (int next = 0; next < trail.Count(); ++next) {
    KernelSafePoint();
    const tMercatorPoint& here = trail.points[next];
    if (next == 0 || !trail.IsConnected(next)) {
      kept = static_cast<int>(way.size());
      outermost = Outermost(trail, next);
    }
    for (int i = static_cast<int>(way.size()) - 3; i >= kept; --i) {
      const auto crossing = Crossing(way.back(), here, way[i], way[i + 1]);
      if (!crossing) continue;
      way.resize(i + 1);
      way.push_back(*crossing);
    }
    if (next == outermost) kept = static_cast<int>(way.size());
    way.push_back(here);
  }
  return way;
}

tTrailPoints ReadTrail(int trail) {
  const tDataStorageProxy store;
  const auto lock = store->Lock();
  return store->GetTrailPoints(trail, 0, store->GetTrailPointCount(trail)).value_or(tTrailPoints());
}

/** The way that she has come from her berth, without the trips before that ended where they had begun. */
tTrailPoints SinceBerth(const tTrailPoints& trail, double berth, double near) {
  const auto isOnePlace = [&](int a, int b) {
    return Distance(trail.points[a], trail.points[b]) <= berth;
  };
  // Where the unit went off and where it came on, since a receiver may find itself only outside the
  // harbour. A trip is an earlier one once she has left her berth again.
  std::vector<int> stops{0};
  for (int i = 1; i < trail.Count(); ++i) {
    const bool hasLeft = !trail.IsConnected(i) && !isOnePlace(i, Outermost(trail, i));
    if (hasLeft) stops.insert(stops.end(), {i - 1, i});
  }
  // A full trail has lost where it began, and one whose first fix came late begins outside the harbour.
  // Home is then where she has stopped most often. A single stop counts twice.
  int home = 0;
  std::ptrdiff_t most = 2;
  for (const int stop : stops) {
    KernelSafePoint();
    const auto times =
        std::ranges::count_if(stops, [&](int other) { return isOnePlace(stop, other); });
    if (times > most) most = times, home = stop;
  }
  if (!trail.IsConnected(0) && Distance(trail.points[0], trail.points[home]) > near) home = 0;

  tTrailPoints way;
  for (int i = home; i < trail.Count(); ++i) {
    KernelSafePoint();
    way.Append(trail.points[i], trail.IsConnected(i));
    if (!std::ranges::binary_search(stops, i)) continue;
    // The way goes on where she left for the last time, perhaps from a little further along the quay.
    const int last = *std::ranges::find_if(stops | std::views::reverse,
                                           [&](int stop) { return isOnePlace(stop, i); });
    i = std::max(i, last - 1);
  }
  return way;
}

/** Without a gap that is longer than `mostGap`, since any other way would begin across what lies between:
 *  the longest, but on the way back from the trail's end the last one that is longer than that. */
tTrailPoints StretchToFollow(const tTrailPoints& trail, double mostGap, bool leadsBack) {
  struct tStretch {
    int begin = 0, end = 1;
    double length = 0;
  } chosen, last;
  for (int i = 1; i < trail.Count(); ++i) {
    const double way = Distance(trail.points[i - 1], trail.points[i]);
    if (trail.IsConnected(i) || way <= mostGap) {
      last.length += way;
    } else {
      last = {.begin = i};
    }
    last.end = i + 1;
    const bool isWayBack = leadsBack && last.length > mostGap;
    if (isWayBack || last.length > chosen.length) chosen = last;
  }
  return {{trail.points.begin() + chosen.begin, trail.points.begin() + chosen.end},
          {trail.connected.begin() + chosen.begin, trail.connected.begin() + chosen.end}};
}

/** The point of a trail where she is: its first one, from which she sets out, or its last one, however
 *  often she has been there before, or the nearest. */
std::ptrdiff_t PointOfBoat(const tPoints& trail, double near) {
  const auto distance = DistanceToBoat();
  if (distance(trail.front()) <= near) return 0;
  const auto off = [&](const tMercatorPoint& place) { return std::max(distance(place), near); };
  return std::ranges::min_element(trail | std::views::reverse, {}, off).base() - trail.begin() - 1;
}

}  // namespace

std::vector<tMercatorPoint> SimplifyTrail(int id, int most) {
  tTrailPoints sailed = ReadTrail(id);
  if (sailed.points.empty()) return {};
  const double stretch = 1 / std::max(std::cos(tLatLon(sailed.points.front()).lat), 0.01);
  const double near = kLostFixMetres * stretch;
  const bool isWayHome = id == kActiveTrail.Load().id;
  if (isWayHome) sailed = SinceBerth(sailed, kBerthMetres * stretch, near);
  const bool leadsBack = isWayHome || DistanceToBoat()(sailed.points.back()) <= near;
  sailed = StretchToFollow(sailed, near, leadsBack);

  const auto shortestLeg = static_cast<std::int64_t>(kShortestLegMetres * stretch);
  const auto finest = static_cast<std::int64_t>(kFinestMetres * stretch);
  most = std::min(most, tRouteList::kPointLimit);
  const auto follow = [&](const tPoints& trail) {
    return Follow(trail, finest, shortestLeg, most);
  };
  tPoints trail = sailed.points;
  tLine line = follow(trail);
  if (line.off <= shortestLeg) return line.points;

  // With too many turns the way back leaves out the rounds that were sailed, as in fishing.
  auto boat = isWayHome ? std::ssize(trail) - 1 : PointOfBoat(trail, near);
  if (boat == std::ssize(trail) - 1) {
    trail = WithoutRounds(sailed);
    boat = std::ssize(trail) - 1;
    line = follow(trail);
  }
  // With still too many only the part where she is is followed: a straight line could lead across land.
  while (line.off > shortestLeg) {
    const auto part = std::max<std::ptrdiff_t>(std::ssize(trail) / 4, 1);
    if (boat < std::ssize(trail) / 2) {
      trail.resize(trail.size() - part);
    } else {
      trail.erase(trail.begin(), trail.begin() + part);
      boat -= part;
    }
    line = follow(trail);
  }
  return line.points;
}
