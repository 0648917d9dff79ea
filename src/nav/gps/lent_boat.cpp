#include "nav/gps/lent_boat.h"

#include "nav/gps/gps.h"
#include "nav/present.h"
#include "services/demo/demo_mode.h"
#include "userdata/settings/gps_receiver.h"

bool IsBoatLent() {
  const bool isAnothers = kGpsSimulator.Load().simulating || Present().nav.fix.IsOnlyShown();
  if (!isAnothers || DemoMode().IsOn()) return false;
  const tBoatMover mover = GPS().Mover();
  return mover == tBoatMover::SonarLog || mover == tBoatMover::RadarLog;
}
