#include "userdata/user_data.h"

#include <map>
#include <set>
#include <tuple>
#include <utility>

#include "userdata/data_storage.h"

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

bool HasRoute(const tDataStorage& store, const tUserData::tRoute& route) {
  for (int i = 0; i < store.GetRouteCount(); ++i) {
    const int id = store.GetRouteAt(i);
    if (store.GetRouteName(id) == route.name && RouteOf(store, id) == route) return true;
  }
  return false;
}
bool HasTrail(const tDataStorage& store, const tUserData::tTrail& trail) {
  for (int i = 0; i < store.GetTrailCount(); ++i) {
    const int id = store.GetTrailAt(i);
    if (store.GetTrailName(id) == trail.name && TrailOf(store, id) == trail) return true;
  }
  return false;
}

auto PlaceOf(const tMercatorPoint& point) { return std::pair(point.y, point.x); }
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
      return {.result = result, .leftOut = {}};
    }
    // A route that was left out leaves points behind that are of no use without it.
    for (const int id : waypoints) store.FreeWaypoint(id);
    return {.result = kStored, .leftOut = leftOut};
  }

 private:
  /** An item for which no number is left is left out. Any other refusal is the end. */
  bool GoesOn(tStoreResult answer) {
    if (answer != kRefused) result = answer;
    return result == kStored;
  }

  bool AddWaypoints(const tUserData& data) {
    std::multimap<std::pair<int, int>, int> known;
    for (int i = 0; i < store.GetWaypointCount(); ++i) {
      const int id = store.GetWaypointAt(i);
      if (const auto waypoint = store.GetWaypoint(id)) {
        known.emplace(PlaceOf(waypoint->position), id);
      }
    }
    for (const tWaypoint& waypoint : data.waypoints) {
      int id = kNoItem;
      const auto [first, last] = known.equal_range(PlaceOf(waypoint.position));
      for (auto same = first; same != last; ++same) {
        std::optional<tWaypoint> there = store.GetWaypoint(same->second);
        if (there && !data.hasDepths) there->depth = waypoint.depth;
        if (there == waypoint) id = same->second;
      }
      if (id == kNoItem) {
        if (!GoesOn(store.AddWaypoint(waypoint, id))) return false;
        id == kNoItem ? void(++leftOut.waypoints) : waypoints.push_back(id);
      }
      ids.push_back(id);
    }
    return true;
  }

  bool AddRoutes(const tUserData& data) {
    for (tUserData::tRoute route : data.routes) {
      for (int& point : route.points) point = ids[point];
      if (HasRoute(store, route)) continue;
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
      if (!GoesOn(store.SetRouteName(id, route.name))) return false;
    }
    return true;
  }

  bool AddTrails(const tUserData& data) {
    for (const tUserData::tTrail& trail : data.trails) {
      if (HasTrail(store, trail)) continue;
      int id = kNoItem;
      if (!GoesOn(store.AddTrail(id))) return false;
      if (id == kNoItem) {
        ++leftOut.trails;
        continue;
      }
      trails.push_back(id);
      store.SetTrailStyle(id, trail.style);
      store.SetTrailVisible(id, trail.visible);
      store.SetTrailMaxPoints(id, trail.maxPoints);
      store.AppendTrailPoints(id, trail.track);
      if (!GoesOn(store.SetTrailName(id, trail.name)) || !GoesOn(store.SaveTrail(id))) return false;
    }
    return true;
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
    for (const int id : routes) store.DeleteRoute(id);
    for (const int id : waypoints) store.DeleteWaypoint(id);
    for (const int id : trails) store.DeleteTrail(id);
    for (; icons > 0; --icons) store.DeleteIcon(store.GetIconCount() - 1);
  }

  tDataStorage& store;
  std::vector<int> ids;                        // of the data's waypoints in the store
  std::vector<int> waypoints, routes, trails;  // what was added
  int icons = 0;
  tUserDataCount leftOut;
  tStoreResult result = kStored;
};

}  // namespace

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
