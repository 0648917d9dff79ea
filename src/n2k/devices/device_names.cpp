#include "n2k/devices/device_names.h"

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "kernel/host/device_model.h"
#include "n2k/can/pgn.h"
#include "n2k/data/data_names.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/position_sources.h"
#include "nav/gps/gps.h"
#include "userdata/data_type.h"

namespace {

constexpr int kKnownMakers[] = {135, 137, 144, 147, 148, 154, 161, 163, 165, 168, 172};
constexpr int kFirstEngineMaker = 1850;
constexpr int kLastEngineMaker = 1863;

struct tKind {
  int deviceClass;
  int function;
  const char* name;
};
// clang-format off
constexpr tKind kKinds[] = {
    {25, 130, "Gateway"}, {25, 140, "Router"}, {25, 150, "Bridge"}, {25, 160, "Repeater"},
    {30, 130, "Switch"}, {30, 140, "Load"},
    {40, 130, "Follow-up Controller"}, {40, 140, "Mode Controller"}, {40, 150, "Autopilot"},
    {40, 160, "Heading Sensor"},
    {50, 130, "Engine Room Monitor"}, {50, 140, "Engine Interface"}, {50, 150, "Engine Controller"},
    {50, 160, "Engine Gateway"}, {50, 170, "Control Head"}, {50, 180, "Actuator"},
    {50, 190, "Gauge Interface"}, {50, 200, "Large Gauge"}, {50, 210, "Small Gauge"},
    {60, 130, "Depth Sounder"}, {60, 145, "GPS"}, {60, 150, "Loran C"}, {60, 155, "Speed Sensor"},
    {60, 160, "Turn Rate Indicator"}, {60, 170, "Integrated Navigation"}, {60, 200, "Radar"},
    {60, 205, "ECDIS"}, {60, 210, "ECS"}, {60, 220, "Direction Finder"},
    {70, 130, "EPIRB"}, {70, 140, "AIS"}, {70, 150, "DSC"}, {70, 160, "Data Receiver"},
    {70, 170, "Satellite"}, {70, 180, "MF/HF Radio"}, {70, 190, "VHF Radio"},
    {80, 130, "Time/Date System"}, {80, 140, "Voyage Data Recorder"},
    {80, 150, "Integrated Instrumentation"}, {80, 160, "Display"}, {80, 170, "Sensor"},
    {80, 180, "Weather Instrument"}, {80, 190, "Transducer"}, {80, 200, "NMEA 0183 Converter"}};
// clang-format on

bool IsKnownMaker(int code) {
  return std::ranges::count(kKnownMakers, code) > 0 ||
         (code >= kFirstEngineMaker && code <= kLastEngineMaker);
}

const tKind* FindKind(int deviceClass, int function) {
  const auto kind = std::ranges::find_if(kKinds, [=](const tKind& each) {
    return each.deviceClass == deviceClass && each.function == function;
  });
  return kind == std::end(kKinds) ? nullptr : kind;
}

tString WhatItIs(const tN2kDevice& device) {
  const tN2kName& name = device.ident.name;
  const bool isOfNetwork = device.ident.deviceclass == tDeviceClass::N2kDevice;
  const bool hasMaker = IsKnownMaker(name.Manufacturer());
  const bool hasKind = FindKind(name.deviceClass, name.deviceFunction) != nullptr;
  // Half of it says less than the model, as soon as that is known.
  const bool isListed = device.name.IsEmpty() ? hasMaker || hasKind : hasMaker && hasKind;
  if (isOfNetwork && isListed && name.Manufacturer() != kMakerCode) {
    return GetManufacturerName(name.Manufacturer()) + " " +
           GetDeviceKindName(name.deviceClass, name.deviceFunction);
  }
  tString text = device.ShownName();
  const tString anyFluid = "Fluid";
  const int at = text.FindString(anyFluid);
  if (device.ident.devicetype == kFluidLevelDevice && !device.values.IsEmpty() && at >= 0) {
    text.Delete(at, at + anyFluid.Length() - 1);
    text.Insert(at, FluidName(GetDeviceFluidType(device)));
  }
  return text;
}

/** A gateway may tell of both engines, and of a fuel tank beside one with water. */
bool TellsOfSeveral(const tN2kDevice& device) {
  return std::ranges::any_of(device.values, [&](const tDataValue& value) {
    tDataIdent alike = value.ident;
    alike.datainstance = tDataIdent::kAnyOne;
    if (device.ident.devicetype == kFluidLevelDevice) alike.datamodifier = tDataIdent::kAnyOne;
    alike.dataflags = tDataIdent::kWildcard;
    return device.values.Find(alike) != &value;
  });
}

tString WhichOne(const tN2kDevice& device, const tBusData& bus) {
  const int type = device.ident.devicetype;
  if (device.values.IsEmpty() || type == kUnknownDevice || TellsOfSeveral(device)) return {};
  const tVesselLayout layout = bus.fuel.Layout();
  if (IsPerEngineDevice(device) || IsFuelTankDevice(device)) {
    if ((IsPerEngineDevice(device) ? layout.Engines() : layout.Tanks()) < 2) return {};
    if (device.LacksInstance()) return " (" + Tr("Unconfigured") + ")";
    const auto place = layout.PlaceOf(device);
    return " " + (place ? PlaceLabel(*place) : Tr("Unconfigured"));
  }
  // Batteries and the weather share a type: it counts nothing that is alike.
  if (type == kEngineDevice) return {};
  if (bus.devices.CountByType(type) < 2 || device.LacksInstance()) return {};
  // As the tanks are called where they are set up.
  if (type == kFluidLevelDevice) return " " + IntText((device.instance & 0x0F) + 1);
  if (type != kTemperatureDevice) return " " + IntText(device.instance);
  const int number = device.instance - kFirstNumberedTemperature + 1;
  return number >= 1 && number <= 3 ? " " + IntText(number) : tString();
}

}  // namespace

tString GetDeviceDisplayName(const tN2kDevice& device, bool plain) {
  if (plain || device.IsNamedByUser()) return device.ShownName();
  const bool isChosen = device.ident.devicetype == kGpsDevice &&
                        device.ident.name.IsSameDevice(GPS().GetGpsSource().name);
  const auto bus = BusData();
  const bool isActive = isChosen && bus->devices.CountByType(kGpsDevice) + HasOwnReceiver() > 1;
  return WhatItIs(device) + WhichOne(device, *bus) +
         (isActive ? " (" + Tr("Active") + ")" : tString());
}

tString GetManufacturerName(int code) {
  if (code == 0) return Tr("Internal");
  if (code == kMakerCode) return BrandName(tBrand::Velmarix);
  return IsKnownMaker(code) ? Tr("Manufacturer %s", {IntText(code)}) : Tr("Unknown");
}

tString GetDeviceKindName(int deviceClass, int function) {
  const tKind* kind = FindKind(deviceClass, function);
  return kind ? tString(kind->name) : Tr("Unknown Device");
}
