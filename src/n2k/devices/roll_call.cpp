#include "n2k/devices/roll_call.h"

#include "host/clock.h"
#include "n2k/can/standard_messages.h"
#include "n2k/devices/products.h"

namespace {

constexpr std::size_t kTextBytes = 32;
constexpr std::size_t kModelAt = 4;

tString TextAt(const tN2kMessage& message, std::size_t at) {
  return tString::FromMarkupText(message.Text(at, kTextBytes));
}

bool IsReceiver(const tN2kName& name) {
  return name.deviceClass == 60 && name.deviceFunction == 145;
}

/** One that speaks again may have been off, and have new software. */
bool IsSilent(const tN2kDevice& device) {
  constexpr int kSilenceMs = 1000;
  return device.state == tDeviceState::Pinging || device.state == tDeviceState::NotResponding ||
         host::TheClock().Milliseconds() - device.heardMs >= kSilenceMs;
}

/** Commands for a device must not reach the one that has its address now. */
void Move(tN2kDevice& device, std::uint8_t address, tBusData& bus) {
  if (tN2kDevice* before = bus.DeviceAt(address)) before->ident.address = kNullAddress;
  for (auto& name : bus.names) {
    if (name && name->IsSameDevice(device.ident.name)) name.reset();
  }
  device.ident.address = address;
  if (address < kNullAddress) bus.names[address] = device.ident.name;
}

}  // namespace

void tRollCall::Resume(tBusData& bus) {
  bus.devices.Load();
  for (tN2kDevice& device : bus.devices) {
    Move(device, device.ident.address, bus);
    products.Add(device.ident.address);
  }
}

void tRollCall::OnClaim(const tN2kMessage& claim, tBusData& bus) {
  const auto wire = claim.Raw<std::uint64_t>(0);
  if (!wire || claim.source >= kNullAddress) return;
  const tN2kName name = tN2kName::FromWire(*wire);
  tN2kDevice* device = bus.devices.Find(name);
  if (!device) {
    tN2kDevice newcomer;
    newcomer.ident = tDeviceIdent(tDeviceClass::N2kDevice);
    newcomer.ident.name = name;
    device = bus.devices.Add(newcomer);
    if (!device) return;
  }
  // A thermometer is called after the place that its instance tells.
  const bool isPlacedAnew = device->ident.name.deviceInstance != name.deviceInstance;
  const bool isBack = claim.source != asked && IsSilent(*device);
  if (isPlacedAnew || isBack || device->productCode < 0) products.Add(claim.source);
  device->ident.name = name;
  Move(*device, claim.source, bus);
  if (IsReceiver(name)) device->ident.devicetype = kGpsDevice;
  device->state = tDeviceState::Ok;
  bus.devices.OnHeard(*device);
  device->instance = name.deviceInstance;
  bus.devices.hasNews = true;
  std::erase(claims, claim.source);
}

void tRollCall::OnHeard(std::uint8_t address, tBusData& bus) {
  tN2kDevice* device = bus.DeviceAt(address);
  if (!device) return AskForClaim(address);
  bus.devices.OnHeard(*device);
}

void tRollCall::OnProductInformation(const tN2kMessage& message, tBusData& bus) {
  products.MarkDone(message.source);
  tN2kDevice* device = bus.DeviceAt(message.source);
  const auto code = message.Field<std::uint16_t>(2);
  if (!device) return;
  if (code) device->productCode = static_cast<std::int16_t>(*code);
  // Each maker numbers his own products.
  const bool isOurs = code && device->ident.name.Manufacturer() == kMakerCode;
  Identify(*device, isOurs ? FindProductByCode(*code) : nullptr, TextAt(message, kModelAt), bus);
  if (!bus.details.of.IsSameDevice(device->ident.name)) return;
  bus.details.softwareVersion = TextAt(message, kModelAt + kTextBytes);
  bus.details.modelVersion = TextAt(message, kModelAt + 2 * kTextBytes);
}

void tRollCall::OnMakersInformation(const tN2kMessage& message, tBusData& bus) {
  tN2kDevice* device = bus.DeviceAt(message.source);
  const tBytes version = Head(Tail(message.Bytes(), kModelAt + kTextBytes), 3);
  if (!device || version.size() < 3) return;
  std::ranges::copy(version, device->softwareVersion.begin());
  if (identified[message.source]) return;
  Identify(*device, FindProductByModel(*message.Raw<std::uint16_t>(2)), TextAt(message, kModelAt),
           bus);
}

void tRollCall::Identify(tN2kDevice& device, const tProduct* product, const tString& model,
                         tBusData& bus) {
  identified.set(device.ident.address);
  bus.devices.hasNews = true;
  if (!device.IsNamedByUser()) device.name = model;
  if (!product) return;

  device.ident.deviceflags |= tDeviceIdent::kOwnProduct;
  device.ident.devicetype = product->type;
  device.productCode = static_cast<std::int16_t>(product->productCode);
  hasLayoutKeeper |= KeepsVesselLayout(device);
  if (product->type == kEngineDevice)
    stack.Send(IsoRequest(kEngineSettingsPgn, device.ident.address));
  if (product->type == kTemperatureDevice && !device.IsNamedByUser()) {
    device.name = TemperatureSensorName(model, device.instance);
  }
}

void tRollCall::AskForClaim(std::uint8_t address) {
  if (address < kNullAddress && std::ranges::count(claims, address) == 0) claims.push_back(address);
}

void tRollCall::AskUnknown(const tBusData& bus) {
  for (const tN2kDevice& device : bus.devices) {
    if (device.productCode < 0 && device.state != tDeviceState::NotResponding)
      AskForProduct(device.ident.address);
  }
}

void tRollCall::SendClaimRequest() {
  asked = claims.empty() ? kNullAddress : claims.front();
  if (claims.empty()) return;
  stack.Send(IsoRequest(kAddressClaimPgn, asked));
  claims.erase(claims.begin());
}

void tRollCall::SendProductRequest() {
  const auto address = products.Next();
  isComplete = !address;
  if (!address) {
    identified.reset();
    return;
  }
  stack.Send(IsoRequest(kProductInformationPgn, *address));
  stack.Send(IsoRequest(kMakerProductPgn, *address));
}
