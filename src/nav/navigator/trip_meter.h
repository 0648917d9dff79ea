#pragma once

#include <algorithm>

#include "userdata/settings/trip.h"

/** Time, way and speeds since the user has reset them, as long as he wants them counted. The real boat and
 *  the simulated one each have their own. */
struct tTripMeter {
  tTripCalculator settings;
  tTripData data;

  /** Below that a boat swings at her moorings, in knots. */
  static constexpr double kSlowest = 0.5;

  void OnMoved(double nauticalMiles, double knots);
  void OnSecond(double knots);
  void ChangeBoat();

 private:
  bool IsUnderWay(double knots) const {
    return settings.on && knots >= std::max(settings.slowest, kSlowest);
  }
};
