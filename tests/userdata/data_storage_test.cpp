#include "userdata/data_storage.h"

#include <gtest/gtest.h>

#include "userdata/data_storage_proxy.h"
#include "userdata/flash_in_memory.h"

namespace {

tWaypoint Named(const char* name, tWaypointKind kind = tWaypointKind::User) {
  tWaypoint waypoint;
  waypoint.name = name;
  waypoint.kind = kind;
  return waypoint;
}

tTrailPoints Steps(int first, int count) {
  tTrailPoints points;
  for (int i = first; i < first + count; ++i) points.Append({i * 7, i * i % 1000}, i % 50 != 0);
  return points;
}

TEST(DataStorage, KeepsEverythingOverPowerOff) {
  tFlashInMemory flash;
  tWaypoint harbour = Named("Harbour");
  harbour.position = {5000000, -700000};
  harbour.comment = "Fuel~Water";
  harbour.depth = 12.5F;
  tGroupWindow map{{kPageWindow, 3002}, {0, 0}, {800, 300}, tDeviceDataIdent(33, 0, true)};
  int waypoint, route, trail, icon;
  {
    tUnitStore unit(flash);
    ASSERT_EQ(unit->AddWaypoint(harbour, waypoint), kStored);
    ASSERT_EQ(unit->AddRoute(route), kStored);
    unit->SetRouteName(route, "Home");
    unit->InsertRoutePoint(route, 0, waypoint);
    ASSERT_EQ(unit->AddTrail(trail), kStored);
    unit->SetTrailStyle(trail, {0xF0F0, 3});
    unit->AppendTrailPoints(trail, Steps(0, 500));
    ASSERT_EQ(unit->AddIcon({{1, 2}, 10007}, icon), kStored);
    unit->SetMode(3, {"Map", 1});
    unit->AddGroupWindow(3, 4, map);
    unit->AddGroupWindow(3, 1, map);
    unit->SetCurrentMode(3);
    unit->SetModeCurrentGroup(3, 4);
    unit->SetGroupCurrentWindow(3, 4, 0);
    unit->SetLayerVisible("Roads", "Highways", false);
    tMemoryStream setting;
    setting.WriteInt32(7);
    unit->WriteSetting(29, 1, setting);
    ASSERT_EQ(unit->SaveAll(), kStored);
  }
  tUnitStore unit(flash);
  EXPECT_EQ(unit->GetWaypoint(waypoint), harbour);
  EXPECT_EQ(unit->GetRouteName(route), "Home");
  EXPECT_EQ(unit->GetRoutePoint(route, 0), waypoint);
  EXPECT_EQ(unit->GetTrailPoints(trail, 0, 500), Steps(0, 500));
  EXPECT_EQ(unit->GetTrailStyle(trail), (tTrailStyle{0xF0F0, 3}));
  EXPECT_EQ(unit->GetIcon(icon)->symbol, 10007);
  EXPECT_EQ(unit->GetMode(3), (tPageEntry{"Map", 1}));
  EXPECT_EQ(unit->GetGroupAt(3, 0), 4) << "groups stay in the order in which they were made";
  EXPECT_EQ(unit->GetGroupWindow(3, 4, 0), map);
  EXPECT_EQ(unit->GetCurrentMode(), 3);
  EXPECT_EQ(unit->GetModeCurrentGroup(3), 4);
  EXPECT_EQ(unit->GetGroupCurrentWindow(3, 4), 0);
  EXPECT_FALSE(unit->GetLayerState("Roads", "Highways")->visible);
  tMemoryStream setting;
  EXPECT_EQ(unit->ReadSetting(29, 1, setting), 0);
  EXPECT_EQ(setting.Bytes().size(), 4U);
}

}  // namespace
