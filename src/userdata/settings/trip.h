#pragma once

#include "core/settings_record.h"

struct tTripCalculator {
  bool on = false;
  double slowest = 0;  // knots; below that the boat counts as lying still

  void Fields(auto& record) { record.Bool(on).Double(slowest); }
};
inline constexpr tSettingsRecord<tTripCalculator> kTripCalculator{.number = 41};

/** Distances in nautical miles, speeds in knots. Each boat has her own: see nav/navigator/trip_meter.h. */
struct tTripData {
  std::int32_t seconds = 0;  // under way
  double distance = 0;
  double secondDistance = 0;
  double fastest = 0;
  std::int32_t speeds = 0;  // that went into the average
  double averageSpeed = 0;

  bool operator==(const tTripData&) const = default;
  void Fields(auto& record) {
    record.Int32(seconds).Double(distance, secondDistance, fastest);
    record.Int32(speeds).Double(averageSpeed);
  }
};
inline constexpr tSettingsRecord<tTripData> kTripData{
    .number = 42, .whenMissing = tSettingsRecord<tTripData>::Leave};

/** What the unit has seen in its life. Stays when all settings are reset. */
struct tUnitTotals {
  double distance = 0;
  std::int32_t seconds = 0;  // switched on

  void Fields(auto& record) { record.Double(distance).Int32(seconds); }
};
inline constexpr tSettingsRecord<tUnitTotals> kUnitTotals{.number = 86};
