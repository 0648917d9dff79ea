#include <gtest/gtest.h>

#include "bench/window_bench.h"
#include "dialogs/setup/map/map_settings_dialogs.h"
#include "map/database/map_draw_job.h"
#include "map/plotter/shown_map.h"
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

TEST(MapData, IsTheSameOnBothMapsButForWhatEachShows) {
  SetSettingsStore(nullptr);
  if (!HasWindow(kMapDataDialog)) AddMapDataScreen();
  tMapData first;
  first.source = kCardMaps;
  kMapData.Save(first);  // and something else on the second map, as an older version could leave it
  SetShownMap({.window = 1});

  tWindowBench bench;
  bench.OpenByKey(kMapDataDialog);
  bench.Press("RIGHT ENT");                 // white water
  bench.Press("DOWN*3 ENT DOWN ENT EXIT");  // US symbols
  SetShownMap({});
  for (int window = 0; window < kMapWindows; ++window) {
    const tMapData data = kMapData.Load(window);
    EXPECT_EQ(data.source, kCardMaps) << window;
    EXPECT_TRUE(data.usSymbols) << window;
    EXPECT_EQ(data.whiteWater, window == 1);
  }
}
