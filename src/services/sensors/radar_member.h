#pragma once

#include "services/sensors/radar_events.h"
#include "userdata/settings/radar_alarms.h"

/** Has the radar's picture recorded, and keeps where the boat of a recording is for the pages that
 *  show it. What belongs to a running radar stands with the radar. */
class tRadarMember {
 public:
  void OnSpoke(const tRadarSpokeEvent& event);
  void OnNavData(const tRadarNavDataEvent& event);
  /** An alarm that is switched off is no longer raised. */
  void SetAlarmSettings(const tRadarAlarmSettings& settings);

  // ---- read under the system object's mutex
  tRadarLogPosition log;
  std::int64_t logMs = 0;  // host::Clock, when it came
  tRadarAlarmSettings alarms;
  bool isFirstRaised = false, isSecondRaised = false;
};

tRadarMember& RadarMember();

/** Before the tasks start. */
void StartRadarMember();
