#pragma once

#include "services/sensors/radar_events.h"

/** Has the radar's picture recorded, and keeps where the boat of a recording is for the pages that
 *  show it. What belongs to a running radar stands with the radar. */
class tRadarMember {
 public:
  void OnSpoke(const tRadarSpokeEvent& event);
  void OnNavData(const tRadarNavDataEvent& event);

  // ---- read under the system object's mutex
  tRadarLogPosition log;
  std::int64_t logMs = 0;  // host::Clock, when it came
};

tRadarMember& RadarMember();

/** Before the tasks start. */
void StartRadarMember();
