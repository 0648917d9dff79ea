#include "n2k/devices/device_alarms.h"

#include <iterator>

#include "core/text/translate.h"
#include "services/alarms/alarm_id.h"
#include "ui/toolkit/system.h"

namespace {

// clang-format off
constexpr const char* kTexts[] = {
    "High Fluid Level", "Low Fluid Level",
    // The bits of an engine's first word
    "Check Engine", "Engine Over Temp", "Engine Low Oil Pressure", "Engine Low Oil Level",
    "Low Fuel Pressure", "Low System Voltage", "Low Coolant Level", "Water Flow", "Water in Fuel",
    "Charge Indicator", "Preheat Indicator", "High Boost Pressure", "Rev Limit Exceeded",
    "EGR System", "Throttle Position Sensor", "Emergency Stop Mode",
    // and of its second
    "Warning Level 1", "Warning Level 2", "Power Reduction", "Maintenance Needed", "Comm Error",
    "Secondary Throttle", "Neutral Start Protect", "Engine Shutting Down",
    "Change Oil", "Check Starting Procedure", "System Alarm", "SYNC Alarm",
    // Those of a transmission
    "Check Transmission", "Transmission Over Temp", "Transmission Low Oil Pressure",
    "Transmission Low Oil Level", "Sail Drive"};

/** As they stand in the engine's own manual. */
constexpr int kFirstFaultCode = 37;
constexpr const char* kFaultCodes[] = {
    "1-1", "1-2", "1-4", "1-5", "1-6", "2-1", "2-2", "2-3", "2-4", "2-5", "2-6", "3-1", "3-2", "3-3",
    "3-4", "3-5", "3-7", "4-1", "4-2", "4-3", "5-1", "5-2", "6-1", "6-2", "7-1", "7-2", "7-3", "7-4",
    "7-5", "8-1", "8-2", "8-3"};
// clang-format on

tAlarmId AlarmOf(int type) {
  if (type == tDeviceAlarm::kHighLevel) return kHighFluidAlarm;
  return type == tDeviceAlarm::kLowLevel ? kLowFluidAlarm : kBusDeviceAlarm;
}

}  // namespace

bool SetDeviceAlarm(tN2kDevice& device, const tDeviceAlarm& alarm) {
  constexpr std::size_t kMostAlarms = 512;
  const auto known = std::ranges::find_if(device.alarms, [&](const tDeviceAlarm& other) {
    return other.type == alarm.type && other.instance == alarm.instance;
  });
  if (known != device.alarms.end()) return std::exchange(*known, alarm) != alarm;
  if (device.alarms.size() >= kMostAlarms) return false;
  device.alarms.push_back(alarm);
  return true;
}

tString GetDeviceAlarmText(const tDeviceAlarm& alarm, tLanguage language) {
  const int code = alarm.type - kFirstFaultCode;
  if (code >= 0 && code < std::ssize(kFaultCodes)) return kFaultCodes[code];
  const bool hasText = alarm.type >= 0 && alarm.type < std::ssize(kTexts);
  return Tr(hasText ? kTexts[alarm.type] : "Unknown Alarm", language);
}

void RaiseDeviceAlarm(const tDeviceAlarm& alarm) {
  const tAlarmId id = AlarmOf(alarm.type);
  System().RaiseAlarm(id, id == kBusDeviceAlarm ? GetDeviceAlarmText(alarm) : tString());
}

void ClearDeviceAlarm(int type) { System().ClearAlarm(AlarmOf(type)); }
