#include "n2k/can/maker_messages.h"

#include <algorithm>

#include "core/geo/rounding.h"
#include "n2k/can/wire_units.h"
#include "services/sensors/n2k_device.h"

namespace {

using std::uint16_t;

/** A serial number is followed by itself with these bits turned round. */
constexpr std::uint64_t kSerialCheckBits = 0x5A3CC3A5960FF069;

tN2kMessage Begin(tPgn pgn, const tCommandHead& to) {
  return tN2kMessage::OfMaker(pgn).Byte(to.command).Byte(to.address).Byte(to.instance);
}

tN2kMessage& PutWarnings(tN2kMessage& message, const tFluidWarnings& warnings) {
  return message.Nibbles(warnings.whenEmpty, warnings.whenFull)
      .Byte(warnings.emptyPercent)
      .Byte(warnings.fullPercent);
}

}  // namespace

tCommandHead CommandTo(const tN2kDevice& device, int command) {
  return {command, device.ident.address, device.instance};
}

int VolumeField(double gallons) {
  return RoundToInt32(std::clamp<double>(gallons / wire::kVolumeStep, 0, 0xFFFC));
}

tN2kMessage tTemperatureCommand::Message() const {
  return Begin(kTemperatureCommandPgn, to).Byte(value).Unused(2);
}

tN2kMessage tTrimTabCommand::Message() const {
  return Begin(kTrimTabCommandPgn, to).Nibbles(value, kSameNibble).Unused(2);
}

tN2kMessage tSpeedCommand::Message() const {
  return Begin(kSpeedCommandPgn, to).Put<uint16_t>(calibration).Nibbles(flag, kSameNibble);
}

tN2kMessage tGpsCommand::Message() const {
  return tN2kMessage::OfMaker(kGpsSettingsPgn)
      .Byte(address)
      .Byte(instance)
      .Nibbles(mode, waas | 0x0C)
      .Unused(3);
}

tN2kMessage tEngineCommand::Message() const {
  tN2kMessage message = Begin(kEngineSettingsPgn, to);
  message.Put<uint16_t>(calibration).Put<uint16_t>(fuel).Put<uint16_t>(third);
  message.Byte((option & 3) | calibrationStep << 2 | 0xC0).Nibbles(flag, kSameNibble);
  return PutWarnings(message, warnings).Byte(engineModel);
}

tN2kMessage tTankCommand::Message() const {
  tN2kMessage message = Begin(kTankCommandPgn, to);
  message.Nibbles(fluid, calibrationLevel)
      .Put<std::uint32_t>(capacity)
      .Nibbles(flag, calibrationPoints);
  return PutWarnings(message, warnings);
}

tN2kMessage tFuelFlowCommand::Message() const {
  tN2kMessage message = Begin(kFuelFlowCommandPgn, to);
  message.Put<uint16_t>(first).Put<uint16_t>(second).Put<uint16_t>(fuel).Nibbles(flag, kSameNibble);
  return PutWarnings(message, warnings);
}

tN2kMessage VesselLayoutMessage(int code, const std::array<double, 3>& capacities) {
  tN2kMessage message = tN2kMessage::OfMaker(kSetVesselLayoutPgn).Byte(kEverybody);
  for (const double gallons : capacities) {
    const int field = VolumeField(gallons);
    message.Put<uint16_t>(field == 0 ? kSame16 : field);
  }
  return message.Nibbles(code, 0);
}

tN2kMessage BacklightMessage(int level) {
  return tN2kMessage::OfMaker(kBacklightPgn, 7).Byte(level).Unused(5);
}

tN2kMessage ClearFluidWarningMessage() {
  constexpr int kSeen = tFluidWarnings::Acknowledged;
  return tN2kMessage::OfMaker(kClearFluidWarningPgn, 7)
      .Unused(3, 0)
      .Nibbles(kSeen, kSeen)
      .Unused(2);
}

tN2kMessage SerialNumberMessage(int address, std::uint64_t serialNumber) {
  return tN2kMessage::OfMaker(kSerialNumberPgn, 7)
      .Byte(address)
      .Put<std::uint64_t>(serialNumber)
      .Put<std::uint64_t>(serialNumber ^ kSerialCheckBits);
}

std::optional<std::uint64_t> ReadSerialNumber(const tN2kMessage& message, int address) {
  const auto number = message.Raw<std::uint64_t>(3);
  const bool isSound = number && message.Raw<std::uint64_t>(11) == (*number ^ kSerialCheckBits);
  const bool isForUs = address <= kLastAddress && message.Raw<std::uint8_t>(2) == address;
  return isSound && isForUs ? number : std::nullopt;
}
