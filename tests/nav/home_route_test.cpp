#include "nav/home_route.h"

#include <gtest/gtest.h>

#include <vector>

#include "core/text/language.h"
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
  const auto stored = StoreHomeRoute(trail, 99);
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
  for (int again = 0; again < 2; ++again) {
    const auto stored = StoreHomeRoute(trail, 0);
    EXPECT_EQ(stored.pointResult, kRefused);
    EXPECT_EQ(store->GetRoutePointCount(stored.route), 2);
  }
  while (AddWaypoint(tWaypointKind::User) != kNoItem) {
  }
  EXPECT_EQ(StoreRoute("Full", trail, 0).route, kNoItem);
  EXPECT_EQ(store->GetRouteCount(), 1) << "no route without a point";
}

TEST_F(HomeRoute, NothingToStoreMakesNoRoute) {
  EXPECT_EQ(StoreHomeRoute({}, 0).route, kNoItem);
  EXPECT_EQ(store->GetRouteCount(), 0);
}

TEST_F(HomeRoute, TakesThePlaceOfTheOldOneAndItsOwnPoints) {
  const int buoy = AddWaypoint(tWaypointKind::User);
  store->InsertRoutePoint(StoreHomeRoute(trail, 0).route, 0, buoy);
  EXPECT_EQ(RoomForHomeRoute(), store->GetWaypointLimit() - 1);
  StoreHomeRoute({}, 0);
  EXPECT_EQ(store->GetWaypointCount(), 4) << "there is no other";
  StoreHomeRoute({{{1, 0}}}, 0);
  EXPECT_EQ(store->GetRouteCount(), 1);
  EXPECT_EQ(store->GetWaypointCount(), 2);
  EXPECT_TRUE(store->GetWaypoint(buoy));
}

TEST_F(HomeRoute, IsTheOnlyOneInAllLanguages) {
  StoreHomeRoute(trail, 0);
  StoreRoute("Home", trail, 0);
  gLanguage = tLanguage::German;
  const int route = StoreHomeRoute(trail, 0).route;
  gLanguage = tLanguage::English;
  EXPECT_EQ(store->GetRouteName(route), "(Heimweg)");
  EXPECT_EQ(store->GetRouteCount(), 2);
  StoreHomeRoute(trail, 0);
  EXPECT_EQ(store->GetRouteCount(), 2);
}

}  // namespace
