#include "nav/home_route.h"

#include <gtest/gtest.h>

#include <vector>

#include "userdata/data_storage_proxy.h"

namespace {

class HomeRoute : public testing::Test {
 protected:
  void SetUp() override { tDataStorageProxy::SetStore(nullptr); }

  int AddWaypoint(tWaypointKind kind) {
    tWaypoint waypoint;
    waypoint.kind = kind;
    int id = kNoItem;
    return store->AddWaypoint(waypoint, id) == kStored ? id : kNoItem;
  }

  const tDataStorageProxy store = {};
  const std::vector<tMercatorPoint> trail = {{1, 0}, {2, 0}, {3, 0}};
};

TEST_F(HomeRoute, LeadsFromTheNewestPointBack) {
  const auto stored = tHomeRoute::Store(trail, 99);
  ASSERT_EQ(store->GetRoutePointCount(stored.route), 3);
  for (int i = 0; i < 3; ++i) {
    const auto point = store->GetWaypoint(store->GetRoutePoint(stored.route, i));
    EXPECT_EQ(point->position, trail[2 - i]);
    EXPECT_EQ(point->name, tString("(" + std::to_string(i + 1) + ")"));
    EXPECT_EQ(point->time, 99);
  }
}

TEST_F(HomeRoute, EndsWhereNoWaypointIsLeft) {
  for (int i = 0; i < store->GetWaypointLimit() - 2; ++i) AddWaypoint(tWaypointKind::User);
  auto stored = tHomeRoute::Store(trail, 0);
  EXPECT_EQ(stored.pointResult, kRefused);
  EXPECT_EQ(store->GetRoutePointCount(stored.route), 2);

  stored = tHomeRoute::Store(trail, 0);
  EXPECT_EQ(stored.route, kNoItem);
  EXPECT_EQ(store->GetRouteCount(), 1) << "no route without a point";
}

TEST_F(HomeRoute, NothingToStoreMakesNoRoute) {
  EXPECT_EQ(tHomeRoute::Store({}, 0).route, kNoItem);
  EXPECT_EQ(store->GetRouteCount(), 0);
}

TEST_F(HomeRoute, OldOnesGoWithTheirOwnPoints) {
  const int buoy = AddWaypoint(tWaypointKind::User);
  store->InsertRoutePoint(tHomeRoute::Store(trail, 0).route, 0, buoy);
  tHomeRoute::Store(trail, 0);
  tHomeRoute::DeleteOld();
  EXPECT_EQ(store->GetRouteCount(), 0);
  EXPECT_EQ(store->GetWaypointCount(), 1);
  EXPECT_TRUE(store->GetWaypoint(buoy));
}

}  // namespace
