#include "sonar/logs/played_boat.h"

#include "userdata/settings/gps_receiver.h"

void HandOverBoat(const tPlayedRecording& before, const tPlayedRecording& now) {
  tGpsSimulator gps = kGpsSimulator.Load();
  if (!gps.simulating) return;
  if (gps.manual && MovesBoat(now) && !MovesBoat(before)) {
    gps.manual = false;
    kGpsSimulator.Save(gps);
  } else if (!gps.manual && before.on && !now.on) {
    gps.simulating = false;
    kGpsSimulator.Save(gps);
  }
}
