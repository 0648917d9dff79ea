#include "dialogs/network/device_changes.h"

#include "kernel/host/device_model.h"
#include "n2k/can/wire_units.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/device_manager.h"
#include "n2k/devices/fuel_commands.h"
#include "n2k/devices/products.h"
#include "nav/gps/gps.h"
#include "userdata/data_type.h"
#include "userdata/settings/gps_receiver.h"

namespace {

// Trim tab sensors number their commands in their own way.
constexpr int kResetTrimTabsCommand = 1;
constexpr int kTrimTabsInstanceCommand = 3;
constexpr int kResetEngineTrimCommand = 11;

/** Changes the list's own record, unless the device has gone meanwhile. */
void ChangeRecord(const tN2kDevice& device, const auto& change) {
  const auto bus = BusData();
  if (tN2kDevice* record = bus->devices.Find(device.ident.name)) {
    change(*record);
    bus->devices.hasNews = true;
  }
}

bool Configure(const tN2kDevice& device, const tN2kMessage& message) {
  return SendCommand(device, message, tDeviceState::Configuring);
}

/** A command that says all in its head, in the message that this kind of device listens to. */
bool Configure(const tN2kDevice& device, const tCommandHead& head) {
  switch (device.ident.devicetype) {
    case kEngineDevice:
    case kStorageDevice: {
      tEngineCommand command = EngineCommand(device, head.command);
      command.to = head;
      return Configure(device, command.Message());
    }
    case kTrimTabDevice:
      return Configure(device, tTrimTabCommand{head}.Message());
    case kFuelFlowDevice:
      return Configure(device, tFuelFlowCommand{head}.Message());
    case kFluidLevelDevice:
      return Configure(device, tTankCommand{head}.Message());
    case kTemperatureDevice:
      return Configure(device, tTemperatureCommand{head}.Message());
    case kSpeedDevice:
      return Configure(device, tSpeedCommand{head}.Message());
    default:
      return false;
  }
}

/** Its instance is the place where it measures, and it is called after that unless the user has named it. */
void PlaceThermometer(const tN2kDevice& sensor, int place) {
  if (!Configure(sensor, tCommandHead{kSetUpCommand, sensor.ident.address, place})) return;
  if (sensor.IsNamedByUser()) return;
  ChangeRecord(
      sensor, [=](tN2kDevice& record) { record.name = TemperatureSensorName(record.name, place); });
}

void ChangeEngineModel(const tN2kDevice& engine, int model) {
  tEngineCommand command = EngineCommand(engine, kSetUpCommand);
  command.engineModel = model;
  if (!Configure(engine, command.Message())) return;
  // It tells its model only when it is asked.
  tDataValue setting = tDataValue::Of(DataIdent(kEngineSettingData), model);
  setting.SetFlag(tDataIdent::kNeverExpires, true);
  setting.SetFlag(tDataIdent::kNotOffered, true);
  ChangeRecord(engine, [&](tN2kDevice& record) { record.values.Refresh(setting); });
}

tDeviceIdent AnotherReceiver(const tDeviceIdent& than) {
  if (GetModelGpsOption() == tGpsOption::BuiltIn) return tDeviceIdent(tDeviceClass::Gps);
  const auto bus = BusData();
  for (const tN2kDevice& device : bus->devices) {
    if (device.ident.devicetype == kGpsDevice && !device.ident.name.IsSameDevice(than.name)) {
      return device.ident;
    }
  }
  return {};
}

}  // namespace

tEngineCommand EngineCommand(const tN2kDevice& engine, int command) {
  constexpr int kSameModel = 0xFF;
  return {.to = CommandTo(engine, command), .engineModel = kSameModel};
}

void SetDeviceState(const tN2kDevice& device, tDeviceState state) {
  ChangeRecord(device, [=](tN2kDevice& record) { record.state = state; });
}

bool SendToDevice(const tN2kDevice& device, const tN2kMessage& message) {
  // The record of a device that has gone has the address of everybody.
  return device.ident.address <= kLastAddress && N2kSend(message);
}

bool SendCommand(const tN2kDevice& device, const tN2kMessage& message, tDeviceState state) {
  const auto bus = BusData();  // its answer must not come before the state
  if (!SendToDevice(device, message)) return false;
  SetDeviceState(device, state);
  return true;
}

void ChangeInstance(const tN2kDevice& device, int instance) {
  if (instance == device.instance) return;
  const int type = device.ident.devicetype;
  const int address = device.ident.address;
  if (type == kTemperatureDevice) return PlaceThermometer(device, instance);
  if (type == kGpsDevice) {
    Configure(device, tGpsCommand{address, instance}.Message());
  } else {
    const int command = type == kTrimTabDevice ? kTrimTabsInstanceCommand : int{kSetUpCommand};
    Configure(device, tCommandHead{command, address, instance});
  }
}

void ChangeKind(const tN2kDevice& device, int kind) {
  const int type = device.ident.devicetype;
  if (type == kTemperatureDevice) return PlaceThermometer(device, kind);
  if (type == kEngineDevice) return ChangeEngineModel(device, kind);
  Configure(device, tTankCommand{.to = CommandTo(device, kSetUpCommand), .fluid = kind}.Message());
}

void ChangeTankSize(const tN2kDevice& device, double gallons) {
  if (IsFuelTankDevice(device)) {
    const auto place = BusData()->fuel.Layout().PlaceOf(device);
    if (place) N2kSetTankCapacity(*place, gallons, true);
    return;
  }
  const auto capacity = static_cast<std::uint32_t>(gallons / wire::kVolumeStep);
  Configure(device,
            tTankCommand{.to = CommandTo(device, kAdjustCommand), .capacity = capacity}.Message());
}

void RestoreDefaults(const tN2kDevice& device) {
  const bool isTrimTabs = device.ident.devicetype == kTrimTabDevice;
  if (!isTrimTabs) RenameDevice(device, {});
  Configure(device,
            CommandTo(device, isTrimTabs ? kResetTrimTabsCommand : int{kRestoreDefaultsCommand}));
}

void ResetTrimCalibration(const tN2kDevice& engine) {
  Configure(engine, CommandTo(engine, kResetEngineTrimCommand));
}

bool SwitchWaas(const tN2kDevice& receiver, bool on) {
  return Configure(receiver, tGpsCommand{.address = receiver.ident.address, .waas = on}.Message());
}

void RenameDevice(const tN2kDevice& device, const tString& name) {
  const auto bus = BusData();
  ChangeRecord(device, [&](tN2kDevice& record) {
    record.ident.deviceflags &= ~tDeviceIdent::kNamedByUser;
    if (name.IsEmpty()) return N2kRequestDeviceInfo(record.ident.address);
    record.ident.deviceflags |= tDeviceIdent::kNamedByUser;
    record.name = name;
  });
  bus->devices.Save();
}

void ChooseReceiver(const tDeviceIdent& receiver, bool isWanted) {
  kAutoGpsSelection.Save({false});
  kAutoGpsSelection.Commit();
  if (isWanted) {
    GPS().SetGpsSource(receiver);
  } else if (GPS().GetGpsSource().name.IsSameDevice(receiver.name)) {
    GPS().SetGpsSource(AnotherReceiver(receiver));
  }
  BusData()->devices.hasNews = true;
}
