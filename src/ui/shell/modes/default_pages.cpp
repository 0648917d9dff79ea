#include "ui/shell/modes/default_pages.h"

#include <algorithm>
#include <array>

#include "core/text/translate.h"
#include "graphics/rect.h"
#include "kernel/host/device_model.h"
#include "ui/shell/modes/default_menus.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/page_names.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/data_type.h"

namespace {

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
    {kSystemMode, "System", 4},
    {kSonarMode, "Sonar", 1},
    {kMapMode, "Map", 0},
    {kSteeringMode, "Steering", 2},
    {kRadarMode, "Radar", 3},
    {kFactoryTestMode, "Factory Test", kNotOffered},
    {kSoftwareUpdateMode, "Software Update", kNotOffered},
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

using enum tPages;
struct tGroupRow {
  tPages id;
  const char* name;
  int needs;
  std::array<tPlacedPage, 5> pages;
  bool offered = true;

  int Mode() const { return ModeOf(id); }
  int Group() const { return GroupOf(id); }
};
/** The first page of a group is the selected one. */
// clang-format off
constexpr tGroupRow kGroups[] = {
    {Satellites, "Satellites", kGps, {{{kSatellitesPage, kFull}}}},
    {Gauges, "Gauges", kAlways, {{{kGaugesPage, kFull}}}},
    {HardwareTest, "EMI", kAlways, {{{kHardwareTestPage, kFull}}}},
    {ScreenTest, "Screen Test", kAlways, {{{kLcdPatternPage, kFull}}}},
    {Position, "Position", kGps | kAllPages, {{{kPositionPage, kTop}, {kSecondPositionPage, kBottom}}}},

    {SonarChart, "Full Sonar Chart", kSonar, {{{kSonarChartPage, kFull}}}},
    {ZoomedSonarChart, "Zoomed Sonar Chart", kSonar, {{{kSplitZoomSonarPage, kFull}}}},
    {TwoFrequencies, "Two Frequencies", kSonar | kTwoFrequencies | kAllPages, {{{kDualFrequencySonarPage, kFull}}}},
    {Flasher, "Flasher", kSonar, {{{kFlasherPage, kFull}}}},
    {TemperatureGraph, "Temperature Graph", kSonar | kAllPages, {{{kTemperatureGraphPage, kFull}}}},
    {SonarService, "Service", kSonar, {{{kThirdSonarChartPage, kLeft}, {kFlasherPage, kRight}}}, false},
    {SonarFlasherAndMap, "Sonar, Flasher and Map", kSonar | kGps | kAllPages,
     {{{kSonarChartPage, kLeft}, {kFlasherPage, kTopRight}, {kMapPage, kBottomRight}}}},
    {SonarAndGauges, "Sonar and Gauges", kSonar | kAllPages, {{{kSecondSonarChartPage, kLeft}, {kGaugesPage, kRight}}}},
    {TwoFlashers, "Two Flashers", kSonar | kTwoFrequencies | kAllPages, {{{kDualFlasherPage, kFull}}}},
    {SonarAndData, "Sonar and Data", kSonar | kAllPages,
     {{{kSonarChartPage, kBesideData}, {kDepthPanelPage, Data(0)}, {kSecondDataPanelPage, Data(1), kDepthData},
       {kSecondDataPanelPage, Data(2), kSpeedData}, {kSecondDataPanelPage, Data(3), kTrackData}}}},

    {FullMap, "Full Map", kGps, {{{kMapPage, kFull}}}},
    {MapAndData, "Map and Data", kGps,
     {{{kMapPage, kBesideData}, {kPositionPage, Data(0)}, {kSecondDataPanelPage, Data(1), kSpeedData},
       {kSecondDataPanelPage, Data(2), kTrackData}, {kSecondDataPanelPage, Data(3), kDepthData}}}},
    {TwoMaps, "Two Maps", kGps | kAllPages, {{{kMapPage, kLeft}, {kSecondMapPage, kRight}}}},
    {MapSonarAndSteering, "Map, Sonar and Steering", kSonar | kGps | kAllPages,
     {{{kMapPage, kLeft}, {kSonarChartPage, kTopRight}, {kSteeringPage, kBottomRight}}}},
    {MapAndSonar, "Map and Sonar", kSonar | kGps, {{{kMapPage, kLeft}, {kSonarChartPage, kRight}}}},
    {MapAndGauges, "Map and Gauges", kGps | kAllPages, {{{kMapPage, kLeft}, {kGaugesPage, kRight}}}},

    {Steering, "Steering", kGps, {{{kSteeringPage, kFull}}}},
    {SteeringAndSonar, "Steering and Sonar", kSonar | kGps, {{{kSteeringPage, kLeft}, {kSonarChartPage, kRight}}}},

    {Radar, "Full Radar", kAllPages, {{{kRadarPage, kFull}}}},
    {RadarAndMap, "Radar and Map", kGps | kAllPages, {{{kRadarPage, kLeft}, {kMapPage, kRight}}}},
    {RadarAndSonar, "Radar and Sonar", kSonar | kAllPages, {{{kRadarPage, kLeft}, {kSecondSonarChartPage, kRight}}}},
    {RadarAndGauges, "Radar and Gauges", kAllPages, {{{kRadarPage, kLeft}, {kGaugesPage, kRight}}}},
    {RadarMapAndSonar, "Radar, Map and Sonar", kSonar | kGps | kAllPages,
     {{{kRadarPage, kLeft}, {kMapPage, kTopRight}, {kSecondSonarChartPage, kBottomRight}}}},
    {AllFour, "All Four", kSonar | kGps | kAllPages,
     {{{kRadarPage, kTopLeft}, {kMapPage, kTopRight}, {kSecondSonarChartPage, kBottomLeft},
       {kGaugesPage, kBottomRight}}}},

    {FactoryTest, "Factory Test", kAlways, {{{kFactoryTestPage, kFull}}}, false},
    {SoftwareUpdate, "Software Update", kAlways, {{{kSoftwareUpdatePage, kFull}}}, false},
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

/** Each in place of the one before: a power cut while that is deleted would leave none. */
void WriteMenus(bool withGps) {
  const tDataStorageProxy store;
  store->SetMode(kMenusMode, {.name = "Menus"});
  for (const tDefaultMenu& menu : DefaultMenus(withGps)) {
    while (store->GetGroupWindowCount(kMenusMode, menu.menu) > 0) {
      store->DeleteGroupWindow(kMenusMode, menu.menu, 0);
    }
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
    store->AddGroupWindow(row.Mode(), row.Group(), window);
  }
}

/** In the user's language. */
void NamePages() {
  const tThisUnit unit;
  const tDataStorageProxy store;
  for (const tModeRow& mode : kModes) {
    const bool hasPages = std::ranges::any_of(kGroups, [&](const tGroupRow& row) {
      return row.Mode() == mode.mode && unit.Has(row.needs);
    });
    store->SetMode(mode.mode,
                   {.name = Tr(mode.name), .order = hasPages ? mode.order : kNotOffered});
  }
  int order = 0;
  for (const tGroupRow& row : kGroups) {
    if (!store->GetGroup(row.Mode(), row.Group())) continue;
    const bool isOffered = row.offered && unit.Has(row.needs);
    store->SetGroup(row.Mode(), row.Group(),
                    {.name = Tr(row.name), .order = isOffered ? order++ : kNotOffered});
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

void AddMissingPages() {
  const tThisUnit unit;
  const tDataStorageProxy store;
  for (const tGroupRow& row : kGroups) {
    if (!unit.Has(row.needs) || store->GetGroupWindowCount(row.Mode(), row.Group()) > 0) continue;
    WriteGroup(row);
  }
  NamePages();
  for (const tGroupRow& row : kGroups) store->SaveGroup(row.Mode(), row.Group());
}

bool IsPageUseful(int mode, int group) {
  const auto row = std::ranges::find(kGroups, PagesOf(mode, group), &tGroupRow::id);
  return row == std::end(kGroups) || tThisUnit().Has(row->needs);
}
