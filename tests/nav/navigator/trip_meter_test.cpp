#include "nav/navigator/trip_meter.h"

#include <gtest/gtest.h>

#include "userdata/data_storage_proxy.h"

namespace {

TEST(TripMeter, EachBoatGoesOnWithHerOwnTripAlsoAfterPowerOff) {
  tDataStorageProxy::SetStore(nullptr);
  tTripMeter trip{{.on = true}, {}};
  WhenSaved<tTripData>([&](auto& saved) { trip.data = saved; });
  trip.OnMoved(3, 10);
  trip.ChangeBoat();
  trip.OnMoved(1, 60);
  trip = {{.on = true}, kTripData.Load()};
  EXPECT_EQ(trip.data.distance, 1);
  trip.ChangeBoat();
  EXPECT_EQ(trip.data.distance, 3);
  EXPECT_EQ(kTripData.Load().fastest, 10);
  gRecordSaved<tTripData>.Forget();
}

}  // namespace
