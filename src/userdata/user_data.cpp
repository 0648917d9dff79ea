#include "userdata/user_data.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <ranges>
#include <set>
#include <tuple>
#include <utility>

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "userdata/data_storage.h"
#include "userdata/settings/trail_recording.h"
#include "userdata/vessel_call.h"

namespace {

/** Empty when somebody has just deleted the trail. */
tUserData::tTrail TrailOf(const tDataStorage& store, int id) {
  const auto lock = store.Lock();
  return {store.GetTrailName(id), store.GetTrailStyle(id), store.GetTrailVisible(id),
          store.GetTrailMaxPoints(id),
          store.GetTrailPoints(id, 0, store.GetTrailPointCount(id)).value_or(tTrailPoints())};
}
/** With the waypoints' ids as points. */
tUserData::tRoute RouteOf(const tDataStorage& store, int id) {
  const auto lock = store.Lock();
  tUserData::tRoute route{store.GetRouteName(id), store.GetRouteReversed(id), {}};
  for (int i = 0; i < store.GetRoutePointCount(id); ++i) {
    route.points.push_back(store.GetRoutePoint(id, i));
  }
  return route;
}

// ---- what is the same

/** A place that came over the network has lost up to 4 cm, which are as many steps of the map. */
constexpr int kSamePlace = 4;

bool IsSamePlace(const tMercatorPoint& a, const tMercatorPoint& b) {
  return std::abs(DifferenceY(a.y, b.y)) <= kSamePlace &&
         std::abs(DifferenceX(a.x, b.x)) <= kSamePlace;
}

/** One waypoint with all that the two tell, when they are the same. */
std::optional<tWaypoint> Joined(const tWaypoint& stored, const tWaypoint& added) {
  if (stored.name != added.name || !IsSamePlace(stored.position, added.position)) {
    return std::nullopt;
  }
  tWaypoint joined = stored;
  const auto join = [](auto& value, const auto& other, const auto& none) {
    if (value == none) value = other;
    return other == none || value == other;
  };
  if (!join(joined.symbol, added.symbol, tWaypoint::kDefaultSymbol) ||
      !join(joined.altitude, added.altitude, tWaypoint::kNoAltitude) ||
      !join(joined.depth, added.depth, tWaypoint::kNoDepth) ||
      !join(joined.comment, added.comment, tString())) {
    return std::nullopt;
  }
  join(joined.time, added.time, 0);
  // The user's own one stays when its last route goes.
  if (added.kind == tWaypointKind::User) joined.kind = added.kind;
  return joined;
}

/** "Day 1 2" was "Day 1" before it came to a unit that had another. */
bool IsNumbered(const tString& name, const tString& plain) {
  const int number = name.Mid(plain.Length(), name.Length() - 1).ToInt();
  const bool canBe = number > 1 && number <= tRouteList::kLimit;  // and is no year
  return canBe && name == plain + " " + IntText(number);
}

auto ValueOf(const tUserIcon& icon) {
  return std::tuple(icon.position.y, icon.position.x, icon.symbol);
}

/** Adds items to the store, and can take back all that it has added. */
class tAdder {
 public:
  explicit tAdder(tDataStorage& store) : store(store) {}

  tAddedUserData Add(const tUserData& data) {
    if (!AddWaypoints(data) || !AddRoutes(data) || !AddTrails(data) || !AddIcons(data)) {
      TakeBack();
      return {.result = result};
    }
    // A route that was left out leaves points behind that are of no use without it.
    for (const int id : waypoints) store.FreeWaypoint(id);
    for (const auto& [id, before] : changed) {
      const auto now = store.GetWaypoint(id);
      if (now && now->position != before.position) WaypointMoved().Tell(id);
    }
    return {.result = kStored, .leftOut = leftOut};
  }

 private:
  /** An item for which no number is left is left out. Any other refusal is the end. */
  bool GoesOn(tStoreResult answer) {
    if (answer != kRefused) result = answer;
    return result == kStored;
  }

  /** By their way north. */
  using tWaypointPlaces = std::multimap<std::int64_t, int>;

  /** A stored waypoint that is the same as an added one. */
  struct tSame {
    int id;
    tWaypoint stored;
    tWaypoint joined;  // with what is known by the added one
  };

  /** Rather one that is equal in all than one that lacks something. */
  std::optional<tSame> SameAtItsPlace(const tWaypoint& waypoint,
                                      const tWaypointPlaces& places) const {
    const std::int64_t y = waypoint.position.y;
    std::optional<tSame> same;
    const auto end = places.upper_bound(y + kSamePlace);
    for (auto near = places.lower_bound(y - kSamePlace); near != end; ++near) {
      const auto stored = store.GetWaypoint(near->second);
      const auto joined = stored ? Joined(*stored, waypoint) : std::nullopt;
      if (joined && (!same || stored == waypoint)) same = {near->second, *stored, *joined};
      if (stored == waypoint) break;
    }
    return same;
  }

