#pragma once

/** The sonar's entries of the menus. */
void AddSonarItems();

/** Those that the sonar pages put into their menu. */
enum tSonarItem : int {
  kSonarFeaturesItem = 1004,
  kDepthCursorItem = 1006,
  kSensitivityItem = 1007,
  kAutoSensitivityItem = 1008,
  kColorlineItem = 1009,
  kDepthRangeItem = 1010,
  kAutoRangeItem = 1011,
  kChartLimitsItem = 1012,
  kStopChartItem = 1013,
  kChartSpeedItem = 1014,
  kSonarLogItem = 1015,
  kPingSpeedItem = 1020,
};
