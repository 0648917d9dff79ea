#include "instruments/overlays/overlay_slots.h"

#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"

namespace {

constexpr int kAny = -1;
constexpr int kGauges = kGaugesPage.id, kFlasher = kFlasherPage.id, kChart = kSonarChartPage.id;
constexpr int kChart2 = kSecondSonarChartPage.id, kChart3 = kThirdSonarChartPage.id;
constexpr int kMap = kMapPage.id, kSteering = kSteeringPage.id, kRadar = kRadarPage.id;

struct tSlotRow {
  int mode, group, page;
  int slot;
  int slotOnIce = slot;
};

/** The first row that fits holds. */
// clang-format off
constexpr tSlotRow kSlotRows[] = {
    {1, 1, kAny, 19},
    {2, 0, kAny, 9},          {2, 1, kAny, 10},       {2, 2, kAny, 11},     {2, 3, kAny, 12},
    {2, 5, kChart3, 16, 18},  {2, 5, kAny, 15, 17},
    {2, 6, kChart, 13},       {2, 6, kFlasher, 16},   {2, 6, kMap, 7},
    {2, 7, kGauges, 20},      {2, 7, kAny, 21},
    {2, 8, kAny, 38},         {2, 9, kAny, 39},
    {3, 1, kAny, 1},          {3, 2, kAny, 2},
    {3, 3, kMap, 3},          {3, 3, kAny, 4},
    {3, 4, kMap, 5},          {3, 4, kAny, 13},
    {3, 8, kGauges, 22},      {3, 8, kAny, 23},
    {4, kAny, kSteering, 7},  {4, kAny, kAny, 14},
    {5, 0, kAny, 24},
    {5, 1, kRadar, 25},       {5, 1, kMap, 26},
    {5, 2, kRadar, 27},       {5, 2, kChart2, 28},
    {5, 3, kRadar, 29},       {5, 3, kGauges, 30},
    {5, 4, kRadar, 31},       {5, 4, kMap, 32},       {5, 4, kChart2, 33},
    {5, 5, kRadar, 34},       {5, 5, kMap, 35},       {5, 5, kChart2, 36},  {5, 5, kGauges, 37},
};
// clang-format on

}  // namespace

int GetOverlayArrayIndex(int mode, int group, const tWindowKey& page) {
  const auto fits = [](int listed, int wanted) { return listed == kAny || listed == wanted; };
  for (const tSlotRow& row : kSlotRows) {
    if (row.mode != mode || !fits(row.group, group) || !fits(row.page, page.id)) continue;
    return kPageLayoutSettings.Load().iceLayout ? row.slotOnIce : row.slot;
  }
  return 0;
}

int OverlaySlotOf(const tWindowKey& page) {
  const tDataStorageProxy store;
  const int mode = store->GetCurrentMode();
  return GetOverlayArrayIndex(mode, store->GetModeCurrentGroup(mode), page);
}

int OverlayLimit(int slot) {
  constexpr int kUnusedSlot = 8, kFullGaugesPage = 19;
  return slot == kUnusedSlot ? 0 : slot == kFullGaugesPage ? 16 : 10;
}
