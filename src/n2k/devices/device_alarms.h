#pragma once

#include <functional>
#include <span>

#include "services/sensors/n2k_device.h"

/** The warnings of engines, transmissions and tanks, and the unit's alarms that they become. */

/** Enters what the device says now. True when that is not what it said before. */
bool SetDeviceAlarm(tN2kDevice& device, tDeviceAlarm alarm);
/** An engine whose key is off says nothing of its warnings. They are over after ten seconds, so that they
 *  are news when it is started again. True when one has ended now. */
bool EndUnsaidAlarms(tN2kDevice& device);
/** "Engine Over Temp", and which engine when the boat has more of them: "Engine Over Temp : PORT". Takes
 *  BusData() itself. */
tString GetDeviceAlarmText(const tDeviceAlarm& alarm);

/** The user has seen this alarm of the unit. Tanks hear of it, so that other displays fall silent, too. */
void AcknowledgeDeviceAlarms(int id);

// These tell the user. For the NMEA 2000 task, without BusData().

/** A device gives new warnings, all of one kind: full tanks, empty ones, or anything else. The unit's
 *  alarm for that kind then lists all that the user has not seen yet, one a line. */
void RaiseDeviceAlarms(const tN2kName& device, std::span<const tDeviceAlarm> alarms);
/** One of this type has been acknowledged on another display. The unit's alarm ends with the last. */
void EndDeviceAlarm(int type);
/** For what may give devices other names: alarms of tanks that nobody has seen yet follow. */
void RenameWithAlarms(const std::function<void()>& rename);
