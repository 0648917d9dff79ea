#include "userdata/user_data.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "storage/fat_card.h"
#include "userdata/data_storage.h"
#include "userdata/settings/trail_recording.h"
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

tWaypoint Harbour() {
  tWaypoint waypoint;
  waypoint.name = "Harbour";
  waypoint.depth = 3;
  return waypoint;
}

class UserData : public tFatCard {};

TEST_F(UserData, AFullStoreGoesToACardAndComesBackTheSame) {
  InsertNew(16 << 20);
  tDSStore flash;
  {
    tDataStorage unit(flash);
    const tAddedUserData added = AddUserData(unit, FullStore());
    EXPECT_EQ(added.result, kStored);
    EXPECT_TRUE(added.leftOut.IsNone());
    ASSERT_EQ(CopyUserData(unit), FullStore());
    ASSERT_EQ(SaveUserData(unit, "A:\\Data.usr", kAllSections, {.local = 266846400}),
              tVolumeResult::Done);
    tFatStat stat;
    FatStat("A:\\Data.usr", stat);
    EXPECT_EQ(SecondsOf(stat.written), 266846400);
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

TEST_F(UserData, WhatIsDamagedOrFindsNoRoomChangesNothing) {
  InsertNew(16 << 20);
  tDSStore flash;
  tDataStorage unit(flash);
  tUserData small;
  small.waypoints.push_back(Harbour());
  small.icons.push_back({{1, 2}, 10007});
  AddUserData(unit, small);

  const tByteArray whole = WriteUserDataFile(FullStore());
  tByteArray flipped = whole;
  flipped[whole.size() / 2] ^= 4;
  // One bit of a position, which only the checksum can know.
  tUserData moved = small;
  moved.waypoints[0].position.x ^= 4;
  tByteArray forged = WriteUserDataFile(moved);
  const tByteArray honest = WriteUserDataFile(small);
  std::copy(honest.end() - 4, honest.end(), forged.end() - 4);
  EXPECT_EQ(LoadUserData(unit, forged).result, kFileDamaged);
  const std::span cut = std::span(whole).first(whole.size() - 1);
  tByteArray newer = WriteUserDataFile(small, {.version = 4});
  EXPECT_EQ(LoadUserData(unit, flipped).result, kFileDamaged);
  EXPECT_EQ(LoadUserData(unit, cut).result, kFileDamaged);
  EXPECT_EQ(LoadUserData(unit, std::span<const std::uint8_t>()).result, kFileDamaged);
  EXPECT_EQ(LoadUserData(unit, newer).result, kWrongVersion);
  EXPECT_EQ(LoadUserData(unit, "A:\\Nothing.usr").result, kFileNotFound);
  ASSERT_TRUE(WriteCardFile("A:\\Cut.GPX", "<?xml version='1.0'?><gpx><wpt lat='1' lon='1'/>"));
  EXPECT_EQ(LoadUserData(unit, "A:\\Cut.GPX").result, kFileDamaged);

  tUserData tooMuch = FullStore();
  std::mt19937 random;
  for (auto& trail : tooMuch.trails) {
    for (tMercatorPoint& point : trail.track.points) point.y ^= random() & 0xFFFF;
  }
  EXPECT_EQ(AddUserData(unit, tooMuch).result, kStorageFull);
  EXPECT_EQ(CopyUserData(unit), small);
}

TEST_F(UserData, TellsWhatHasNoPlaceLeft) {
  tDSStore flash;
  tDataStorage unit(flash);
  tUserData mine;
  mine.waypoints.resize(10);
  for (int i = 0; i < 10; ++i) mine.waypoints[i].name = "Mine " + std::to_string(i);
  AddUserData(unit, mine);
  const tAddedUserData added = AddUserData(unit, FullStore());
  EXPECT_EQ(added.result, kStored);
  EXPECT_EQ(added.leftOut.waypoints, 10);
  EXPECT_GT(added.leftOut.routes, 0) << "those that would lead through the missing waypoints";
  EXPECT_EQ(added.leftOut.trails, 0);
}

TEST_F(UserData, AFullCardKeepsTheOldFile) {
  InsertNew(512 << 10);
  tDSStore flash;
  tDataStorage unit(flash);
  ASSERT_EQ(SaveUserData(unit, "A:\\Data.usr"), tVolumeResult::Done);
  AddUserData(unit, FullStore());
  EXPECT_EQ(SaveUserData(unit, "A:\\Data.usr"), tVolumeResult::Full);
  EXPECT_EQ(ListCard("A:\\*.usr*").size(), 1U);
  EXPECT_EQ(LoadUserData(unit, "A:\\Data.usr").result, kLoaded);
}

TEST_F(UserData, ACardThatIsPulledAtAnyWriteKeepsAWholeBackup) {
  InsertNew(4 << 20);
  tDSStore flash;
  tDataStorage unit(flash);
  ASSERT_EQ(SaveUserData(unit, "A:\\Data.usr"), tVolumeResult::Done);
  ASSERT_TRUE(FatRelease(0));
  const std::string before = ReadCardFile("A:\\Data.usr");
  Run("cp %I %D/sound");
  tUserData more;
  more.waypoints = FullStore().waypoints;
  AddUserData(unit, more);
  const tByteArray bytes = WriteUserDataFile(CopyUserData(unit));
  const std::string after(bytes.begin(), bytes.end());

  bool wasPulled = true;
  for (int writes = 0; wasPulled; ++writes) {
    Run("cp %D/sound %I");
    Insert().writesLeft = writes;
    const tVolumeResult result = SaveUserData(unit, "A:\\Data.usr");
    const bool isSaved = result == tVolumeResult::Done;
    wasPulled = device->pulled;
    EXPECT_TRUE(isSaved || (wasPulled && result == tVolumeResult::Failed)) << writes;
    Insert();
    const std::string kept = ReadCardFile("A:\\Data.usr");
    EXPECT_TRUE(kept == (isSaved ? after : before)) << writes;
    EXPECT_EQ(SaveUserData(unit, "A:\\Data.usr"), tVolumeResult::Done) << writes;
    EXPECT_TRUE(ReadCardFile("A:\\Data.usr") == after) << writes;
    EXPECT_EQ(ListCard("A:\\*.usr*").size(), 1U) << writes;
  }
  EXPECT_TRUE(FatRelease(0));
  Run("fsck.fat -n %I");
}

TEST_F(UserData, AnOldVersionHasNoDepths) {
  tUserData data;
  data.waypoints.push_back(Harbour());
  tUserData read;
  EXPECT_EQ(ReadUserDataFile(WriteUserDataFile(data, {.version = 2}), read), kLoaded);
  EXPECT_EQ(read.waypoints[0].depth, tWaypoint::kNoDepth);

  tDSStore flash;
  tDataStorage unit(flash);
  AddUserData(unit, data);
  AddUserData(unit, read);
  EXPECT_EQ(CopyUserData(unit), data) << "what differs in nothing but the depth is there already";

  tDSStore other;
  tDataStorage second(other);
  AddUserData(second, read);
  AddUserData(second, data);
  EXPECT_EQ(CopyUserData(second), data) << "it takes the depth from the newer file";
}

TEST_F(UserData, AWaypointIsThereOnceWhateverOneSideLacks) {
  tUserData mine;
  mine.waypoints.push_back(Harbour());
  mine.waypoints[0].comment = "Fuel";
  mine.waypoints[0].symbol = 10005;
  mine.routes.push_back({"Home", false, {0, 0}});

  struct {
    void (*change)(tWaypoint& waypoint);
    int waypoints;
  } const cases[] = {
      {[](auto& w) { w.time = 99; }, 1},
      {[](auto& w) {
         w.position = {-2, 3};
       },
       1},  // as rounded on the network
      {[](auto& w) { w.depth = tWaypoint::kNoDepth, w.altitude = 7, w.comment = ""; }, 1},
      {[](auto& w) { w.comment = "Water"; }, 2},
      {[](auto& w) { w.depth = 4; }, 2},
      {[](auto& w) { w.symbol = tWaypoint::kDefaultSymbol; }, 1},  // most programs write none
      {[](auto& w) { w.symbol = 10007; }, 2},
      {[](auto& w) { w.name = "Pier"; }, 2},
      {[](auto& w) {
         w.position = {0, 100};
       },
       2},
  };
  for (const auto& c : cases) {
    tDSStore flash;
    tDataStorage unit(flash);
    AddUserData(unit, mine);
    tUserData file = mine;
    c.change(file.waypoints[0]);
    AddUserData(unit, file);
    const int number = static_cast<int>(&c - cases);
    EXPECT_EQ(unit.GetWaypointCount(), c.waypoints) << number;
    EXPECT_EQ(unit.GetRouteCount(), c.waypoints) << number;
    EXPECT_EQ(unit.GetWaypoint(0)->comment, "Fuel") << number;
    EXPECT_EQ(unit.GetWaypoint(0)->symbol, 10005) << number;
    const bool bringsAltitude = file.waypoints[0].altitude == 7;
    EXPECT_EQ(unit.GetWaypoint(0)->altitude, bringsAltitude ? 7 : tWaypoint::kNoAltitude);
  }
}

TEST_F(UserData, AVesselIsWhereSheCalledFromLast) {
  tUserData before;
  before.waypoints.push_back(Harbour());
  tWaypoint& call = before.waypoints[0];
  call.name = "360123456";
  call.comment = "Sinking\nSpeed: 3";
  call.symbol = tWaypoint::kDistressSymbol;
  call.time = 1000;
  tUserData since = before;
  since.waypoints[0].position = {5000, 0};
  since.waypoints[0].comment.Clear();  // another display has told of it
  since.waypoints[0].time = 2000;
  for (const bool isFileNews : {false, true}) {
    tDSStore flash;
    tDataStorage unit(flash);
    AddUserData(unit, isFileNews ? before : since);
    AddUserData(unit, isFileNews ? since : before);
    ASSERT_EQ(unit.GetWaypointCount(), 1);
    EXPECT_EQ(unit.GetWaypoint(0)->position, since.waypoints[0].position);
    EXPECT_EQ(unit.GetWaypoint(0)->comment, call.comment);
  }
  since.waypoints[0].comment = "On fire";
  tDSStore flash;
  tDataStorage unit(flash);
  AddUserData(unit, before);
  AddUserData(unit, since);
  EXPECT_EQ(unit.GetWaypointCount(), 2);
}

TEST_F(UserData, ARouteThatWasTurnedRoundIsThereOnce) {
  tUserData data;
  data.waypoints = {Harbour(), Harbour()};
  data.waypoints[1].name = "Pier";
  data.routes.push_back({"Home", false, {0, 1}});
  tDSStore flash;
  tDataStorage unit(flash);
  AddUserData(unit, data);
  unit.SetRouteReversed(unit.GetRouteAt(0), true);
  AddUserData(unit, data);
  EXPECT_EQ(unit.GetRouteCount(), 1);
}

/** Plans from one harbour, each a name and the marks that it leads by. */
tUserData Plans(const std::vector<std::pair<tString, std::vector<int>>>& plans) {
  tUserData data;
  for (int i = 0; i < 4; ++i) {
    data.waypoints.push_back(Harbour());
    data.waypoints[i].position = {i * 1000, 0};
  }
  for (const auto& [name, marks] : plans) data.routes.push_back({name, false, marks});
  return data;
}

TEST_F(UserData, APlanThatWasPutRightStandsBesideTheOldOne) {
  const std::vector<int> old = {0, 1}, better = {0, 2, 1}, next = {1, 3};
  const tString tour = "Newport Harbor to Block Island 2027";
  const struct {
    tUserData stored, added;
    std::vector<tString> names;  // in the end
  } cases[] = {
      {Plans({{"Day 1", old}}), Plans({{"Day 1", better}}), {"Day 1", "Day 1 2"}},
      {Plans({{"Day 1", old}, {"Day 1 2", better}}),
       Plans({{"Day 1", better}}),
       {"Day 1", "Day 1 2"}},
      {Plans({{"Day 1", better}}),
       Plans({{"Day 1", old}, {"Day 1 2", better}}),
       {"Day 1", "Day 1 2"}},
      {Plans({{"Leg", old}}), Plans({{"Leg", better}, {"Leg 2", next}}), {"Leg", "Leg 2", "Leg 3"}},
      {Plans({{"Day 2", old}}), Plans({{"Day 3", old}}), {"Day 2", "Day 3"}},
      {Plans({{"Race", old}}), Plans({{"Race 2027", old}}), {"Race", "Race 2027"}},
      {Plans({{"Race", old}}), Plans({{"Race", old}, {"Race 2", old}}), {"Race", "Race 2"}},
      {Plans({{"(Home)", old}}), Plans({{"(Home)", better}}), {"(Home)", "(Home)"}},
      {Plans({{tour, old}}), Plans({{tour, better}}), {tour, tour + " 2"}},
  };
  for (const auto& c : cases) {
    tDSStore flash, otherFlash;
    tDataStorage unit(flash), other(otherFlash);
    const auto names = [&] {
      std::vector<tString> all;
      for (int i = 0; i < unit.GetRouteCount(); ++i)
        all.push_back(unit.GetRouteName(unit.GetRouteAt(i)));
      return all;
    };
    AddUserData(unit, c.stored);
    AddUserData(other, c.added);
    for (int times = 0; times < 3; ++times) {
      AddUserData(unit, CopyUserData(other));
      EXPECT_EQ(names(), c.names) << &c - cases;
      AddUserData(other, CopyUserData(unit));
    }
    EXPECT_EQ(other.GetRouteCount(), unit.GetRouteCount()) << &c - cases;
  }
}

TEST_F(UserData, ARouteIsTheSameWhenItsPointsWereNumberedAnew) {
  tUserData data = Plans({{"Day 1", {0, 1}}});
  for (tWaypoint& point : data.waypoints)
    point.kind = tWaypointKind::RoutePoint, point.name = "(1)";
  tDSStore flash;
  tDataStorage unit(flash);
  AddUserData(unit, data);
  tWaypoint point = *unit.GetWaypoint(unit.GetWaypointAt(0));
  point.name = "(2)";
  unit.SetWaypoint(unit.GetWaypointAt(0), point);
  AddUserData(unit, data);
  EXPECT_EQ(unit.GetRouteCount(), 1);
  EXPECT_EQ(unit.GetWaypointCount(), 2);
}

TEST_F(UserData, ATrailThatHasGoneOnIsOne) {
  tTrailPoints voyage = Voyage(100, 1);
  for (const int inBerth : {1, 90, 91}) voyage.points[inBerth] = voyage.points[0];
  const auto trail = [&](int first, int last, int most = 100, const char* name = "Trail 1") {
    tUserData data;
    data.trails.resize(1);
    data.trails[0].name = name;
    data.trails[0].maxPoints = most;
    for (int i = first; i < last; ++i) data.trails[0].track.Append(voyage.points[i], i > first);
    return data;
  };
  struct {
    tUserData stored, added;
    std::vector<int> points;  // of the trails that are there in the end
  } const cases[] = {
      {trail(0, 90), trail(0, 50), {90}},
      {trail(0, 50), trail(0, 90), {90}},
      {trail(20, 70), trail(0, 90), {90}},
      {trail(50, 90, 40), trail(0, 60), {40}},  // the stored one has lost its beginning meanwhile
      {trail(0, 60, 60), trail(30, 90, 60), {60, 60}},  // the file has lost what is kept here
      {trail(50, 90), trail(0, 60), {40, 60}},
      {trail(0, 50), trail(0, 90, 100, "Trail 2"), {50, 90}},
      {trail(0, 1), trail(0, 90), {1, 90}},         // two that begin in one harbour
      {trail(0, 50, 50), trail(50, 92), {50, 42}},  // one ends in the berth where the other begins
  };
  for (const auto& c : cases) {
    tDSStore flash;
    tDataStorage unit(flash);
    AddUserData(unit, c.stored);
    AddUserData(unit, c.added);
    std::vector<int> points;
    for (const auto& kept : CopyUserData(unit).trails) points.push_back(kept.track.Count());
    EXPECT_EQ(points, c.points) << &c - cases;
    EXPECT_EQ(CopyUserData(tDataStorage(flash)), CopyUserData(unit)) << "also after power-on";
  }

  tDSStore flash;
  tDataStorage unit(flash);
  AddUserData(unit, trail(0, 50));
  kActiveTrail.Save({unit.GetTrailAt(0)});
  AddUserData(unit, trail(0, 90));
  kActiveTrail.Save({});
  EXPECT_EQ(unit.GetTrailCount(), 2) << "the recorded one goes on its own way";
}

}  // namespace
