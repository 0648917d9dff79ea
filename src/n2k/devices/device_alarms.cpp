#include "n2k/devices/device_alarms.h"

#include <iterator>
#include <utility>

#include "core/text/translate.h"
#include "host/clock.h"
#include "n2k/can/maker_messages.h"
#include "n2k/data/data_names.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/device_manager.h"
#include "n2k/devices/device_names.h"
#include "services/alarms/alarm_id.h"
#include "ui/toolkit/system.h"
#include "userdata/data_type.h"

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

/** "VL-100 Fuel Level PORT"; for a storage module, which watches several tanks, also which of them. */
tString TankName(const tN2kDevice& device, const tDeviceAlarm& alarm) {
  const tDataIdent tank = DataIdent(kFuelRemainingData, 0, alarm.instance);
  const bool watchesSeveral = device.ident.devicetype == kStorageDevice;
  return GetDeviceDisplayName(device) + (watchesSeveral ? GetInstanceLabel(tank) : tString());
}

/** One of each device's alarms of a kind that the user has not seen, in the order of the list. */
tString UnseenLines(tAlarmId id) {
  const tN2kDeviceList devices = BusData()->devices;
  const bool isOfTank = id != kBusDeviceAlarm;  // which has a headline
  tString lines;
  for (const tN2kDevice& device : devices) {
    for (const tDeviceAlarm& alarm : device.alarms) {
      if (AlarmOf(alarm.type) != id || !alarm.IsActive() || !alarm.isUnseen) continue;
      if (isOfTank || !lines.IsEmpty()) lines += "\n";
      lines += isOfTank ? TankName(device, alarm) : GetDeviceAlarmText(alarm);
    }
  }
  return lines;
}

tDeviceAlarm* Find(tN2kDevice& device, const tDeviceAlarm& alarm) {
  const auto known = std::ranges::find_if(device.alarms, [&](const tDeviceAlarm& other) {
    return other.type == alarm.type && other.instance == alarm.instance;
  });
  return known == device.alarms.end() ? nullptr : &*known;
}

void MarkUnseen(const tN2kName& name, std::span<const tDeviceAlarm> alarms) {
  const auto bus = BusData();
  tN2kDevice* device = bus->devices.Find(name);
  for (const tDeviceAlarm& alarm : alarms) {
    if (tDeviceAlarm* known = device ? Find(*device, alarm) : nullptr) known->isUnseen = true;
  }
}

}  // namespace

bool SetDeviceAlarm(tN2kDevice& device, tDeviceAlarm alarm) {
  constexpr std::size_t kMostAlarms = 512;
  alarm.saidMs = host::TheClock().Milliseconds();
  if (tDeviceAlarm* known = Find(device, alarm)) {
    known->saidMs = alarm.saidMs;
    if (known->level == alarm.level && known->isEnabled == alarm.isEnabled) return false;
    *known = alarm;
    return true;
  }
  if (device.alarms.size() >= kMostAlarms) return false;
  device.alarms.push_back(alarm);
  return true;
}

bool EndUnsaidAlarms(tN2kDevice& device) {
  constexpr int kSilenceMs = 10000;
  bool hasEnded = false;
  const std::int64_t now = host::TheClock().Milliseconds();
  for (tDeviceAlarm& alarm : device.alarms) {
    // Tanks tell only what is new.
    if (AlarmOf(alarm.type) != kBusDeviceAlarm || now - alarm.saidMs <= kSilenceMs) continue;
    hasEnded |= std::exchange(alarm.level, 0) != 0;
    alarm.isUnseen = false;
  }
  return hasEnded;
}

tString GetDeviceAlarmText(const tDeviceAlarm& alarm) {
  const int code = alarm.type - kFirstFaultCode;
  const bool isOfTank = AlarmOf(alarm.type) != kBusDeviceAlarm;
  const tString side =
      isOfTank ? tString() : GetInstanceLabel(DataIdent(kEngineRpmData, 0, alarm.instance));
  if (code >= 0 && code < std::ssize(kFaultCodes)) return kFaultCodes[code] + side;
  const bool hasText = alarm.type >= 0 && alarm.type < std::ssize(kTexts);
  return Tr(hasText ? kTexts[alarm.type] : "Unknown Alarm") + side;
}

void AcknowledgeDeviceAlarms(int id) {
  tFluidWarnings seen;
  (id == kHighFluidAlarm ? seen.whenFull : seen.whenEmpty) = tFluidWarnings::Acknowledged;
  const auto bus = BusData();
  for (tN2kDevice& device : bus->devices) {
    for (tDeviceAlarm& alarm : device.alarms) {
      if (AlarmOf(alarm.type) != id) continue;
      alarm.isUnseen = false;
      if (id == kBusDeviceAlarm || !alarm.IsActive()) continue;
      N2kSend(ClearFluidWarningMessage());
      N2kSend(tFuelFlowCommand{.to = {kAdjustCommand, kEverybody, alarm.instance}, .warnings = seen}
                  .Message());
      bus->devices.hasNews = true;
    }
  }
}

void RaiseDeviceAlarms(const tN2kName& device, std::span<const tDeviceAlarm> alarms) {
  if (alarms.empty()) return;
  MarkUnseen(device, alarms);
  const tAlarmId id = AlarmOf(alarms.front().type);
  System().RaiseAlarm(id, UnseenLines(id));
}

void EndDeviceAlarm(int type) {
  const tAlarmId id = AlarmOf(type);
  if (UnseenLines(id).IsEmpty()) System().ClearAlarm(id);
}

void RenameWithAlarms(const std::function<void()>& rename) {
  constexpr tAlarmId kOfTanks[] = {kHighFluidAlarm, kLowFluidAlarm};
  const tString before[] = {UnseenLines(kOfTanks[0]), UnseenLines(kOfTanks[1])};
  rename();
  for (std::size_t i = 0; i < std::size(kOfTanks); ++i) {
    const tString now = UnseenLines(kOfTanks[i]);
    if (now.IsEmpty()) continue;  // the user has just seen it
    if (now != before[i]) System().RaiseAlarm(kOfTanks[i], now);
  }
}
