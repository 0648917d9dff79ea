#pragma once

#include "userdata/settings/trip.h"

/** Time, way and speeds since the user has reset them, as long as he wants them counted. */
struct tTripMeter {
  tTripCalculator settings;
  tTripData data;

  void OnMoved(double nauticalMiles, double knots);
  void OnSecond(double knots);

 private:
  bool IsUnderWay(double knots) const { return settings.on && knots >= settings.slowest; }
};
