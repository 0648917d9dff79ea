#pragma once

#include <array>

#include "core/settings_record.h"
#include "sonar/frequency.h"
#include "ui/toolkit/page_names.h"

/** The rows of the depth scale on a page of full height. Zoom windows are kept in these rows,
 *  whatever the height of the page. */
constexpr int kScaleRows = 542;

/** How the chart is looked at; the same on every page that has one. */
struct tSonarChartViewState {
  static constexpr int kClosestZoom = 2;

  int zoomLevel = 0;  // the whole range, a half, a quarter
  bool cursorOn = false;
  int cursorRow = 0;
  int cursorColumn = 0;  // from the newest
  /** The first row that each level shows, of kScaleRows << level. */
  std::array<int, kClosestZoom + 1> zoomOffset = {};

  static constexpr int LargestOffset(int level) { return (kScaleRows << level) - kScaleRows; }

  /** Moves the window of a level, downwards by positive rows. The windows of the others go along as
   *  far as needed to lie within each other. False at the end of the range. */
  bool Scroll(int level, int rows);
  /** Has each window show the bottom, `margin` rows above its lower edge. It lies at this part of
   *  the range. Small waves move nothing. */
  void FollowBottom(double part, int margin);

  bool operator==(const tSonarChartViewState&) const = default;
  void Fields(auto& record) {
    record.Int16(zoomLevel).Bool(cursorOn).Int16(cursorRow).Int32(cursorColumn).Int16(zoomOffset);
  }
  void Mend();
};
inline constexpr tSettingsRecord<tSonarChartViewState> kSonarChartViewState{.number = 14};

/** What stands beside the echoes of the chart. */
struct tSonarChartDataShown {
  int depthSize = 3;  // off, small, medium, large
  bool waterSpeed = false;
  bool waterDistance = false;
  bool waterTemperature = true;
  bool temperature2 = false;
  bool temperature3 = false;
  bool zoomBar = true;
  bool zoneAlarmBar = false;
  bool spareFlag = true;
  bool amplitudeScope = true;
  /** For so long the chart shows the whole range and the bar of the zone alarm. */
  bool zoneAlarmAdjusting = false;

  void Fields(auto& record) {
    const std::array bits = {&waterSpeed,         &waterDistance, &waterTemperature, &temperature2,
                             &temperature3,       &zoomBar,       &zoneAlarmBar,     &spareFlag,
                             &zoneAlarmAdjusting, &amplitudeScope};
    unsigned word = 0;
    for (std::size_t i = 0; i < bits.size(); ++i) word |= unsigned{*bits[i]} << i;
    record.Int16(depthSize).UInt16(word);
    for (std::size_t i = 0; i < bits.size(); ++i) *bits[i] = (word >> i & 1) != 0;
  }
  void Mend() {
    if (depthSize < 0 || depthSize > 3) depthSize = 3;
  }
};
/** Makes the record last and tells the charts. */
void OnChartDataShownSaved(const tSonarChartDataShown&);
inline constexpr tSettingsRecord<tSonarChartDataShown> kSonarChartDataShown{
    .number = 15,
    .whenMissing = tSettingsRecord<tSonarChartDataShown>::WriteAndCommit,
    .onSave = OnChartDataShownSaved};

struct tFlasherOptions {
  float unused = 60;
  /** The range takes half of the dial, and the water near the bottom the other half. */
  bool magnifiesBottom = false;

  void Fields(auto& record) { record.Float(unused).Int32(magnifiesBottom); }
};
inline constexpr tSettingsRecord<tFlasherOptions> kFlasherOptions{.number = 87};

/** Of the flasher, on this unit. */
tDisplayKind FlasherKind();
/** Whose settings the user means: those of the page that has the keys. */
tDisplayKind GetDisplayKind();
/** The pages in front are these. */
bool ArePagesShown(tPages pages);
/** They show both frequencies side by side. */
bool AreBothFrequenciesShown();
