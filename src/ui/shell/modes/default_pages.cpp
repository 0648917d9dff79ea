#include "ui/shell/modes/default_pages.h"

#include <algorithm>
#include <array>

#include "core/text/translate.h"
#include "graphics/rect.h"
#include "kernel/host/device_model.h"
#include "ui/shell/modes/default_menus.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/data_type.h"

namespace {

constexpr int kMenusMode = 0;

/** What a page needs to be of use; the bits add up. */
enum tNeeds : int {
  kAlways = 0,
  kSonar = 1,
  kTwoFrequencies = 2,
  kGps = 4,
  kAllPages = 8,  // left out in the easy mode
};

struct tModeRow {
  int mode;
  const char* name;
  int order;
};
constexpr int kNotOffered = tPageEntry::kNotOffered;
constexpr tModeRow kModes[] = {
    {1, "System", 4},
    {2, "Sonar", 1},
    {3, "Map", 0},
    {4, "Steering", 2},
    {5, "Radar", 3},
    {6, "Factory Test", kNotOffered},
    {7, "Software Update", kNotOffered},
};

constexpr tRect kFull{0, 0, 799, 599};
constexpr tRect kLeft{0, 0, 399, 599};
constexpr tRect kRight{400, 0, 799, 599};
constexpr tRect kTop{0, 0, 799, 299};
constexpr tRect kBottom{0, 300, 799, 599};
constexpr tRect kTopLeft{0, 0, 399, 299};
constexpr tRect kBottomLeft{0, 300, 399, 599};
constexpr tRect kTopRight{400, 0, 799, 299};
constexpr tRect kBottomRight{400, 300, 799, 599};
constexpr tRect kBesideData{0, 0, 549, 599};
/** One of four places in the column for values. */
constexpr tRect Data(int row) { return {550, 150 * row, 799, 150 * row + 149}; }

struct tPlacedPage {
  tWindowKey key;
  tRect place;
  int dataType = tDataIdent::kNone;
};

struct tGroupRow {
  int mode, group;
  const char* name;
  int needs;
  std::array<tPlacedPage, 5> pages;
  bool offered = true;
};
/** The first page of a group is the selected one. */
// clang-format off
constexpr tGroupRow kGroups[] = {
    {1, 0, "Satellites", kGps, {{{kSatellitesPage, kFull}}}},
    {1, 1, "Gauges", kAlways, {{{kGaugesPage, kFull}}}},
    {1, 2, "EMI", kAlways, {{{kHardwareTestPage, kFull}}}},
    {1, 3, "Screen Test", kAlways, {{{kLcdPatternPage, kFull}}}},
    {1, 4, "Position", kGps | kAllPages, {{{kPositionPage, kTop}, {kSecondPositionPage, kBottom}}}},

    {2, 0, "Full Sonar Chart", kSonar, {{{kSonarChartPage, kFull}}}},
    {2, 1, "Zoomed Sonar Chart", kSonar, {{{kSplitZoomSonarPage, kFull}}}},
    {2, 2, "Two Frequencies", kSonar | kTwoFrequencies | kAllPages, {{{kDualFrequencySonarPage, kFull}}}},
    {2, 3, "Flasher", kSonar, {{{kFlasherPage, kFull}}}},
    {2, 4, "Temperature Graph", kSonar | kAllPages, {{{kTemperatureGraphPage, kFull}}}},
    {2, 5, "Service", kSonar, {{{kThirdSonarChartPage, kLeft}, {kFlasherPage, kRight}}}, false},
    {2, 6, "Sonar, Flasher and Map", kSonar | kGps | kAllPages,
     {{{kSonarChartPage, kLeft}, {kFlasherPage, kTopRight}, {kMapPage, kBottomRight}}}},
    {2, 7, "Sonar and Gauges", kSonar | kAllPages, {{{kSecondSonarChartPage, kLeft}, {kGaugesPage, kRight}}}},
    {2, 8, "Two Flashers", kSonar | kTwoFrequencies | kAllPages, {{{kDualFlasherPage, kFull}}}},
    {2, 9, "Sonar and Data", kSonar | kAllPages,
     {{{kSonarChartPage, kBesideData}, {kDepthPanelPage, Data(0)}, {kSecondDataPanelPage, Data(1), kDepthData},
       {kSecondDataPanelPage, Data(2), kSpeedData}, {kSecondDataPanelPage, Data(3), kTrackData}}}},

    {3, 0, "Full Map", kGps, {{{kMapPage, kFull}}}},
    {3, 1, "Map and Data", kGps,
     {{{kMapPage, kBesideData}, {kPositionPage, Data(0)}, {kSecondDataPanelPage, Data(1), kSpeedData},
       {kSecondDataPanelPage, Data(2), kTrackData}, {kSecondDataPanelPage, Data(3), kDepthData}}}},
    {3, 2, "Two Maps", kGps | kAllPages, {{{kMapPage, kLeft}, {kSecondMapPage, kRight}}}},
    {3, 3, "Map, Sonar and Steering", kSonar | kGps | kAllPages,
     {{{kMapPage, kLeft}, {kSonarChartPage, kTopRight}, {kSteeringPage, kBottomRight}}}},
    {3, 4, "Map and Sonar", kSonar | kGps, {{{kMapPage, kLeft}, {kSonarChartPage, kRight}}}},
    {3, 8, "Map and Gauges", kGps | kAllPages, {{{kMapPage, kLeft}, {kGaugesPage, kRight}}}},

    {4, 0, "Steering", kGps, {{{kSteeringPage, kFull}}}},
    {4, 1, "Steering and Sonar", kSonar | kGps, {{{kSteeringPage, kLeft}, {kSonarChartPage, kRight}}}},

    {5, 0, "Full Radar", kAllPages, {{{kRadarPage, kFull}}}},
    {5, 1, "Radar and Map", kGps | kAllPages, {{{kRadarPage, kLeft}, {kMapPage, kRight}}}},
    {5, 2, "Radar and Sonar", kSonar | kAllPages, {{{kRadarPage, kLeft}, {kSecondSonarChartPage, kRight}}}},
    {5, 3, "Radar and Gauges", kAllPages, {{{kRadarPage, kLeft}, {kGaugesPage, kRight}}}},
    {5, 4, "Radar, Map and Sonar", kSonar | kGps | kAllPages,
     {{{kRadarPage, kLeft}, {kMapPage, kTopRight}, {kSecondSonarChartPage, kBottomRight}}}},
    {5, 5, "All Four", kSonar | kGps | kAllPages,
     {{{kRadarPage, kTopLeft}, {kMapPage, kTopRight}, {kSecondSonarChartPage, kBottomLeft},
       {kGaugesPage, kBottomRight}}}},

    {6, 0, "Factory Test", kAlways, {{{kFactoryTestPage, kFull}}}, false},
    {7, 0, "Software Update", kAlways, {{{kSoftwareUpdatePage, kFull}}}, false},
};
// clang-format on

struct tThisUnit {
  tPageLayoutSettings layout = kPageLayoutSettings.Load();
  bool hasGps = ShowsGpsFeatures();

