#include "userdata/data_storage.h"

#include <gtest/gtest.h>

#include <random>

#include "core/text/language.h"
#include "storage/datastore_file.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/serial_number.h"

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
  tDSStore flash;
  tWaypoint harbour = Named("Harbour");
  harbour.position = {5000000, -700000};
  harbour.comment = "Fuel~Water";
  harbour.depth = 12.5F;
  tGroupWindow map{{kPageWindow, 3002}, {0, 0}, {800, 300}, tDeviceDataIdent(33, 0, true)};
  int waypoint, route, trail, icon;
  {
    tDataStorage unit(flash);
    ASSERT_EQ(unit.AddWaypoint(harbour, waypoint), kStored);
    ASSERT_EQ(unit.AddRoute(route), kStored);
    unit.SetRouteName(route, "Home");
    unit.InsertRoutePoint(route, 0, waypoint);
    ASSERT_EQ(unit.AddTrail(trail), kStored);
    unit.SetTrailStyle(trail, {0xF0F0, 3});
    unit.AppendTrailPoints(trail, Steps(0, 500));
    ASSERT_EQ(unit.AddIcon({{1, 2}, 10007}, icon), kStored);
    unit.SetMode(3, {"Map", 1});
    unit.AddGroupWindow(3, 4, map);
    unit.AddGroupWindow(3, 1, map);
    unit.SetCurrentMode(3);
    unit.SetModeCurrentGroup(3, 4);
    unit.SetGroupCurrentWindow(3, 4, 0);
    unit.SetLayerVisible("Roads", "Highways", false);
    tMemoryStream setting;
    setting.WriteInt32(7);
    unit.WriteSetting(29, 1, setting);
    ASSERT_EQ(unit.SaveAll(), kStored);
  }
  tDataStorage unit(flash);
  EXPECT_EQ(unit.GetWaypoint(waypoint), harbour);
  EXPECT_EQ(unit.GetRouteName(route), "Home");
  EXPECT_EQ(unit.GetRoutePoint(route, 0), waypoint);
  EXPECT_EQ(unit.GetTrailPoints(trail, 0, 500), Steps(0, 500));
  EXPECT_EQ(unit.GetTrailStyle(trail), (tTrailStyle{0xF0F0, 3}));
  EXPECT_EQ(unit.GetIcon(icon)->symbol, 10007);
  EXPECT_EQ(unit.GetMode(3), (tPageEntry{"Map", 1}));
  EXPECT_EQ(unit.GetGroupAt(3, 0), 4) << "groups stay in the order in which they were made";
  EXPECT_EQ(unit.GetGroupWindow(3, 4, 0), map);
  EXPECT_EQ(unit.GetCurrentMode(), 3);
  EXPECT_EQ(unit.GetModeCurrentGroup(3), 4);
  EXPECT_EQ(unit.GetGroupCurrentWindow(3, 4), 0);
  EXPECT_FALSE(unit.GetLayerState("Roads", "Highways")->visible);
  tMemoryStream setting;
  EXPECT_EQ(unit.ReadSetting(29, 1, setting), 0);
  EXPECT_EQ(setting.Bytes().size(), 4U);
}

TEST(DataStorage, ListsAreSortedByNameAndNumbersByValue) {
  tDSStore flash;
  tDataStorage unit(flash);
  int id;
  for (const char* name : {"WPT 10", "Buoy", "WPT 9", "Buoy"}) unit.AddWaypoint(Named(name), id);
  std::vector<int> ids;
  for (int i = 0; i < unit.GetWaypointCount(); ++i) ids.push_back(unit.GetWaypointAt(i));
  EXPECT_EQ(ids, (std::vector<int>{1, 3, 2, 0}));
  unit.SetWaypoint(0, Named("Anchorage"));
  EXPECT_EQ(unit.GetWaypointAt(0), 0);
  EXPECT_EQ(unit.GetWaypointAt(4), kNoItem);
}

TEST(DataStorage, DefaultNamesTakeTheLowestFreeNumber) {
  tDSStore flash;
  tDataStorage unit(flash);
  int id;
  EXPECT_EQ(unit.GetDefaultWaypointName(), "001");
  for (const char* name : {"001", "003"}) unit.AddWaypoint(Named(name), id);
  EXPECT_EQ(unit.GetDefaultWaypointName(), "002");
  unit.AddTrail(id);
  unit.SetTrailName(id, "Trail 1");
  EXPECT_EQ(unit.GetDefaultTrailName(), "Trail 2");
  gLanguage = tLanguage::German;
  EXPECT_EQ(unit.GetDefaultTrailName(), "Spur 1");
  gLanguage = tLanguage::English;
}

