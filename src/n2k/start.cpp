#include "n2k/start.h"

#include "n2k/can/standard_messages.h"
#include "n2k/devices/device_alarms.h"
#include "n2k/devices/device_manager.h"
#include "n2k/network_items.h"
#include "n2k/traffic_log.h"
#include "nav/gps/gps.h"
#include "services/alarms/alarm_manager.h"

void StartNetwork() {
  AddNetworkItems();
  AddN2kTrafficLog();
  StartDeviceManager();
  AlarmManager().acknowledged.Listen(AcknowledgeDeviceAlarms);
  // Somebody is in distress: that is for all displays, whether they share waypoints or not.
  GPS().received.calls.Listen([](const tWaypoint& caller) { N2kSend(WaypointMessage(caller)); });
}
