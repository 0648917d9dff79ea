#include "services/eventgen/orphan_waypoints.h"

#include <gtest/gtest.h>

#include "userdata/data_storage_proxy.h"

namespace {

TEST(OrphanWaypoints, GoUnlessTheUserOrARouteNeedsThem) {
  tDataStorageProxy::SetStore(nullptr);
  const tDataStorageProxy store;
  const auto add = [&](tWaypointKind kind) {
    tWaypoint waypoint;
    waypoint.kind = kind;
    int id = 0;
    EXPECT_EQ(store->AddWaypoint(waypoint, id), kStored);
    return id;
  };
  const int user = add(tWaypointKind::User), object = add(tWaypointKind::MapObject);
  const int inRoute = add(tWaypointKind::RoutePoint), left = add(tWaypointKind::RoutePoint);
  int route = 0;
  ASSERT_EQ(store->AddRoute(route), kStored);
  ASSERT_EQ(store->InsertRoutePoint(route, 0, inRoute), kStored);

  std::vector<int> told;
  OrphanGoes().Listen([&](int id) { told.push_back(id); });
  DeleteOrphanWaypoints();
  OrphanGoes().Forget();
  EXPECT_EQ(store->GetWaypointCount(), 2);
  EXPECT_TRUE(store->GetWaypoint(user) && store->GetWaypoint(inRoute));
  std::ranges::sort(told);
  EXPECT_EQ(told, (std::vector{object, left}));
}

}  // namespace