TEST(DataStorage, EachKindHasItsLimit) {
  tDSStore flash;
  tDataStorage unit(flash);
  int id;
  for (int i = 0; i < 1000; ++i) ASSERT_EQ(unit.AddWaypoint(Named("W"), id), kStored);
  EXPECT_EQ(unit.AddWaypoint(Named("W"), id), kRefused);
  for (int i = 0; i < 100; ++i) {
    ASSERT_EQ(unit.AddRoute(id), kStored);
    ASSERT_EQ(unit.AddTrail(id), kStored);
    ASSERT_EQ(unit.InsertRoutePoint(0, i, i), kStored);
  }
  EXPECT_EQ(unit.AddRoute(id), kRefused);
  EXPECT_EQ(unit.AddTrail(id), kRefused);
  EXPECT_EQ(unit.InsertRoutePoint(0, 0, 1), kRouteFull);
  EXPECT_EQ(unit.InsertRoutePoint(1, 1, 1), kRefused) << "beyond the end";
  for (int i = 0; i < 30; ++i) ASSERT_EQ(unit.AddGroupWindow(1, 1, {}), kStored);
  EXPECT_EQ(unit.AddGroupWindow(1, 1, {}), kRefused);
}

TEST(DataStorage, ARoutesOwnWaypointGoesWithTheLastRouteThatUsesIt) {
  tDSStore flash;
  tDataStorage unit(flash);
  int shared, own, first, second;
  unit.AddWaypoint(Named("1", tWaypointKind::RoutePoint), shared);
  unit.AddWaypoint(Named("Harbour"), own);
  unit.AddRoute(first);
  unit.AddRoute(second);
  for (const int route : {first, second}) unit.InsertRoutePoint(route, 0, shared);
  unit.DeleteRoutePoint(first, 0);
  EXPECT_FALSE(unit.FreeWaypoint(shared));
  unit.DeleteRoutePoint(second, 0);
  EXPECT_TRUE(unit.FreeWaypoint(shared));
  EXPECT_FALSE(unit.FreeWaypoint(own)) << "the user's own waypoints stay";
}

TEST(DataStorage, ARouteNeverGetsAStrangersWaypoint) {
  tDSStore flash;
  tDataStorage unit(flash);
  int old, route, later;
  unit.AddWaypoint(Named("Old"), old);
  unit.AddRoute(route);
  unit.InsertRoutePoint(route, 0, old);
  unit.DeleteWaypoint(old);
  unit.AddWaypoint(Named("Other"), later);
  EXPECT_NE(later, old);
}

TEST(DataStorage, AStartTakesPointsWithoutAWaypointOutOfRoutes) {
  tDSStore flash;
  int route, first, second;
  {
    tDataStorage unit(flash);
    ASSERT_EQ(unit.AddRoute(route), kStored);
    unit.AddWaypoint(Named("First"), first);
    unit.AddWaypoint(Named("Second"), second);
    unit.InsertRoutePoint(route, 0, first);
    unit.InsertRoutePoint(route, 1, second);
    ASSERT_EQ(unit.SaveRoute(route), kStored);
    unit.DeleteWaypoint(first);  // and the power fails before the route is saved
  }
  for (const char* start : {"next", "one after another cut"}) {
    tDataStorage unit(flash);
    EXPECT_EQ(unit.GetRoutePointCount(route), 1) << start;
    EXPECT_EQ(unit.GetRoutePoint(route, 0), second);
    int stranger;
    unit.AddWaypoint(Named("Stranger"), stranger);  // under the number of the first
  }
}

TEST(DataStorage, ReversingARouteTurnsItsPointsRound) {
  tDSStore flash;
  tDataStorage unit(flash);
  int route;
  unit.AddRoute(route);
  for (int i = 0; i < 3; ++i) unit.InsertRoutePoint(route, i, i);
  for (int i = 0; i < 2; ++i) unit.SetRouteReversed(route, true);
  EXPECT_EQ(unit.GetRoutePoint(route, 0), 2);
}

