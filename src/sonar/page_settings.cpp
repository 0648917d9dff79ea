#include "sonar/page_settings.h"

#include <algorithm>

#include "core/geo/rounding.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"

bool tSonarChartViewState::Scroll(int level, int rows) {
  const int first = std::clamp(zoomOffset[level] + rows, 0, LargestOffset(level));
  if (first == zoomOffset[level]) return false;
  zoomOffset[level] = first;
  const int end = first + kScaleRows;
  for (int wider = 0; wider < level; ++wider) {
    const int shift = level - wider;
    zoomOffset[wider] = std::clamp(zoomOffset[wider], (end >> shift) - kScaleRows, first >> shift);
  }
  for (int closer = level + 1; closer <= kClosestZoom; ++closer) {
    const int shift = closer - level;
    zoomOffset[closer] =
        std::clamp(zoomOffset[closer], first << shift, (end << shift) - kScaleRows);
  }
  return true;
}

void tSonarChartViewState::FollowBottom(double part, int margin) {
  constexpr int kSlack = 10;
  for (int level = 0; level <= kClosestZoom; ++level) {
    const int bottom = RoundToInt32((kScaleRows << level) * std::clamp(part, -1.0, 2.0));
    const int wanted = std::clamp(bottom + margin - kScaleRows, 0, LargestOffset(level));
    zoomOffset[level] = std::clamp(zoomOffset[level], wanted - kSlack, wanted + kSlack);
  }
}

void tSonarChartViewState::Mend() {
  zoomLevel = std::clamp(zoomLevel, 0, kClosestZoom);
  cursorRow = std::clamp(cursorRow, 0, kScaleRows - 1);
  cursorColumn = std::max(cursorColumn, 0);
  for (int level = 0; level <= kClosestZoom; ++level) {
    zoomOffset[level] = std::clamp(zoomOffset[level], 0, LargestOffset(level));
  }
}

void OnChartDataShownSaved(const tSonarChartDataShown&) {
  kSonarChartDataShown.Commit();
  System().PostEvent(kSonarPageSettingsEvent);
}

tDisplayKind FlasherKind() {
  return kPageLayoutSettings.Load().iceLayout ? kIceFlasherDisplay : kFlasherDisplay;
}

tDisplayKind GetDisplayKind() {
  const tDataStorageProxy store;
  const int mode = store->GetCurrentMode();
  const int group = store->GetModeCurrentGroup(mode);
  const int selected = std::max(store->GetGroupCurrentWindow(mode, group), 0);
  const auto page = store->GetGroupWindow(mode, group, selected);
  const bool isFlasher = page && (page->key == kFlasherPage || page->key == kDualFlasherPage);
  return isFlasher ? FlasherKind() : kChartDisplay;
}

bool ArePagesShown(tPages pages) {
  const tDataStorageProxy store;
  const int mode = store->GetCurrentMode();
  return PagesOf(mode, store->GetModeCurrentGroup(mode)) == pages;
}

bool AreBothFrequenciesShown() { return ArePagesShown(tPages::TwoFrequencies); }
