#include <algorithm>
#include <cmath>
#include <optional>
#include <queue>
#include <ranges>
#include <utility>

#include "core/geo/segment.h"
#include "core/kernel_lock.h"
#include "core/lengths.h"
#include "map/search/user/line_net.h"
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
/** So far from where she was the recorder may draw a line. Two that are as near lie on one another. */
constexpr double kLineMetres = 20 * kMetresPerFoot;
/** As far apart a boat lies at her berth from one trip to the next. Further off may be across a mole. */
constexpr double kBerthMetres = 30;
/** From further off nobody means the part of a trail that lies nearest. */
constexpr double kFarMetres = 10'000;

struct tDeviation {
  int metres = 0;
  int at = 0;
};

/** Of the points that a leg of the way can lead to from both of two others, the one that is furthest
 *  from the line between them. */
tDeviation Furthest(const tPoints& trail, int from, int to, double shortestLeg) {
  KernelSafePoint();
  const auto areApart = [&](int a, int b) {
    return std::llabs(DifferenceY(trail[a].y, trail[b].y)) >= shortestLeg ||
           std::llabs(DifferenceX(trail[a].x, trail[b].x)) >= shortestLeg;
  };
  tDeviation furthest{0, from};
  for (int i = from; i < to; ++i) {
    const int metres = DistanceToSegment(trail[from], trail[to], trail[i]).distance;
    if (metres > furthest.metres && areApart(from, i) && areApart(i, to)) furthest = {metres, i};
  }
  return furthest;
}

struct tLine {
  tPoints points;
  /** It leaves the trail by more than the shortest leg. */
  bool hasTooManyTurns = false;
};

/** With the turns that lie furthest off it, until none matters or a route would hold no more. */
tLine Follow(const tPoints& trail, double scale, int most) {
  const double shortestLeg = kShortestLegMetres * scale, finest = kFinestMetres * scale;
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
  tLine line{.points = {}, .hasTooManyTurns = legs.top().off.metres > shortestLeg};
  for (const int turn : turns) line.points.push_back(trail[turn]);
  return line;
}

/** Tells how far places are from the boat, which is far from all when nobody knows where she is. */
auto DistanceToBoat() {
  const tGpsFix fix = PresentNow().nav.fix;
  const auto boat = fix.valid ? std::optional(tMercatorPoint(fix.Position())) : std::nullopt;
  return
      [boat](const tMercatorPoint& place) { return boat ? MapDistance(*boat, place) : HUGE_VAL; };
}

tTrailPoints ReadTrail(int trail) {
  const tDataStorageProxy store;
  const auto lock = store->Lock();
  return store->GetTrailPoints(trail, 0, store->GetTrailPointCount(trail)).value_or(tTrailPoints());
}

/** From one point of a trail up to another. */
struct tStretch {
  int first = 0, last = 0;
  double length = 0;
};

tTrailPoints Part(const tTrailPoints& trail, const tStretch& stretch) {
  const int first = stretch.first, end = stretch.last + 1;
  return {{trail.points.begin() + first, trail.points.begin() + end},
          {trail.connected.begin() + first, trail.connected.begin() + end}};
}

/** Without a gap that is longer than `mostGap`, since any other way would begin across what lies between:
 *  the longest, but on the way back from the trail's end the last one that is longer than that. */
tStretch StretchToFollow(const tTrailPoints& trail, double mostGap, bool leadsBack) {
  tStretch chosen, newest;
  for (int i = 1; i < trail.Count(); ++i) {
    const double way = MapDistance(trail.points[i - 1], trail.points[i]);
    if (trail.IsConnected(i) || way <= mostGap) {
      newest.length += way;
    } else {
      newest = {.first = i};
    }
    newest.last = i;
    const bool isWayBack = leadsBack && newest.length > mostGap;
    if (isWayBack || newest.length > chosen.length) chosen = newest;
  }
  return chosen;
}

/** Where the unit went off or on, once for as long as she stayed, since a weak receiver keeps losing its fix.
 *  A trail begins at home, which counts twice, unless it is full and has lost its beginning. */
std::vector<int> Stops(const tTrailPoints& trail, double berth) {
  std::vector<int> stops(trail.IsConnected(0) ? 1 : 2, 0);
  bool hasLeft = false;
  for (int i = 1; i < trail.Count(); ++i) {
    hasLeft |= MapDistance(trail.points[stops.back()], trail.points[i]) > berth;
    if (trail.IsConnected(i)) continue;
    if (std::exchange(hasLeft, false)) {
      stops.insert(stops.end(), {i - 1, i});
    } else {
      stops.back() = i;
    }
  }
  stops.push_back(trail.Count() - 1);
  return stops;
}

