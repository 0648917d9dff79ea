#include <gtest/gtest.h>

#include "bench/window_bench.h"
#include "core/text/date_text.h"
#include "core/unit_settings.h"
#include "dialogs/nav/routes/route_table.h"
#include "dialogs/nav/transfer/transfer_outcome.h"
#include "dialogs/nav/waypoints/position_average.h"
#include "dialogs/nav/waypoints/waypoint_added_note.h"
#include "nav/gps/gps.h"
#include "nav/present.h"
#include "nav/route_points.h"
#include "userdata/data_storage_proxy.h"

namespace {

tGpsFix FixAt(double latitude, double longitude) {
  tGpsFix fix;
  fix.valid = true;
  fix.SetPosition(tLatLon::Degrees(latitude, longitude));
  return fix;
}

TEST(PositionAverage, HoldsOnTheDateLineAndWithoutAltitudes) {
  tPositionAverage average;
  average.Add({});
  EXPECT_FALSE(average.Position());
  average.Add(FixAt(-16.8, 179.9999));
  average.Add(FixAt(-16.8, -179.9997));
  EXPECT_EQ(average.Count(), 2);
  EXPECT_NEAR(tLatLon(*average.Position()).lon * kDegreesPerRadian, -179.9999, 0.00002);
  EXPECT_FALSE(average.Altitude());
}

TEST(TransferOutcome, TellsAFullStoreFromAFullCardAndThatFromNone) {
  const auto says = [](const tTransferOutcome& outcome, const char* words) {
    return outcome.isError && outcome.text.FindString(words) >= 0;
  };
  EXPECT_TRUE(says(LoadOutcome({kNoSpace}), "Out of data storage space"));
  EXPECT_TRUE(says(SaveOutcome(tVolumeResult::Failed, {}), "was removed"));
  tVolumeInfo card;
  card.present = card.mounted = true;
  EXPECT_TRUE(says(LayoutOutcome(tLayoutResult::CardFull, card), "not enough space"));
  EXPECT_TRUE(says(LayoutOutcome(tLayoutResult::WriteFailed, card), "Unable to open file"));
  card.isWriteProtected = true;
  EXPECT_TRUE(says(SaveOutcome(tVolumeResult::Failed, card), "write protected"));
}

TEST(QuickSave, IsHeardWhenNothingIsStored) {
  tDataStorageProxy::SetStore(nullptr);
  AddWaypointAddedNote();
  tWindowBench bench;
  const auto press = [&] {
    bench.OpenByKey(kWaypointAddedNote);
    bench.Press("WPT");
    return std::exchange(bench.beeps, 0);
  };
  EXPECT_EQ(press(), 1) << "without a position";
  Present().nav.fix = FixAt(41.4, -71.3);
  EXPECT_EQ(press(), 0);
  for (int id; tDataStorageProxy()->AddWaypoint({}, id) == kStored;) {
  }
  EXPECT_EQ(press(), 1) << "without room";
  Present().nav.fix = {};
}

class OwnRoutes : public testing::Test {
 protected:
  void SetUp() override {
    tDataStorageProxy::SetStore(nullptr);
    kUnitSettings.Save({.distance = tDistanceUnit::Nautical, .heading = tHeadingReference::True});
    kDateTimeFormats.Save({.time = tTimeFormat::Hours24});
  }

  /** Due north from the equator, with points after so many miles. */
  static int RouteNorth(std::initializer_list<double> miles) {
    std::vector<tMercatorPoint> points;
    for (const double north : miles) points.emplace_back(tLatLon::Degrees(north / 60, 0));
    return StoreRoute("North", points, 0).route;
  }

  tString NameAt(int route, int index) const {
    return store->GetWaypoint(store->GetRoutePoint(route, index)).value_or(tWaypoint()).name;
  }

