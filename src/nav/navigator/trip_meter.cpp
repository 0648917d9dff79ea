#include "nav/navigator/trip_meter.h"

#include <algorithm>
#include <utility>

#include "nav/present.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/nav_destination.h"

namespace {

/** Sub-records. The real boat has none before her first trip. */
constexpr int kRealTrip = 0, kSimulatedTrip = 2;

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

/** The trip of the boat that had sailed last came first, and the other one's next. */
void RestoreTrips() {
  if (kTripData.LoadStored(kSimulatedTrip)) return;
  constexpr int kOther = 1;
  tTripData real = kTripData.Load(), simulated = kTripData.Load(kOther);
  if (kNavDestination.Load().boat == tSailedBy::SimulatedBoat) std::swap(real, simulated);
  if (real == tTripData()) {
    tDataStorageProxy()->DeleteSetting(kTripData.number, kRealTrip);
  } else {
    kTripData.Save(real, kRealTrip);
    kTripData.Commit(kRealTrip);
  }
  kTripData.Save(simulated, kSimulatedTrip);
  kTripData.Commit(kSimulatedTrip);
}
