#pragma once

#include "core/ref.h"

class tWindow;
struct tWindowOrder;

/** The network's screens, for the window factory and for each other. Those about one device find it
 *  in the order's `data`. */

tRef<tWindow> MakeBusSetupPage(const tWindowOrder& order);
tRef<tWindow> MakeDiagnosticsPage(const tWindowOrder& order);
tRef<tWindow> MakeFluidAlarmsPage(const tWindowOrder& order);
tRef<tWindow> MakeAlarmStatusPage(const tWindowOrder& order);
tRef<tWindow> MakeFuelManagementScreen(const tWindowOrder& order);

tRef<tWindow> MakeDeviceConfigScreen(const tWindowOrder& order);
tRef<tWindow> MakeDeviceInfoScreen(const tWindowOrder& order);
/** For an engine interface's fuel rate when the order names that reading, else for its trim. */
tRef<tWindow> MakeCalibrationScreen(const tWindowOrder& order);
/** Says by the order's key that the bus or a device is not set up, or that a device is at it. */
tRef<tWindow> MakeDeviceStatusPopup(const tWindowOrder& order);
