#include "nav/gps/lent_boat.h"

#include "nav/gps/gps.h"
#include "services/demo/demo_mode.h"
#include "userdata/settings/gps_receiver.h"

bool IsBoatLent() {
  if (!kGpsSimulator.Load().simulating || DemoMode().IsOn()) return false;
  const tBoatMover mover = GPS().Mover();
  return mover == tBoatMover::SonarLog || mover == tBoatMover::RadarLog;
}
