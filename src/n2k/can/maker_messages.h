#pragma once

#include "n2k/can/message.h"

/** The messages with which the unit sets up our own products on the network. What a command does not
 *  name goes out as "no change":
 *
 *      N2kSend(tTankCommand{.to = CommandTo(sensor, kSetUpCommand), .fluid = kOilFluid}.Message()); */

struct tN2kDevice;

/** Commands that most products understand alike. */
enum tDeviceCommand : int { kSetUpCommand = 0, kAdjustCommand = 1, kRestoreDefaultsCommand = 2 };

struct tCommandHead {
  int command = kSetUpCommand;
  int address = kEverybody;
  /** The one that the device has, or with kSetUpCommand is to have. */
  int instance = 255;
};
tCommandHead CommandTo(const tN2kDevice& device, int command);

constexpr int kSameNibble = 0x0F;
constexpr int kSameSignedByte = 0x7F;
constexpr int kSameSigned16 = 0x7FFF;
constexpr int kSame16 = 0xFFFF;

/** The warnings of a tank. */
struct tFluidWarnings {
  enum tSwitch : int { Off = 0, On = 1, Acknowledged = 3, Same = kSameNibble };
  tSwitch whenEmpty = Same;
  tSwitch whenFull = Same;
  int emptyPercent = kSameSignedByte;
  int fullPercent = kSameSignedByte;

  bool operator==(const tFluidWarnings&) const = default;
};

/** Gallons as the tenths of a litre that 16 bits hold; 6553.2 litres are the most. */
int VolumeField(double gallons);

struct tTemperatureCommand {
  tCommandHead to;
  int value = 0xFF;
  tN2kMessage Message() const;
};

struct tTrimTabCommand {
  tCommandHead to;
  int value = kSameNibble;
  tN2kMessage Message() const;
};

struct tSpeedCommand {
  tCommandHead to;
  int calibration = kSameSigned16;
  int flag = kSameNibble;
  tN2kMessage Message() const;
};

struct tGpsCommand {
  int address = kEverybody;
  int instance = 255;
  int mode = kSameNibble;
  int waas = 3;  // 0 off, 1 on
  tN2kMessage Message() const;
};

/** For engine interfaces and storage modules. */
struct tEngineCommand {
  tCommandHead to;
  int calibration = kSameSigned16;
  int fuel = kSame16;  // VolumeField
  int third = kSame16;
  int option = 3;                     // 2 bits
  int calibrationStep = kSameNibble;  // 1 begins it
  int flag = kSameNibble;
  tFluidWarnings warnings = {};
  int engineModel = kSameSignedByte;
  tN2kMessage Message() const;
};

/** For level sensors. */
struct tTankCommand {
  tCommandHead to;
  int fluid = kSameNibble;
  int calibrationLevel = kSameNibble;
  std::uint32_t capacity = 0xFFFFFFFF;  // tenths of a litre
  int calibrationPoints = kSameNibble;
  int flag = kSameNibble;
  tFluidWarnings warnings = {};
  tN2kMessage Message() const;
};

struct tFuelFlowCommand {
  tCommandHead to;
  int first = kSame16;
  int second = kSame16;
  int fuel = kSame16;  // VolumeField
  int flag = kSameNibble;
  tFluidWarnings warnings = {};
  tN2kMessage Message() const;
};

/** For everybody: the code of tVesselLayout and the gallons of its tanks from port on, 0 for none. */
tN2kMessage VesselLayoutMessage(int code, const std::array<double, 3>& capacities);
/** For all displays, 0 to 100. */
tN2kMessage BacklightMessage(int level);
/** The user has seen a tank's warning: the other displays drop it, too. */
tN2kMessage ClearFluidWarningMessage();

tN2kMessage SerialNumberMessage(int address, std::uint64_t serialNumber);
/** Nothing unless the message is for this address and came through whole. */
std::optional<std::uint64_t> ReadSerialNumber(const tN2kMessage& message, int address);
