#pragma once

#include <cstdint>

/** The NAME by which a device makes itself known on the boat's NMEA 2000 bus. */
struct tN2kName {
  std::uint32_t serialWord = 0;  // unique number in 21 bits, manufacturer code in 11
  std::uint8_t deviceInstance = 0;
  std::uint8_t deviceFunction = 0;
  std::uint8_t deviceClass = 0;
  std::uint8_t groupByte = 0;  // system instance in 4 bits, industry group in 3

  /** Stands for whatever device there is. */
  static constexpr tN2kName Any() { return {0xFFFFFFFF, 0xFF, 0xFF, 0xFF, 0x7F}; }
  /** From the 64 bits of an address claim. */
  static constexpr tN2kName FromWire(std::uint64_t name) {
    const auto byteAt = [name](int bit) { return static_cast<std::uint8_t>(name >> bit); };
    return {static_cast<std::uint32_t>(name), byteAt(32), byteAt(40),
            static_cast<std::uint8_t>(byteAt(49) & 0x7F),
            static_cast<std::uint8_t>(byteAt(56) & 0x7F)};
  }

  constexpr int UniqueNumber() const { return static_cast<int>(serialWord & 0x1FFFFF); }
  constexpr int Manufacturer() const { return static_cast<int>(serialWord >> 21); }
  constexpr int SystemInstance() const { return groupByte & 0x0F; }
  constexpr int IndustryGroup() const { return groupByte >> 4 & 0x07; }

  /** Instances don't count: the user may change them. */
  constexpr bool IsSameDevice(const tN2kName& other) const {
    return serialWord == other.serialWord && deviceFunction == other.deviceFunction &&
           deviceClass == other.deviceClass && IndustryGroup() == other.IndustryGroup();
  }
  bool operator==(const tN2kName&) const = default;

  void Fields(auto& record) {
    record.UInt32(serialWord).UInt8(deviceInstance, deviceFunction, deviceClass, groupByte);
    groupByte &= 0x7F;
  }
};
