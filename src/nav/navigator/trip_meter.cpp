#include "nav/navigator/trip_meter.h"

#include <algorithm>
#include <utility>

#include "nav/present.h"
#include "userdata/settings/nav_destination.h"

namespace {

/** Sub-records, after those of older versions. The real boat has none before her first trip. */
constexpr int kRealTrip = 2, kSimulatedTrip = 3;

int ShownRecord() {
  const tGpsFix& fix = Present().nav.fix;
  const bool isSimulated =
      fix.valid ? fix.simulated && !fix.IsOnlyShown() : !kTripData.LoadStored(kRealTrip);
  return isSimulated ? kSimulatedTrip : kRealTrip;
}

bool IsUnderWay(double knots) {
  const tTripCalculator settings = kTripCalculator.Load();
  return settings.on && knots >= std::max(settings.slowest, kSlowestTripKnots);
}

}  // namespace

tTripData ShownTrip() { return kTripData.Load(ShownRecord()); }

void SetShownTrip(const tTripData& trip) { kTripData.Save(trip, ShownRecord()); }

void CountTripMove(double nauticalMiles, double knots) {
  if (!IsUnderWay(knots)) return;
  tTripData trip = ShownTrip();
  trip.distance += nauticalMiles;
  trip.secondDistance += nauticalMiles;
  trip.fastest = std::max(trip.fastest, knots);
  ++trip.speeds;
  trip.averageSpeed += (knots - trip.averageSpeed) / trip.speeds;
  SetShownTrip(trip);
}

void CountTripSecond(double knots) {
  if (!IsUnderWay(knots)) return;
  tTripData trip = ShownTrip();
  ++trip.seconds;
  SetShownTrip(trip);
}

/** The first of their two was of the boat that had sailed last. They stay: the power may fail meanwhile. */
void RestoreTrips() {
  if (kTripData.LoadStored(kSimulatedTrip)) return;
  tTripData real = kTripData.Load(0), simulated = kTripData.Load(1);
  if (kNavDestination.Load().boat == tSailedBy::SimulatedBoat) std::swap(real, simulated);
  if (real != tTripData()) kTripData.Save(real, kRealTrip);
  kTripData.Save(simulated, kSimulatedTrip);
  kTripData.Commit(kRealTrip);
  kTripData.Commit(kSimulatedTrip);
}
