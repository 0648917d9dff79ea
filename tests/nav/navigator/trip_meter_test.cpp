#include "nav/navigator/trip_meter.h"

#include <gtest/gtest.h>

#include "nav/present.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/nav_destination.h"

namespace {

class TripMeter : public testing::Test {
 protected:
  TripMeter() {
    tDataStorageProxy::SetStore(nullptr);
    kTripCalculator.Save({.on = true});
    Present() = {};
  }
  ~TripMeter() override { Present() = {}; }

  static double ShownTo(const tGpsFix& fix) {
    Present().nav.fix = fix;
    return ShownTrip().distance;
  }
  static constexpr tGpsFix kNone{}, kReal{.valid = true},
      kSimulated{.valid = true, .simulated = true},
      kOnlyShown{.receiverKnown = true, .valid = true, .simulated = true};
};

TEST_F(TripMeter, EachBoatGoesOnWithHerOwnTripAlsoAfterPowerOff) {
  Present().nav.fix = kSimulated;
  CountTripMove(1, 60);
  EXPECT_EQ(ShownTo(kNone), 1) << "there is no other yet";
  EXPECT_EQ(ShownTo(kReal), 0);
  CountTripMove(3, 10);
  RestoreTrips();
  EXPECT_EQ(ShownTo(kNone), 3);
  EXPECT_EQ(ShownTrip().fastest, 10);
  EXPECT_EQ(ShownTo(kOnlyShown), 3);
  EXPECT_EQ(ShownTo(kSimulated), 1);

  Present().nav.fix = kNone;
  SetShownTrip({});
  EXPECT_EQ(ShownTo(kNone), 0) << "a new one, in place of which no other is shown";
  EXPECT_EQ(ShownTo(kSimulated), 1);
}

TEST_F(TripMeter, TellsTheTripsApartThatAnOlderVersionHasStored) {
  const struct {
    tSailedBy last;
    double first, second, real, simulated, shown;
  } cases[] = {
      {tSailedBy::RealBoat, 3, 1, 3, 1, 3},      {tSailedBy::ShownBoat, 3, 1, 3, 1, 3},
      {tSailedBy::SimulatedBoat, 1, 3, 3, 1, 3}, {tSailedBy::SimulatedBoat, 1, 0, 0, 1, 1},
      {tSailedBy::RealBoat, 0, 1, 0, 1, 1},
  };
  for (const auto& c : cases) {
    tDataStorageProxy()->DeleteSettings(kTripData.number);
    kNavDestination.Save({.boat = c.last});
    kTripData.Save({.distance = c.first}, 0);
    kTripData.Save({.distance = c.second}, 1);
    RestoreTrips();
    constexpr int kLast = 3;
    tDataStorageProxy()->DeleteSetting(kTripData.number, kLast);  // the power failed before that
    for (int start = 0; start < 2; ++start) {
      RestoreTrips();
      EXPECT_EQ(ShownTo(kReal), c.real);
      EXPECT_EQ(ShownTo(kSimulated), c.simulated);
      EXPECT_EQ(ShownTo(kNone), c.shown);
      kNavDestination.Save({.boat = tSailedBy::SimulatedBoat});
    }
  }
}

}  // namespace
