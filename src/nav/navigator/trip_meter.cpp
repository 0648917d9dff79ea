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

void tTripMeter::ChangeBoat() {
  const tTripData next = kTripData.Load(kWaitingTrip);
  kTripData.Save(data, kWaitingTrip);
  data = next;
  kTripData.Save(data);
  // The destination knows already who sails.
  kTripData.Commit(kWaitingTrip);
  kTripData.Commit();
}

void tTripMeter::OnSecond(double knots) {
  if (!IsUnderWay(knots)) return;
  ++data.seconds;
  kTripData.Save(data);
}
