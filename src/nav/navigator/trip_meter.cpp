#include "nav/navigator/trip_meter.h"

#include <algorithm>

void tTripMeter::OnMoved(double nauticalMiles, double knots) {
  if (!IsUnderWay(knots)) return;
  data.distance += nauticalMiles;
  data.secondDistance += nauticalMiles;
  data.fastest = std::max(data.fastest, knots);
  ++data.speeds;
  data.averageSpeed += (knots - data.averageSpeed) / data.speeds;
  kTripData.Save(data);
}

void tTripMeter::OnSecond(double knots) {
  if (!IsUnderWay(knots)) return;
  ++data.seconds;
  kTripData.Save(data);
}
