#pragma once

#include "services/alarms/alarm_id.h"
#include "services/alarms/limit_alarm.h"
#include "services/sensors/reading.h"
#include "userdata/settings/water_sensors.h"

struct tSonarPing;

/** Warns of water that is too shallow or too deep, and of echoes at a depth that the user watches. */
class tDepthAlarms {
 public:
  const tSonarAlarmSettings& Settings() const { return settings; }
  /** One that is switched off or gets another limit is over. The next depth may raise it again. */
  void Set(const tSonarAlarmSettings& now);

  /** For the depth of other water. */
  void BeginAnew();

  /** Feet, as the user reads it. An invalid depth changes nothing. */
  void OnDepth(const tReading& depth);
  void OnPing(const tSonarPing& ping);

  /** The boat is beyond that limit now. */
  bool IsShallow() const { return isShallow; }
  bool IsDeep() const { return isDeep; }

 private:
  tSonarAlarmSettings settings;
  tLimitAlarm shallow{kShallowAlarm, 1.33};  // a quarter of the water is gone
  tLimitAlarm deep{kDeepAlarm};
  bool isShallow = false;
  bool isDeep = false;
};

/** Whether the ping has an echo between two depths that is more than noise. */
bool HasEchoBetween(const tSonarPing& ping, float top, float bottom);
