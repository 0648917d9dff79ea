#include "map/plotter/map_items.h"

#include <gtest/gtest.h>

#include "bench/window_bench.h"
#include "map/plotter/shown_map.h"
#include "ui/shell/menus/menu_item_window.h"
#include "userdata/settings/map_view.h"

namespace {

TEST(MapItems, ChangeOneMapOrBoth) {
  constexpr int kRangeRings = 2029, kPopupInformation = 2040;
  struct {
    int item;
    bool changeBoth;
    bool rings0, rings1;
    bool popup0, popup1;
  } const cases[] = {
      {kRangeRings, false, true, true, true, true},
      {kRangeRings, true, true, true, true, true},  // both follow the one in use
      {kPopupInformation, false, false, true, false, false},
  };
  AddMapItems();
  for (const auto& c : cases) {
    SetSettingsStore(nullptr);
    tMapOptions options = LoadMapOptions(1);
    options.rangeRings = true;
    SaveMapOptions(1, options);
    kChangeBothMaps.Save({c.changeBoth});
    tWindowBench bench;
    bench.Open<tMenuItemWindow>({kMenuItemWindow, c.item});
    bench.Press("ENT");
    EXPECT_EQ(LoadMapOptions(0).rangeRings, c.rings0);
    EXPECT_EQ(LoadMapOptions(1).rangeRings, c.rings1);
    EXPECT_EQ(LoadMapOptions(0).popupInformation, c.popup0);
    EXPECT_EQ(LoadMapOptions(1).popupInformation, c.popup1);
  }
}

TEST(MapItems, TakeNoBorrowedMapFromItsScreen) {
  constexpr int kFindDistance = 2031;
  for (const auto& [mode, after] : {std::pair{tMapMode::Normal, tMapMode::FindDistance},
                                    {tMapMode::PlanRoute, tMapMode::PlanRoute},
                                    {tMapMode::SelectPosition, tMapMode::SelectPosition}}) {
    tMapViewState map;
    map.mode = mode;
    kMapViewState.Save(map);
    tWindowBench bench;
    bench.Open<tMenuItemWindow>({kMenuItemWindow, kFindDistance});
    bench.Press("ENT");
    EXPECT_EQ(kMapViewState.Load().mode, after);
  }
}

}  // namespace
