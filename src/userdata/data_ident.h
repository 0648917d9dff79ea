#pragma once

#include <cstdint>

#include "userdata/n2k_name.h"

/** Where a reading comes from. */
enum class tDeviceClass : std::int32_t {
  Gps = 0,
  Sonar = 1,
  Temperature = 2,
  Internal = 3,
  N2kDevice = 4,
  Radar = 5,
  Computed = 6,  // worked out by the unit itself
  Any = 7,
};

/** A source of readings. The plain value stands for any source. */
struct tDeviceIdent {
  enum tFlags : std::uint8_t { kOwnProduct = 1, kNamedByUser = 2 };
  static constexpr std::uint8_t kNoAddress = 255;
  static constexpr std::int32_t kUnknownType = 12;

  tDeviceClass deviceclass = tDeviceClass::Any;
  std::int32_t devicetype = kUnknownType;
  tN2kName name = tN2kName::Any();
  std::uint8_t address = kNoAddress;
  std::uint8_t deviceflags = 0;

  constexpr tDeviceIdent() = default;
  /** The usual source of a class, until a certain device is known. */
  explicit constexpr tDeviceIdent(tDeviceClass source) : deviceclass(source) {
    if (source == tDeviceClass::Gps) devicetype = 0;
    if (source == tDeviceClass::Sonar) devicetype = 10;
    if (source == tDeviceClass::Computed || source == tDeviceClass::Any) return;
    name = {};
    address = 0;
  }

  bool operator==(const tDeviceIdent&) const = default;

  void Fields(auto& record) {
    record.Part(name).UInt8(address).Int16(deviceclass).UInt8(deviceflags).Int16(devicetype);
  }
};

/** What is measured: one kind of reading. */
struct tDataIdent {
  enum tFlags : std::uint8_t {
    kOwnText = 1,
    kValid = 2,      // never stored
    kConverted = 4,  // in the user's units already
    kWildcard = 8,   // an instance or modifier of 255 matches any
    kAutomatic = 16,
    kNeverExpires = 32,
    kNotOffered = 64,
    kFindSource = 128,
  };
  static constexpr std::int32_t kNone = 88;
  static constexpr std::uint8_t kAnyOne = 255;

  std::int32_t datatype = kNone;
  std::uint8_t datamodifier = 0;  // tells kinds of one type apart: speed over ground or in water
  std::uint8_t datainstance = 0;  // tells engines, tanks, batteries apart
  std::uint8_t dataflags = 0;

  bool operator==(const tDataIdent&) const = default;

  /** Whether this is what is looked for. */
  constexpr bool Matches(const tDataIdent& wanted) const {
    const auto fits = [&](std::uint8_t mine, std::uint8_t asked) {
      return mine == asked || (asked == kAnyOne && (wanted.dataflags & kWildcard) != 0);
    };
    return datatype == wanted.datatype && fits(datainstance, wanted.datainstance) &&
           fits(datamodifier, wanted.datamodifier);
  }

  /** Who usually delivers it. */
  tDeviceClass DefaultDeviceClass() const;

  void Fields(auto& record) {
    std::uint8_t stored = dataflags & ~kValid;
    record.Int16(datatype).UInt8(datainstance, datamodifier, stored);
    dataflags = stored & ~kValid;
  }
};

/** One reading from one source: what a data box, a gauge or a window of a page layout shows. The
 *  plain value shows nothing, from anywhere. */
struct tDeviceDataIdent {
  tDeviceIdent device;
  tDataIdent data;

  constexpr tDeviceDataIdent() = default;
  constexpr tDeviceDataIdent(const tDeviceIdent& device, const tDataIdent& data)
      : device(device), data(data) {}
  /** From its usual source. */
  explicit tDeviceDataIdent(const tDataIdent& data)
      : device(data.DefaultDeviceClass()), data(data) {}
  tDeviceDataIdent(int type, int modifier, bool automatic);

  constexpr bool Matches(const tDeviceDataIdent& wanted) const {
    return data.Matches(wanted.data) && device.name.IsSameDevice(wanted.device.name);
  }
  bool operator==(const tDeviceDataIdent&) const = default;

  void Fields(auto& record) { record.Part(device, data); }
};
