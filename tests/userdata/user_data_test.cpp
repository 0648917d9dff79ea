#include "userdata/user_data.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "storage/fat_card.h"
#include "userdata/data_storage.h"
#include "userdata/user_data_transfer.h"

namespace {

/** A boat under way, a fix every three seconds, as a receiver sees it. */
tTrailPoints Voyage(int points, unsigned seed) {
  std::mt19937 random(seed);
  std::normal_distribution<double> noise;
  tTrailPoints track;
  double y = 7000000, x = 1200000.0 + seed, course = seed, errorY = 0, errorX = 0;
  for (int i = 0; i < points; ++i) {
    course += 0.03 * noise(random);
    y += 15 * std::cos(course);
    x += 15 * std::sin(course);
    errorY = 0.9 * errorY + 1.2 * noise(random);
    errorX = 0.9 * errorX + 1.2 * noise(random);
    track.Append({static_cast<int>(y + errorY), static_cast<int>(x + errorX)}, i % 900 != 0);
  }
  return track;
}

/** All that a store takes. */
const tUserData& FullStore() {
  static const tUserData data = [] {
    tUserData full;
    for (int i = 0; i < 1000; ++i) {
      tWaypoint& waypoint = full.waypoints.emplace_back();
      waypoint.name = "WPT " + std::to_string(i);
      waypoint.comment = "Ålesund~Fuel";
      waypoint.position = {7000000 + i * 1000, 1200000 - i * 777};
      waypoint.depth = static_cast<float>(i);
      waypoint.time = 266846400 + i;
    }
    for (int i = 0; i < 100; ++i) {
      tUserData::tRoute& route = full.routes.emplace_back();
      route.name = "Route " + std::to_string(i);
      route.reversed = i % 2 != 0;
      for (int point = 0; point < 100; ++point) route.points.push_back((i * 31 + point) % 1000);
      tUserData::tTrail& trail = full.trails.emplace_back();
      trail.name = "Trail " + std::to_string(i);
      trail.maxPoints = 10000;
      trail.track = Voyage(10000, i);
      full.icons.push_back({{i, -i}, 10000 + i % 83});
    }
    return full;
  }();
  return data;
}

class UserData : public tFatCard {};

TEST_F(UserData, AFullStoreGoesToACardAndComesBackTheSame) {
  InsertNew(16 << 20);
  tDSStore flash;
  {
    tDataStorage unit(flash);
    const tAddedUserData added = AddUserData(unit, FullStore());
    EXPECT_FALSE(added.isStorageFull);
    EXPECT_TRUE(added.leftOut.IsNone());
    ASSERT_EQ(CopyUserData(unit), FullStore());
    ASSERT_TRUE(SaveUserData(unit, "A:\\Data.usr"));
    unit.DeleteAllRoutes();
    unit.DeleteAllWaypoints();
    unit.DeleteAllTrails();
    unit.DeleteAllIcons();
    const tLoadReport report = LoadUserData(unit, "A:\\Data.usr");
    EXPECT_EQ(report.result, kLoaded);
    EXPECT_TRUE(report.leftOut.IsNone());
  }
  tDataStorage unit(flash);
  EXPECT_TRUE(CopyUserData(unit) == FullStore());
  EXPECT_EQ(LoadUserData(unit, "A:\\Data.usr").result, kLoaded) << "what is there stays single";
  EXPECT_TRUE(CopyUserData(unit) == FullStore());
}

}  // namespace
