#pragma once

#include "services/alarms/alarm_id.h"
#include "services/alarms/limit_watch.h"
#include "services/sensors/reading.h"
#include "userdata/settings/water_sensors.h"

struct tSonarPing;

/** Warns of water that is too shallow or too deep, and of echoes at a depth that the user watches. */
class tDepthAlarms {
 public:
  const tSonarAlarmSettings& Settings() const { return settings; }
  /** One that is switched off or gets another limit is over. The next depth raises it again if need be.
   */
  void Set(const tSonarAlarmSettings& now);

  /** Feet, as the user reads it. An invalid depth changes nothing. */
  void OnDepth(const tReading& depth);
  void OnPing(const tSonarPing& ping);

  /** The boat is beyond that limit now. */
  bool IsShallow() const { return shallow.isRaised; }
  bool IsDeep() const { return deep.isRaised; }

 private:
  struct tLimit {
    int alarm;
    bool isRaised = false;
    tLimitWatch watch = {};

    void Check(float beyond);
    void End();
  };

  tSonarAlarmSettings settings;
  tLimit shallow{kShallowAlarm};
  tLimit deep{kDeepAlarm};
};

/** Whether the ping has an echo between two depths that is more than noise. */
bool HasEchoBetween(const tSonarPing& ping, float top, float bottom);
