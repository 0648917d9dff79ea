#include <gtest/gtest.h>

#include "bench/window_bench.h"
#include "dialogs/setup/map/map_settings_dialogs.h"
#include "map/database/map_draw_job.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

TEST(MapData, KeepsTheChartWhoseCardIsOut) {
  SetSettingsStore(nullptr);
  if (!HasWindow(kMapDataDialog)) AddMapDataScreen();
  tMapData harbour;
  harbour.source = kVectorCharts;
  harbour.chart = "A:\\Harbour.nv2";
  kMapData.Save(harbour);

  tWindowBench bench;
  bench.OpenByKey(kMapDataDialog);
  bench.Press("RIGHT ENT");
  EXPECT_TRUE(kMapData.Load().whiteWater);
  EXPECT_EQ(kMapData.Load().chart, harbour.chart);
  EXPECT_EQ(kMapData.Load().source, kVectorCharts);
}