  std::optional<tSame> SameCall(const tWaypoint& call) const {
    for (int i = 0; i < store.GetWaypointCount(); ++i) {
      const int id = store.GetWaypointAt(i);
      const auto stored = store.GetWaypoint(id);
      const auto latest = stored ? LatestCall(*stored, call) : std::nullopt;
      if (latest) return tSame{id, *stored, *latest};
    }
    return std::nullopt;
  }

  bool AddWaypoints(const tUserData& data) {
    tWaypointPlaces places;
    for (int i = 0; i < store.GetWaypointCount(); ++i) {
      const int id = store.GetWaypointAt(i);
      if (const auto waypoint = store.GetWaypoint(id)) places.emplace(waypoint->position.y, id);
    }
    for (const tWaypoint& waypoint : data.waypoints) {
      std::optional<tSame> same = SameAtItsPlace(waypoint, places);
      if (!same && waypoint.IsCall()) same = SameCall(waypoint);
      int id = same ? same->id : kNoItem;
      if (!same) {
        if (!GoesOn(store.AddWaypoint(waypoint, id))) return false;
        id == kNoItem ? void(++leftOut.waypoints) : waypoints.push_back(id);
      } else if (same->joined != same->stored) {
        if (!GoesOn(store.SetWaypoint(id, same->joined))) return false;
        changed.emplace_back(id, same->stored);
      }
      ids.push_back(id);
    }
    return true;
  }

  /** Points that are the same, though perhaps not one waypoint, make the same route. */
  bool IsSameRoute(int id, const tUserData::tRoute& route) const {
    const tString name = store.GetRouteName(id);
    const bool hasItsName =
        name == route.name || IsNumbered(name, route.name) || IsNumbered(route.name, name);
    if (!hasItsName) return false;
    const auto isSame = [this](int a, int b) {
      if (a == b) return true;
      auto one = store.GetWaypoint(a), other = store.GetWaypoint(b);
      if (!one || !other) return false;
      // Two routes can share a point, and each numbers it anew when it changes.
      if (one->IsNumbered() && other->IsNumbered()) one->name = other->name;
      return Joined(*one, *other).has_value();
    };
    tUserData::tRoute there = RouteOf(store, id);
    // Who sails back along it has turned it round since.
    if (there.reversed != route.reversed) std::ranges::reverse(there.points);
    return std::ranges::equal(there.points, route.points, isSame);
  }

  bool AddRoutes(const tUserData& data) {
    std::vector<int> others;  // were stored before, and are none of the data's so far
    for (int i = 0; i < store.GetRouteCount(); ++i) others.push_back(store.GetRouteAt(i));
    std::vector<tUserData::tRoute> added = data.routes;
    // Free names first, or "Leg 2" would find its own given to another "Leg".
    std::ranges::stable_partition(added, [&](const tUserData::tRoute& route) {
      return store.GetFreeRouteName(route.name) == route.name;
    });
    for (tUserData::tRoute& route : added) {
      for (int& point : route.points) point = ids[point];
      const auto same =
          std::ranges::find_if(others, [&](int id) { return IsSameRoute(id, route); });
      if (same != others.end()) {
        others.erase(same);
        continue;
      }
      int id = kNoItem;
      const bool isWhole = std::ranges::find(route.points, kNoItem) == route.points.end() &&
                           route.points.size() <= tRouteList::kPointLimit;
      if (isWhole && !GoesOn(store.AddRoute(id))) return false;
      if (id == kNoItem) {
        ++leftOut.routes;
        continue;
      }
      routes.push_back(id);
      store.SetRouteReversed(id, route.reversed);  // before there is an order to be turned round
      for (std::size_t i = 0; i < route.points.size(); ++i) {
        store.InsertRoutePoint(id, static_cast<int>(i), route.points[i]);
      }
      // The next that the unit makes takes the place of all that are called so.
      const bool isPassing = route.name == Tr("(Home)") || route.name == Tr("Temporary Route");
      const tString name = isPassing ? route.name : store.GetFreeRouteName(route.name);
      if (!GoesOn(store.SetRouteName(id, name))) return false;
    }
    return true;
  }

  std::vector<int> TrailsNamed(const tString& name) const {
    std::vector<int> named;
    for (int i = 0; i < store.GetTrailCount(); ++i) {
      const int id = store.GetTrailAt(i);
      if (store.GetTrailName(id) == name) named.push_back(id);
    }
    return named;
  }

  bool HasTrail(const tUserData::tTrail& trail) const {
    return std::ranges::any_of(TrailsNamed(trail.name), [&](int id) {
      const tUserData::tTrail stored = TrailOf(store, id);
      const bool isFull = stored.track.Count() >= stored.maxPoints;  // and loses what is oldest
      return LiesIn(trail.track, stored.track, isFull);
    });
  }

