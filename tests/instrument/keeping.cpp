// What the running unit does by itself to keep the user's data.

#include <gtest/gtest.h>

#include <filesystem>

#include "bench/factory_files.h"
#include "bench/task_bench.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "ui/shell/menus/reset_settings.h"
#include "ui/toolkit/page_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/map_view.h"
#include "userdata/settings/recent_destinations.h"

namespace {

const std::filesystem::path kFolder = bench::UnitFolder();

/** What the next start would find if the program were killed now. */
std::pair<tString, int> CommentAndPointsInFile(int trail) {
  const auto copy = kFolder / "copy.dat";
  std::filesystem::copy_file(HostFiles().dataStore, copy,
                             std::filesystem::copy_options::overwrite_existing);
  tDSStore flash;
  flash.Open(copy);
  tDataStorage store(flash);
  const auto waypoint = store.GetWaypoint(store.GetWaypointAt(0));
  return {waypoint ? waypoint->comment : "none", store.GetTrailPointCount(trail)};
}

TEST(Keeping, ChangesAreSavedTogetherAndOldCopiesMakeRoom) {
  SetProgramPath(kFolder / "Mareva-10D");
  bench::Boot(TaskTable(), PrepareUnit);
  bench::Wait(3000);

  constexpr int kWaypoints = 900, kRounds = 7;  // together half as much again as the flash holds
  std::vector<int> ids(kWaypoints, kNoItem);
  // Waypoints are written at once, and bring along the points of a trail, which alone wait for the minute.
  int trail = kNoItem;
  bench::Run([&] { ASSERT_EQ(tDataStorageProxy()->AddTrail(trail), kStored); });
  const auto addPoint = [&](int place) {
    tTrailPoints point;
    point.Append({place, place}, true);
    ASSERT_EQ(tDataStorageProxy()->AppendTrailPoints(trail, point), kStored);
  };
  for (int round = 0; round < kRounds; ++round) {
    tWaypoint waypoint;
    waypoint.comment = std::string(1000, static_cast<char>('a' + round)).c_str();
    bench::Run([&] {
      const tDataStorageProxy store;
      addPoint(round);
      for (int& id : ids) {
        ASSERT_EQ(round == 0 ? store->AddWaypoint(waypoint, id) : store->SetWaypoint(id, waypoint),
                  kStored);
      }
    });
    bench::Wait(2000);
    bench::Run([&] {
      EXPECT_EQ(CommentAndPointsInFile(trail), std::pair(waypoint.comment, round + 1));
      EXPECT_FALSE(tDataStorageProxy()->Compact()) << "room has been made before it is needed";
    });
  }
  bench::Run([&] { addPoint(kRounds); });
  bench::Wait(61000);
  bench::Run([&] { EXPECT_EQ(CommentAndPointsInFile(trail).second, kRounds + 1); });

  // A reset of the options reaches the second map too. What a user has gathered or laid out stays, but
  // for places that no route needs.
  constexpr int kDataBoxes = 84;
  tMemoryStream boxes;
  boxes.WriteInt32(1);
  bench::Run([&] {
    const tDataStorageProxy store;
    kRecentDestinations.Save({.finds = {{"Home", {}}}});
    kMapLayers.Save({.grid = true}, 1);
    store->WriteSetting(kDataBoxes, 5, boxes);
    store->SetModeCurrentGroup(kSonarMode, GroupOf(tPages::Flasher));
    for (const tWaypointKind kind : {tWaypointKind::MapObject, tWaypointKind::RoutePoint}) {
      tWaypoint orphan;
      orphan.kind = kind;
      int id = kNoItem;
      ASSERT_EQ(tDataStorageProxy()->AddWaypoint(orphan, id), kStored);
    }
    ResetAllSettings();
  });
  bench::Wait(1000);
  bench::Run([&] {
    const tDataStorageProxy store;
    EXPECT_EQ(store->GetWaypointCount(), kWaypoints);
    EXPECT_EQ(kRecentDestinations.Load().finds.size(), 1U);
    EXPECT_FALSE(kMapLayers.Load(1).grid);
    EXPECT_EQ(store->ReadSetting(kDataBoxes, 5, boxes), 0);
    EXPECT_EQ(store->GetModeCurrentGroup(kSonarMode), 0);
  });
}

}  // namespace