TEST(DataStorage, TrailsLoseTheirOldestPointsAndKeepTheRestOverPowerOff) {
  tDSStore flash;
  int trail;
  {
    tDataStorage unit(flash);
    unit.AddTrail(trail);
    unit.SetTrailMaxPoints(trail, 5000);
    for (int first = 0; first < 30000; first += 500) {
      unit.AppendTrailPoints(trail, Steps(first, 500));
      if (first % 1500 == 0) unit.SaveTrail(trail);
    }
    EXPECT_EQ(unit.GetTrailPoints(trail, 0, 5000), Steps(25000, 5000));
    EXPECT_FALSE(unit.GetTrailPoints(trail, 4999, 2));
    unit.SaveAll();
  }
  tDataStorage unit(flash);
  ASSERT_EQ(unit.GetTrailPointCount(trail), 5000);
  EXPECT_EQ(unit.GetTrailPoints(trail, 0, 5000), Steps(25000, 5000));
  unit.DeleteTrail(trail);
  EXPECT_EQ(unit.AppendTrailPoints(trail, Steps(0, 1)), kRefused);
}

TEST(DataStorage, TrailsAreFoundWhereTheyPass) {
  tDSStore flash;
  tDataStorage unit(flash);
  int trail, next = 0;
  unit.AddTrail(trail);
  tTrailPoints points;  // eastward over the date line, and back by one long line
  for (int x = -250'000; x < 250'000; x += 1000) {
    points.Append({0, tMercatorPoint::Wrapped(kMercatorMaxX + x)}, x % 2000 == 0);
  }
  points.Append({0, kMercatorMaxX - 250'000}, true);
  unit.AppendTrailPoints(trail, points);

  const tMercatorPoint dateLine(0, kMercatorMaxX);
  EXPECT_EQ(unit.FindTrailPoints(trail, next, dateLine, {-1, -400, 1, 400}),
            unit.GetTrailPoints(trail, 199, 101));
  EXPECT_EQ(unit.FindTrailPoints(trail, next, dateLine, {-1, -400, 1, 400}),
            unit.GetTrailPoints(trail, 499, 2));
  EXPECT_FALSE(unit.FindTrailPoints(trail, next, dateLine, {-1, -400, 1, 400}));
  EXPECT_FALSE(unit.FindTrailPoints(trail, next = 0, dateLine, {1, -400, 400, 400}));
}

TEST(DataStorage, OfTwoCopiesTheNewerCounts) {
  tDSStore flash;
  flash.Scan([](const tDSObject&) {});
  // What a program leaves behind that dies before it has deleted the old one.
  for (const char* name : {"Old", "New"}) {
    tDSStore other;
    int id;
    tDataStorage(other).AddWaypoint(Named(name), id);
    Write(flash, tDSType::Waypoint, ScanPayloads(other)[0]);
  }
  tDataStorage unit(flash);
  EXPECT_EQ(unit.GetWaypoint(0).value().name, "New");
  EXPECT_EQ(ScanPayloads(flash).size(), 2U) << "the new one might not be on the PC's disk yet";
  unit.SaveAll();
  EXPECT_EQ(ScanPayloads(flash).size(), 1U);

  unit.SetWaypoint(0, Named("Newer"));
  unit.DeleteWaypoint(0);
  EXPECT_EQ(ScanPayloads(flash).size(), 0U) << "the next start would find the one before";
}

TEST(DataStorage, SettingsThatDidNotChangeWriteNothing) {
  tDSStore flash;
  tDataStorage unit(flash);
  tMemoryStream setting;
  setting.WriteInt32(7);
  EXPECT_EQ(unit.SaveSetting(30, 1), 2) << "never written";
  EXPECT_EQ(unit.WriteSetting(30, 1, setting), 0);
  EXPECT_EQ(unit.SaveSetting(30, 1), 0);
  const float fill = unit.GetStorageFill();
  for (int i = 0; i < 1000; ++i) {
    unit.WriteSetting(30, 1, setting);
    unit.SaveSetting(30, 1);
  }
  EXPECT_EQ(unit.GetStorageFill(), fill);

  tMemoryStream read;
  EXPECT_EQ(unit.ReadSetting(30, 0, read), 3);
  EXPECT_EQ(unit.ReadSetting(31, 0, read), 2);
  EXPECT_EQ(unit.WriteSetting(tSettingsTable::kRecords, 0, setting), 3);
  EXPECT_EQ(unit.WriteSetting(30, tSettingsTable::kSubRecords, setting), 4);
  unit.DeleteSetting(30, 1);
  EXPECT_EQ(unit.ReadSetting(30, 1, read), 2);
}

TEST(DataStorage, AfterErasingTheSerialNumberIsLeftAndWhatIsSavedByName) {
  tDSStore flash;
  {
    tDataStorage unit(flash);
    int id;
    unit.AddRoute(id);
    unit.InsertRoutePoint(id, 0, 5);
    tMemoryStream setting;
    setting.WriteInt32(7);
    unit.WriteSetting(64, 0, setting);
    unit.WriteSetting(kSerialNumber.number, 0, setting);
    unit.SetMode(3, {"Map", 1});
    unit.EraseAll();
    unit.WriteSetting(64, 0, setting);  // by a service that remembers it
    unit.WriteSetting(65, 0, setting);
    unit.SaveAll();
    unit.SaveSetting(65, 0);
  }
  tDataStorage unit(flash);
  tMemoryStream setting;
  EXPECT_EQ(unit.GetRouteCount(), 0);
  EXPECT_EQ(unit.GetModeCount(), 0);
  EXPECT_EQ(unit.ReadSetting(64, 0, setting), 2);
  EXPECT_EQ(unit.ReadSetting(65, 0, setting), 0);
  EXPECT_EQ(unit.ReadSetting(kSerialNumber.number, 0, setting), 0);
}

TEST(DataStorage, AFullFlashRefusesNewDataAndKeepsTheOld) {
  tDSStore flash;
  int id, count = 0;
  {
    tDataStorage unit(flash);
    tWaypoint waypoint = Named("First");
    ASSERT_EQ(unit.AddWaypoint(waypoint, id), kStored);
    tUserIcon icon;
    while (unit.AddIcon(icon, id) == kStored) icon.position.x = ++count;
    EXPECT_EQ(count, tIconList::kLimit);
    tTrailPoints noise;
    std::mt19937 random;
    for (int i = 0; i < 10000; ++i) {
      noise.Append({static_cast<int>(random()), static_cast<int>(random())}, true);
    }
    tStoreResult result = kStored;
    while (result == kStored && (result = unit.AddTrail(id)) == kStored) {
      unit.SetTrailMaxPoints(id, 10000);
      unit.AppendTrailPoints(id, noise);
      result = unit.SaveTrail(id);
    }
    EXPECT_EQ(result, kStorageFull);
    EXPECT_TRUE(unit.IsStorageLow());

    waypoint.comment = std::string(3000, 'x').c_str();
    while (unit.AddWaypoint(waypoint, id) == kStored) {
    }
    waypoint.name = "Changed";
    EXPECT_EQ(unit.SetWaypoint(0, waypoint), kStorageFull);
    EXPECT_EQ(unit.GetWaypoint(0)->name, "First");
  }
  tDataStorage unit(flash);
  EXPECT_EQ(unit.GetWaypoint(0)->name, "First");
  EXPECT_EQ(unit.GetIconCount(), count);
}

TEST(DataStorage, ChartLayersAreShownFromTheFirstStartOn) {
  tDSStore flash;
  tDataStorage unit(flash);
  EXPECT_TRUE(unit.GetLayerState("Thalassor", "Tides & Currents")->visible);
  EXPECT_FALSE(unit.GetLayerState("Thalassor", "Fish"));
  unit.RegisterLayer("Roads", "Highways", true, true);
  unit.SetLayerVisible("Roads", "Highways", false);
  unit.ClearLayerPresence();
  EXPECT_EQ(unit.GetLayerState("Roads", "Highways"), (tMapLayer{"Highways", false, false, false}));
}

TEST(DataStorage, TheProxyFindsTheStoreOfSettingsRecordsToo) {
  tDataStorageProxy::SetStore(nullptr);
  tMemoryStream setting;
  setting.WriteInt32(7);
  SettingsStore().WriteSetting(30, 0, setting);
  EXPECT_EQ(tDataStorageProxy()->ReadSetting(30, 0, setting), 0);
}

}  // namespace
