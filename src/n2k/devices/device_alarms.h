#pragma once

#include <functional>
#include <optional>

#include "services/sensors/n2k_device.h"

/** The warnings of engines, transmissions and tanks, and the unit's alarms that they become. */

/** Enters what a tank says now. True when that is not what it said before. */
bool SetDeviceAlarm(tN2kDevice& device, tDeviceAlarm alarm);
/** The same for an engine or its transmission. Also true when it has run for ten seconds and still gives a
 *  warning of the time when it stood still. The level becomes 2 for what the user need not hear again.
 *  While nobody tells whether it is standing, it does so as long as such a warning goes on. */
bool SetEngineAlarm(tN2kDevice& device, tDeviceAlarm& alarm, std::optional<bool> isStanding);
/** "Engine Over Temp", and which engine when the boat has more of them: "Engine Over Temp : PORT". Takes
 *  BusData() itself. */
tString GetDeviceAlarmText(const tDeviceAlarm& alarm);

/** The user has seen this alarm of the unit. Tanks hear of it, so that other displays fall silent, too. */
void AcknowledgeDeviceAlarms(int id);

// These tell the user. For the NMEA 2000 task, without BusData().

/** A device gives a new warning of this type. The unit's alarm for that kind (full tanks, empty ones, or
 *  anything else) then lists all that the user has not seen yet, one a line. */
void RaiseDeviceAlarm(int type);
/** For every second. An engine whose key is off says nothing of its warnings: they are over after ten
 *  seconds. Those that came while it stood still need not be seen then. */
void EndEngineAlarms();
/** One of this type has been acknowledged on another display. The unit's alarm ends with the last. */
void EndDeviceAlarm(int type);
/** For what may give devices other names: alarms of tanks that nobody has seen yet follow. */
void RenameWithAlarms(const std::function<void()>& rename);
