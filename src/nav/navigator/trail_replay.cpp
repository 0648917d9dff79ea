#include "nav/navigator/trail_replay.h"

#include "core/geo/nav_calculator.h"
#include "nav/gps/gps.h"
#include "userdata/data_storage_proxy.h"

void tTrailReplay::Begin(int which) {
  trail = which;
  next = 0;
}

void tTrailReplay::End() {
  trail = kNoItem;
  GPS().EndMove(tBoatMover::Trail);
}

void tTrailReplay::OnSecond() {
  if (trail == kNoItem) return;
  if (next > 0 && GPS().Mover() != tBoatMover::Trail) return End();
  const tDataStorageProxy store;
  if (next >= store->GetTrailPointCount(trail)) next = 0;
  const auto point = store->GetTrailPoints(trail, next, 1);
  if (!point || point->points.empty()) return End();

  tSimulatedMotion motion{.position = tLatLon(point->points.front())};
  if (next++ > 0) {
    tNavCalculator way;
    way.position = last;
    way.SetDestination(motion.position);
    way.UpdateDistance();
    way.UpdateBearing();
    motion.speedKnots = way.distance * 3600;
    motion.course = way.bearing;
  }
  last = motion.position;
  GPS().SetSimulatedMotion(tBoatMover::Trail, motion);
}
