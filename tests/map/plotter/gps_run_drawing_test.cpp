#include "map/plotter/gps_run_drawing.h"

#include "bench/window_bench.h"
#include "storage/fat_card.h"
#include "userdata/gps_runs.h"

namespace {

class GpsRunDrawing : public tFatCard {};

TEST_F(GpsRunDrawing, StaysOnTheMapAndLeavesOutWaysWithoutAFix) {
  InsertNew(1 << 20);
  FatMkdir("A:\\GPSData");
  WriteCardFile("A:\\GPSData\\config.bin", "");
  GpsRuns().Load();
  for (int i = 0; i < 60; ++i) {
    GpsRuns().Update({{2000 + i * 20, i * 100}, 266846400 + i, 7.5F, 81}, 1000 * i);
  }

  const tWindowBench bench;
  const tViewTransform view({0, 0}, {6000, 6000}, {600, 600}, 0, {3000, 3000});
  const tRect map{100, 50, 499, 449};
  bench.canvas->SetLogicalColor(kSlotFill, kColourPaper);
  bench.canvas->DrawBox(0, 0, 799, 599);
  const auto drawn = [&](tScreenPoint from, tScreenPoint to) {
    const tPixmap& picture = bench.Picture();
    int count = 0;
    for (int y = from.y; y <= to.y; ++y) {
      for (int x = from.x; x <= to.x; ++x)
        count += picture.pixels[y * picture.stride + x] != picture.pixels[0];
    }
    return count;
  };
  DrawGpsRuns(bench.canvas, view, map, {30, 40});
  const int lines = drawn({0, 0}, {799, 599});
  EXPECT_GT(lines, 400);
  EXPECT_EQ(drawn({100, 50}, {499, 449}), lines) << "all of them on the map";

  GpsRuns().Update({{500, 3000}, 266846400 + 660, 7.5F, 81}, 660'000);
  GpsRuns().Update({{5000, 3000}, 266846400, 7.5F, 81}, 661'000);  // the clock was set
  DrawGpsRuns(bench.canvas, view, map, {30, 40});
  EXPECT_EQ(drawn({0, 0}, {799, 599}), lines);
  GpsRuns().Flush();
  FatAttach(0, nullptr);
  GpsRuns().Load();
}

}  // namespace