/** Home is where most of the stops lie, and of equal places the earliest. */
std::vector<int> StopsAtHome(const tTrailPoints& trail, const std::vector<int>& stops,
                             double berth) {
  std::vector<int> home;
  for (const int stop : stops) {
    KernelSafePoint();
    std::vector<int> here;
    std::ranges::copy_if(stops, std::back_inserter(here), [&](int other) {
      return MapDistance(trail.points[stop], trail.points[other]) <= berth;
    });
    if (here.size() > home.size()) home = std::move(here);
  }
  return home;
}

/** The last tour that led further from home than `near`; nothing for who has been as far since. */
tPoints LastTour(const tTrailPoints& trail, const std::vector<int>& home, double near) {
  int away = trail.Count() - 1;
  while (away >= 0 && MapDistance(trail.points[home.back()], trail.points[away]) <= near) --away;
  if (away < 0 || away > home.back()) return {};
  // The first night in a bay makes a home of it: the tour is then the way there.
  const auto back = std::ranges::upper_bound(home, away);
  const tTrailPoints tour = Part(trail, {back == home.begin() ? 0 : *std::prev(back), *back});
  return Part(tour, StretchToFollow(tour, near, false)).points;
}

/** The shortest way over water that she has sailed. Who is still at home gets the last tour. */
tPoints WayHome(const tTrailPoints& trail, double scale) {
  const double near = kLostFixMetres * scale, berth = kBerthMetres * scale;
  const std::vector<int> stops = Stops(trail, berth), home = StopsAtHome(trail, stops, berth);
  tPoints tour = LastTour(trail, home, near);
  const bool isAtHome = home.back() == trail.Count() - 1;
  if (tour.empty() && isAtHome) tour = LastTour(trail, home, berth);  // on a small pond
  if (!tour.empty()) return tour;

  std::vector<tLineNet::tLine> lines;
  for (int i = 1; i < trail.Count(); ++i) {
    const bool isGap = !trail.IsConnected(i);
    if (isGap && MapDistance(trail.points[i - 1], trail.points[i]) > near) continue;
    // On an earlier trip there may have been more water.
    lines.push_back({i - 1, i, isGap ? 100.0 : i > home.back() ? 1 : 10});
  }
  tLineNet net(trail.points, lines, kLineMetres * scale);
  net.JoinNearby(stops, berth);
  const tStretch newest = StretchToFollow(trail, near, true);
  const tPoints way = net.CheapestWay(home, newest.last);
  // No way leads to the house where the unit was first tried: home is then a place of the last stretch.
  return way.empty() ? WayHome(Part(trail, newest), scale) : way;
}

/** How many points of a trail lie ahead of the boat: all when she sets out from its first one or is far
 *  off, none at its last one, however often she has been there before. */
std::ptrdiff_t PointsAhead(const tPoints& trail, double near, double far) {
  const auto distance = DistanceToBoat();
  const auto off = [&](const tMercatorPoint& place) { return std::max(distance(place), near); };
  const auto backwards = trail | std::views::reverse;
  const auto nearest = std::ranges::min_element(backwards, {}, off);
  if (off(trail.front()) <= near || off(*nearest) > far) return std::ssize(trail) - 1;
  return nearest - backwards.begin();
}

}  // namespace

std::vector<tMercatorPoint> SimplifyTrail(int id, int most) {
  const tTrailPoints trail = ReadTrail(id);
  if (trail.points.empty()) return {};
  const double scale = 1 / std::max(std::cos(tLatLon(trail.points.front()).lat), 0.01);
  const double near = kLostFixMetres * scale;
  const auto follow = [&](const tPoints& way) {
    return Follow(way, scale, std::min(most, tRouteList::kPointLimit));
  };

  std::ptrdiff_t ahead = 0;
  tPoints way;
  if (id == kActiveTrail.Load().id) {
    way = WayHome(trail, scale);
  } else {
    const bool leadsBack = DistanceToBoat()(trail.points.back()) <= near;
    const tTrailPoints stretch = Part(trail, StretchToFollow(trail, near, leadsBack));
    way = stretch.points;
    ahead = PointsAhead(way, near, kFarMetres * scale);
    if (ahead == 0 && follow(way).hasTooManyTurns) way = WayHome(stretch, scale);
  }
  // With still too many only the part where she is is followed: a straight line could lead across land.
  tLine line = follow(way);
  for (; line.hasTooManyTurns; line = follow(way)) {
    const auto part = std::max<std::ptrdiff_t>(std::ssize(way) / 4, 1);
    if (ahead < std::ssize(way) / 2) {
      way.erase(way.begin(), way.begin() + part);
    } else {
      way.resize(way.size() - part);
      ahead -= part;
    }
  }
  return line.points;
}