  /** A stored one that has gone on as this one, but for the one that goes on here. A point alone may
   *  lie where another way led, too. */
  int BeginningOf(const tUserData::tTrail& trail) const {
    for (const int id : TrailsNamed(trail.name)) {
      if (id == kActiveTrail.Load().id) continue;
      const tTrailPoints track = TrailOf(store, id).track;
      if (track.Count() > 1 && LiesIn(track, trail.track, false)) return id;
    }
    return kNoItem;
  }

  bool AddTrails(const tUserData& data) {
    for (const tUserData::tTrail& trail : data.trails) {
      if (HasTrail(trail)) continue;
      int id = BeginningOf(trail);
      if (id != kNoItem) {
        replaced.emplace_back(id, TrailOf(store, id));
      } else {
        if (!GoesOn(store.AddTrail(id))) return false;
        if (id == kNoItem) {
          ++leftOut.trails;
          continue;
        }
        trails.push_back(id);
      }
      if (!GoesOn(Put(id, trail))) return false;
    }
    return true;
  }

  tStoreResult Put(int id, const tUserData::tTrail& trail) {
    {
      const auto lock = store.Lock();
      store.SetTrailStyle(id, trail.style);
      store.SetTrailVisible(id, trail.visible);
      store.SetTrailMaxPoints(id, 0);  // what was there goes
      store.SetTrailMaxPoints(id, trail.maxPoints);
      store.AppendTrailPoints(id, trail.track);
    }
    const tStoreResult named = store.SetTrailName(id, trail.name);
    return named == kStored ? store.SaveTrail(id) : named;
  }

  bool AddIcons(const tUserData& data) {
    std::set<std::tuple<int, int, int>> known;
    for (int i = 0; i < store.GetIconCount(); ++i) {
      if (const auto icon = store.GetIcon(i)) known.insert(ValueOf(*icon));
    }
    for (const tUserIcon& icon : data.icons) {
      int position;
      if (known.contains(ValueOf(icon))) continue;
      if (!GoesOn(store.AddIcon(icon, position))) return false;
      ++icons;
    }
    return true;
  }

  void TakeBack() {
    for (const auto& [id, waypoint] : changed | std::views::reverse)
      store.SetWaypoint(id, waypoint);
    for (const auto& [id, trail] : replaced | std::views::reverse) Put(id, trail);
    for (const int id : routes) store.DeleteRoute(id);
    for (const int id : waypoints) store.DeleteWaypoint(id);
    for (const int id : trails) store.DeleteTrail(id);
    for (; icons > 0; --icons) store.DeleteIcon(store.GetIconCount() - 1);
  }

  tDataStorage& store;
  std::vector<int> ids;                        // of the data's waypoints in the store
  std::vector<int> waypoints, routes, trails;  // what was added
  int icons = 0;
  std::vector<std::pair<int, tWaypoint>> changed;  // what they were before
  std::vector<std::pair<int, tUserData::tTrail>> replaced;
  tUserDataCount leftOut;
  tStoreResult result = kStored;
};

}  // namespace

tNews<int>& WaypointMoved() {
  static tNews<int> news;
  return news;
}

tUserData CopyUserData(const tDataStorage& store, int sections) {
  tUserData data;
  std::map<int, int> positions;  // of waypoints in the copy
  const auto copyWaypoint = [&](int id) {
    const auto [place, isNew] = positions.emplace(id, data.waypoints.size());
    if (isNew) data.waypoints.push_back(*store.GetWaypoint(id));
    return place->second;
  };

  auto lock = store.Lock();  // so that routes and waypoints belong together
  for (int i = 0; i < store.GetWaypointCount() && (sections & kWaypointSection) != 0; ++i) {
    const int id = store.GetWaypointAt(i);
    if (store.GetWaypoint(id)->kind == tWaypointKind::User) copyWaypoint(id);
  }
  for (int i = 0; i < store.GetRouteCount() && (sections & kRouteSection) != 0; ++i) {
    tUserData::tRoute route = RouteOf(store, store.GetRouteAt(i));
    std::erase_if(route.points, [&](int id) { return !store.GetWaypoint(id); });
    for (int& point : route.points) point = copyWaypoint(point);
    data.routes.push_back(std::move(route));
  }
  for (int i = 0; i < store.GetIconCount() && (sections & kIconSection) != 0; ++i) {
    data.icons.push_back(*store.GetIcon(i));
  }
  lock.unlock();  // trails are long, and others want to draw meanwhile
  for (int i = 0; i < store.GetTrailCount() && (sections & kTrailSection) != 0; ++i) {
    data.trails.push_back(TrailOf(store, store.GetTrailAt(i)));
  }
  return data;
}

tAddedUserData AddUserData(tDataStorage& store, const tUserData& data) {
  return tAdder(store).Add(data);
}