  bool Has(int needs) const {
    int has = kAlways;
    if (ModelHasSonar()) has |= kSonar;
    if (GetModelSonarOption() == tSonarOption::DualFrequency) has |= kTwoFrequencies;
    if (hasGps) has |= kGps;
    if (!layout.easyMode) has |= kAllPages;
    return (needs & ~has) == 0;
  }
};

void WriteMenus(bool withGps) {
  const tDataStorageProxy store;
  store->SetMode(kMenusMode, {.name = "Menus"});
  for (const tDefaultMenu& menu : DefaultMenus(withGps)) {
    store->DeleteGroup(kMenusMode, menu.menu);
    for (const int item : menu.items) {
      tGroupWindow window;
      window.key = {kMenuItemWindow, item};
      store->AddGroupWindow(kMenusMode, menu.menu, window);
    }
    store->SaveGroup(kMenusMode, menu.menu);
  }
}

void WriteGroup(const tGroupRow& row) {
  const tDataStorageProxy store;
  for (const tPlacedPage& page : row.pages) {
    if (page.key.IsEmpty()) break;
    tGroupWindow window;
    window.key = page.key;
    window.position = {page.place.left, page.place.top};
    window.size = {page.place.Width(), page.place.Height()};
    if (page.dataType != tDataIdent::kNone) {
      const bool isLacking = page.dataType == kDepthData && !ModelHasSonar();
      window.item = tDeviceDataIdent(isLacking ? kDistanceData : page.dataType, 0, true);
    }
    store->AddGroupWindow(row.mode, row.group, window);
  }
}

}  // namespace

bool ShowsGpsFeatures() { return ModelHasGps() && !kPageLayoutSettings.Load().gpsHidden; }

void WriteDefaultPages() {
  const tDataStorageProxy store;
  for (const tModeRow& mode : kModes) {
    const int current = store->GetModeCurrentGroup(mode.mode);
    store->DeleteMode(mode.mode);
    store->SetMode(mode.mode, {});
    store->SetModeCurrentGroup(mode.mode, current);
  }
  OfferPages();
}

void OfferPages() {
  WriteMenus(tThisUnit().hasGps);
  AddMissingPages();
}

void CompletePages() {
  const tThisUnit unit;
  const tDataStorageProxy store;
  const auto isKept = [&](const tModeRow& row) {
    const auto entry = store->GetMode(row.mode);
    return entry && !entry->name.IsEmpty();
  };
  const auto isRight = [&](const tGroupRow& row) {
    const bool isUseful = unit.Has(row.needs);
    const auto group = store->GetGroup(row.mode, row.group);
    const bool isOffered = group && group->order != kNotOffered;
    return isOffered == (isUseful && row.offered) &&
           (!isUseful || store->GetGroupWindowCount(row.mode, row.group) > 0);
  };
  if (!std::ranges::all_of(kModes, isKept) || !std::ranges::all_of(kGroups, isRight)) OfferPages();
}

void AddMissingPages() {
  const tThisUnit unit;
  const tDataStorageProxy store;
  for (const tGroupRow& row : kGroups) {
    if (!unit.Has(row.needs) || store->GetGroupWindowCount(row.mode, row.group) > 0) continue;
    WriteGroup(row);
  }
  NamePages();
  for (const tGroupRow& row : kGroups) store->SaveGroup(row.mode, row.group);
}

void NamePages() {
  const tThisUnit unit;
  const tDataStorageProxy store;
  for (const tModeRow& mode : kModes) {
    const bool hasPages = std::ranges::any_of(kGroups, [&](const tGroupRow& row) {
      return row.mode == mode.mode && unit.Has(row.needs);
    });
    store->SetMode(mode.mode,
                   {.name = Tr(mode.name), .order = hasPages ? mode.order : kNotOffered});
  }
  int order = 0;
  for (const tGroupRow& row : kGroups) {
    if (!store->GetGroup(row.mode, row.group)) continue;
    const bool isOffered = row.offered && unit.Has(row.needs);
    store->SetGroup(row.mode, row.group,
                    {.name = Tr(row.name), .order = isOffered ? order++ : kNotOffered});
  }
}

bool IsPageUseful(int mode, int group) {
  const auto row = std::ranges::find_if(
      kGroups, [=](const tGroupRow& row) { return row.mode == mode && row.group == group; });
  return row == std::end(kGroups) || tThisUnit().Has(row->needs);
}