  const tDataStorageProxy store = {};
};

TEST_F(OwnRoutes, DecimalsGoByTheLegAndTimesByTheSpeed) {
  tRouteTable table;
  table.Read(RouteNorth({0, 145, 150, 400}));
  EXPECT_EQ(table.Distance(0, true), "--.--");
  EXPECT_EQ(table.Distance(1, true), "145");
  EXPECT_EQ(table.Distance(2, true), "150.00");
  EXPECT_EQ(table.Distance(2, false), "5.00");

  GPS().SetZone(0);
  using tProgress = tRouteTable::tProgress;
  const struct {
    int row;
    std::optional<tProgress> progress;
    const char *travel, *arrival;
  } cases[] = {
      {1, std::nullopt, "--:--:--", "--:--:--"},
      {0, tProgress{1, 600, 10}, "--:--:--", "--:--:--"},
      {1, tProgress{1, 600, 10}, "0:10:00", "12:10:00"},
      {2, tProgress{1, 600, 10}, "0:40:00", "12:40:00"},
      {3, tProgress{1, 600, 10}, "25:40:00", "--:--:--"},
      {2, tProgress{1, 600, 0}, "99:99:99", "--:--:--"},
      {2, tProgress{1, INT32_MAX, 1e-12}, "99:99:99", "--:--:--"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(table.TravelTime(c.row, c.progress), c.travel);
    EXPECT_EQ(table.ArrivalTime(c.row, c.progress, 12 * 3600), c.arrival);
  }
}

TEST_F(OwnRoutes, ARowFollowsItsPoint) {
  const int route = RouteNorth({0, 1, 2});
  const int berth = store->GetRoutePoint(route, 0);
  InsertIntoRoute(route, 3, berth);  // a round trip
  tRouteTable table;
  table.Read(route);
  const int mark = store->GetRoutePoint(RouteNorth({9}), 0);
  InsertIntoRoute(route, 1, mark);
  EXPECT_EQ(table.Read(route, 1), 2) << "added before it";
  EXPECT_EQ(table.Read(route, 5), 5) << "behind the end";
  InsertIntoRoute(route, 5, mark);
  EXPECT_EQ(table.Read(route, 5), 6);
  RemoveFromRoute(route, 0);
  EXPECT_EQ(table.Read(route, 0), 0) << "removed: the next one, not the berth at the end";
  RemoveFromRoute(route, 0);
  EXPECT_EQ(table.Read(route, 2), 1) << "removed before it";
}

TEST_F(OwnRoutes, APointStaysWhileAnyRouteHasIt) {
  const int route = RouteNorth({0, 1, 2}), other = RouteNorth({9});
  const int shared = store->GetRoutePoint(route, 1);
  ASSERT_EQ(InsertIntoRoute(other, 1, shared), kStored);
  RemoveFromRoute(route, 1);
  EXPECT_TRUE(store->GetWaypoint(shared));
  EXPECT_EQ(NameAt(route, 1), "(2)");
  RemoveFromRoute(other, 1);
  EXPECT_FALSE(store->GetWaypoint(shared));
}

TEST_F(OwnRoutes, ADeletedWaypointLeavesEveryPlaceThatItHad) {
  const int route = RouteNorth({0, 1}), other = RouteNorth({9});
  int own = kNoItem;
  store->AddWaypoint({}, own);
  for (const int index : {0, 2}) InsertIntoRoute(route, index, own);
  InsertIntoRoute(other, 1, own);
  EXPECT_EQ(NameAt(route, 3), "(4)");
  const tPlaceInRoute second(route, 1), end(route, 4);
  DeleteWaypointEverywhere(own);
  EXPECT_EQ(second.Index(), 0);
  EXPECT_EQ(end.Index(), 2);
  EXPECT_EQ(store->GetRoutePointCount(route), 2);
  EXPECT_EQ(store->GetRoutePointCount(other), 1);
  EXPECT_EQ(NameAt(route, 1), "(2)");
  EXPECT_EQ(store->GetWaypointCount(), 3);
}

}  // namespace
