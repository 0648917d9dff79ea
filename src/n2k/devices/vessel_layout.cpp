#include "n2k/devices/vessel_layout.h"

#include "core/text/translate.h"
#include "n2k/data/data_types.h"
#include "userdata/data_type.h"

namespace {

constexpr struct {
  int engines;
  int tanks;
} kLayouts[tVesselLayout::kCodes] = {{1, 1}, {1, 2}, {2, 1}, {2, 2}, {3, 1}, {3, 3}};

bool IsCode(int code) { return code >= 0 && code < tVesselLayout::kCodes; }

bool IsOneOf(const tN2kDevice& device, std::initializer_list<int> types) {
  return std::ranges::count(types, device.ident.devicetype) > 0;
}

bool MeasuresLevelOf(const tN2kDevice& device, tFluid fluid) {
  return device.ident.devicetype == kFluidLevelDevice && GetDeviceFluidType(device) == fluid;
}

}  // namespace

tString PlaceLabel(tBoatPlace place) {
  constexpr const char* kLabels[kBoatPlaces] = {"PORT", "CNTR", "STBD"};
  return Tr(kLabels[place]);
}

tString PlaceMark(tBoatPlace place) { return " (" + PlaceLabel(place).Mid(0, 0) + ")"; }

std::optional<tBoatPlace> PlaceOfInstance(int instance, int count) {
  if (instance < 0 || instance >= count) return std::nullopt;
  if (count == 1) return kCentrePlace;
  return instance == 0 ? kPortPlace : instance == count - 1 ? kStarboardPlace : kCentrePlace;
}

std::optional<int> InstanceOfPlace(tBoatPlace place, int count) {
  for (int instance = 0; instance < count; ++instance) {
    if (PlaceOfInstance(instance, count) == place) return instance;
  }
  return std::nullopt;
}

tVesselLayout tVesselLayout::For(int engines, int tanks) {
  engines = std::clamp(engines, 1, kBoatPlaces);
  tVesselLayout best{-1};
  for (tVesselLayout each; each.code < kCodes; ++each.code) {
    if (each.Engines() == engines && best.Tanks() < std::max(tanks, 1)) best = each;
  }
  return best;
}

int tVesselLayout::Engines() const { return IsCode(code) ? kLayouts[code].engines : 0; }
int tVesselLayout::Tanks() const { return IsCode(code) ? kLayouts[code].tanks : 0; }

std::optional<tBoatPlace> tVesselLayout::PlaceOf(const tN2kDevice& device) const {
  const int count = IsPerEngineDevice(device) ? Engines() : IsFuelTankDevice(device) ? Tanks() : 0;
  return PlaceOfInstance(device.instance, count);
}

int GetDeviceFluidType(const tN2kDevice& device) {
  const tDataValue* level = device.values.Find(
      {kLevelData, tDataIdent::kAnyOne, tDataIdent::kAnyOne, tDataIdent::kWildcard});
  return level ? std::min<int>(level->ident.datamodifier, kUnknownFluid) : kUnknownFluid;
}

bool IsPerEngineDevice(const tN2kDevice& device) {
  const auto isOfEngine = [](const tDataValue& value) {
    return SubjectOf(value.ident) == tSubject::Engine;
  };
  // Batteries and the weather share the engines' type.
  if (device.ident.devicetype == kEngineDevice && !device.IsOwnProduct()) {
    return std::ranges::any_of(device.values, isOfEngine);
  }
  return IsOneOf(device, {kEngineDevice, kFuelFlowDevice}) || MeasuresLevelOf(device, kOilFluid);
}

bool IsFuelTankDevice(const tN2kDevice& device) { return MeasuresLevelOf(device, kFuelFluid); }

bool IsCalibratableDevice(const tN2kDevice& device) {
  return device.IsOwnProduct() &&
         IsOneOf(device, {kEngineDevice, kTrimTabDevice, kFluidLevelDevice});
}

bool MeasuresOneThing(const tN2kDevice& device) {
  return device.IsOwnProduct() && IsOneOf(device, {kFluidLevelDevice, kTemperatureDevice});
}

bool NeedsInstance(const tN2kDevice& device) {
  return device.IsOwnProduct() &&
         IsOneOf(device, {kEngineDevice, kFuelFlowDevice, kFluidLevelDevice});
}

bool KeepsVesselLayout(const tN2kDevice& device) {
  return NeedsInstance(device) ||
         (device.IsOwnProduct() && device.ident.devicetype == kStorageDevice);
}
