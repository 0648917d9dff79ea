#include "userdata/gps_runs.h"

#include "core/geo/view_transform.h"
#include "storage/fat_card.h"

namespace {

class GpsRuns : public tFatCard {};

TEST_F(GpsRuns, AreKeptOnCardsThatAskForThem) {
  InsertNew(1 << 20);
  tGpsRunsStore runs;
  runs.Load();
  runs.Update({}, 0);
  EXPECT_TRUE(runs.GetPoints().empty());

  ASSERT_TRUE(FatMkdir("A:\\GPSData"));
  ASSERT_TRUE(WriteCardFile("A:\\GPSData\\config.bin", {"\xD0\x07\0\0", 4}));
  for (int run = 0; run < 2; ++run) {
    runs.Load();
    for (int second = 0; second < 200; ++second) {
      runs.Update({{second * 100, run * 5000}, second, 5, 90}, second * 1000 + second % 3 * 5,
                  7200);
    }
    runs.Flush();
  }
  EXPECT_EQ(ListCard("A:\\GPSData\\Run*"), (std::vector<std::string>{"Run1.bin", "Run2.bin"}));
  tFatStat written;
  FatStat("A:\\GPSData\\Run2.bin", written);
  EXPECT_EQ(SecondsOf(written.written), 7398) << "local time, in steps of two seconds";

  tGpsRunsStore later;
  later.Load();
  const std::vector<tGpsRunPoint> points = later.GetPoints();
  EXPECT_EQ(points, runs.GetPoints());
  ASSERT_EQ(points.size(), 200U);
  EXPECT_TRUE(points[100].isStart);

  const tViewTransform view({0, 0}, {8000, 8000}, {800, 800}, 0, {4000, 4000});
  EXPECT_EQ(later.Find(view, {6040, 5030}, 10), points[130]);
  EXPECT_FALSE(later.Find(view, {6040, 2500}, 10));
}

}  // namespace
