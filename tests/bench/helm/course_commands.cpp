// A way for the boat to go, and where it has got to.

#include "bench/helm/helm.h"
#include "bench/task_bench.h"
#include "core/geo/mercator.h"
#include "dialogs/nav/common/compass.h"
#include "nav/navigator/navigator.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "userdata/data_storage_proxy.h"

namespace {

tLatLon PlaceAt(const tWords& words, std::size_t first) {
  return tLatLon::Degrees(Decimal(words[first], -90, 90), Decimal(words[first + 1], -180, 180));
}

void Follow(const tWords& words) {
  std::vector<tLatLon> places;
  for (std::size_t i = 0; i + 1 < words.size(); i += 2) places.push_back(PlaceAt(words, i));
  bool isFollowed = false;
  bench::Run([&] {
    const tDataStorageProxy store;
    int route = kNoItem;
    store->AddRoute(route);
    for (int index = 0; const tLatLon& place : places) {
      tWaypoint waypoint;
      waypoint.position = tMercatorPoint(place);
      waypoint.name = "Mark " + std::to_string(index + 1);
      int id = kNoItem;
      store->AddWaypoint(waypoint, id);
      store->InsertRoutePoint(route, index++, id);
    }
    System().PostEvent(kUserDataEvent);
    isFollowed = Navigator().FollowRoute({.route = route});
  });
  if (!isFollowed) throw tScriptError("the unit follows no such route");
}

void ExpectBoatNear(const tWords& words) {
  tLatLon boat;
  bench::Run([&] { boat = PresentNow().nav.fix.Position(); });
  if (tWay(boat, PlaceAt(words, 0)).nauticalMiles * 1852 <= Number(words[2])) return;
  throw tScriptError("the boat is at " + std::to_string(boat.lat * kDegreesPerRadian) + " " +
                     std::to_string(boat.lon * kDegreesPerRadian));
}

const tCommands kCommands{
    {"follow", "LAT LON...", "stores a route through these places and navigates it", Follow},
    {"near", "LAT LON METRES", "fails unless the boat is so close to there", ExpectBoatNear},
};

}  // namespace
