#pragma once

#include "core/text/language.h"
#include "services/sensors/n2k_device.h"

/** The warnings of engines, transmissions and tanks, and the unit's alarms that they become. */

/** Enters what the device says now. True when that is not what it said before. */
bool SetDeviceAlarm(tN2kDevice& device, const tDeviceAlarm& alarm);
/** "Engine Over Temp" */
tString GetDeviceAlarmText(const tDeviceAlarm& alarm, tLanguage language = gLanguage);

// These tell the user, so BusData() must not be held.
void RaiseDeviceAlarm(const tDeviceAlarm& alarm);
void ClearDeviceAlarm(int type);
