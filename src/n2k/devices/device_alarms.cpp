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

/** Levels and the voltage come and go with the waves and the load. */
bool Wavers(int type) {
  constexpr int kOilLevel = 5, kVoltage = 7, kCoolantLevel = 8, kGearboxOilLevel = 33;
  return type == kOilLevel || type == kVoltage || type == kCoolantLevel || type == kGearboxOilLevel;
}

tAlarmId AlarmOf(int type) {
  if (type == tDeviceAlarm::kHighLevel) return kHighFluidAlarm;
  return type == tDeviceAlarm::kLowLevel ? kLowFluidAlarm : kBusDeviceAlarm;
}

/** "Fuel Level : PORT"; the sensor when the user has named that, or while it tells no level. A storage
 *  module watches several tanks. */
tString TankName(const tN2kDevice& device, const tDeviceAlarm& alarm) {
  const tDataValue* level =
      device.values.Find({kLevelData, tDataIdent::kAnyOne, alarm.instance, tDataIdent::kWildcard});
  if (level && !device.IsNamedByUser()) return GetDataDisplayName(*level);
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
      if (AlarmOf(alarm.type) != id || !alarm.isUnseen) continue;
      if (isOfTank || !lines.IsEmpty()) lines += "\n";
      lines += isOfTank ? TankName(device, alarm) : GetDeviceAlarmText(alarm);
    }
  }
  return lines;
}

void ShowUnseen(tAlarmId id) {
  const tString lines = UnseenLines(id);
  lines.IsEmpty() ? System().ClearAlarm(id) : System().RaiseAlarm(id, lines);
}

/** In the place of what the device said before. False when there are too many. */
bool Enter(tN2kDevice& device, const tDeviceAlarm& alarm) {
  constexpr std::size_t kMostAlarms = 512;
  const auto known = std::ranges::find_if(device.alarms, [&](const tDeviceAlarm& other) {
    return other.type == alarm.type && other.instance == alarm.instance;
  });
  if (known != device.alarms.end()) {
    *known = alarm;
  } else if (device.alarms.size() < kMostAlarms) {
    device.alarms.push_back(alarm);
  } else {
    return false;
  }
  return true;
}

}  // namespace

bool SetDeviceAlarm(tN2kDevice& device, tDeviceAlarm alarm) {
  const tDeviceAlarm last = device.FindAlarm(alarm.type, alarm.instance);
  if (last.level == alarm.level && last.isEnabled == alarm.isEnabled) return false;
  alarm.isUnseen = alarm.IsActive();
  return Enter(device, alarm);
}

bool SetEngineAlarm(tN2kDevice& device, tDeviceAlarm& alarm, std::optional<bool> isStanding) {
  constexpr int kStartMs = 10000, kQuietMs = 60000;
  const std::int64_t now = host::TheClock().Milliseconds();
  const tDeviceAlarm last = device.FindAlarm(alarm.type, alarm.instance);
  const bool stands = isStanding.value_or(last.level != 0 && last.stoodMs == last.givenMs);
  const bool hasStarted = !stands && last.stoodMs && now - last.stoodMs >= kStartMs;
  const bool isSeenWave =
      Wavers(alarm.type) && !last.isUnseen && last.givenMs != 0 && now - last.givenMs < kQuietMs;

  alarm.givenMs = alarm.IsActive() ? now : last.givenMs;
  const bool isOld = !hasStarted && (last.level != 0 || isSeenWave);
  if (alarm.IsActive() && isOld && !last.IsActive()) alarm.level = 2;
  const bool isNew = alarm.IsActive() && !isOld;
  alarm.isUnseen = last.isUnseen || isNew;
  // Who was away when it came under way shall see it, even if the engine has stopped since.
  const bool mustBeSeen = last.isUnseen && !last.stoodMs;
  alarm.stoodMs = stands && !mustBeSeen ? now : isNew ? 0 : last.stoodMs;
  return Enter(device, alarm) && (isNew || alarm.level != last.level);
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

void RaiseDeviceAlarm(int type) { ShowUnseen(AlarmOf(type)); }

void EndEngineAlarms() {
  constexpr int kSilenceMs = 10000;
  const std::int64_t now = host::TheClock().Milliseconds();
  bool isOver = false;
  {
    const auto bus = BusData();
    for (tN2kDevice& device : bus->devices) {
      for (tDeviceAlarm& alarm : device.alarms) {
        if (AlarmOf(alarm.type) != kBusDeviceAlarm) continue;  // tanks tell only what is new
        if (now - alarm.givenMs > kSilenceMs)
          bus->devices.hasNews |= std::exchange(alarm.level, 0) != 0;
        if (alarm.level != 0 || !alarm.stoodMs || !alarm.isUnseen) continue;
        alarm = {alarm.type, alarm.instance};  // the next one is news to who has not seen this one
        isOver = true;
      }
    }
  }
  if (isOver) ShowUnseen(kBusDeviceAlarm);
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
