#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

/** What travels between the unit and a scanner, or the interface module in front of it.
 *
 *  A message is a lead byte, a command, as many bytes of data as that command always has, and a
 *  carriage return. There is no checksum. Whoever gets a command or a status sends it back with the
 *  lead '#'. Between the messages a transmitting scanner sends its picture, a quarter in a frame. */
namespace scanner {

using tBytes = std::span<const std::uint8_t>;

constexpr std::uint8_t kCommandLead = '&';
constexpr std::uint8_t kSecondLead = '$';  // some commands go with this one
constexpr std::uint8_t kReplyLead = '#';
constexpr std::uint8_t kMessageEnd = '\r';

constexpr std::uint8_t kOn = 0x11;
constexpr std::uint8_t kOff = 0x00;

enum tCommand : std::uint8_t {
  kRange = 0x20,  // up to 0x2F: the top bits of the metres stand in the command
  kAlignment = '0',
  kBaudRequest = 'B',
  kBaudConfirm = 'C',
  kTriggerDelayLevel = 'D',
  kEchoExpansion = 'E',
  kRainClutterLevel = 'F',
  kGainLevel = 'G',
  kInterferenceLevel = 'I',
  kSoftware = 'N',
  kSeaClutterLevel = 'S',
  kOffsetX = 'X',
  kOffsetY = 'Y',
  kWarmUp = 'a',
  kError = 'e',
  kImageOn = 'i',
  kTrailMinutes = 'm',
  kPowerStatus = 'p',
  kModel = 'r',
  kTrailSeconds = 's',
  kTransmit = 't',
  kImageWidth = 'x',
  kImageHeight = 'y',
  kMainBangLevel = 0x86,
  kTransmitOffZone = 0x9C,
  kAntennaPark = 0xAA,
  kKeepAlive = 0xAB,

  // The interface module's
  kModuleRs232 = 0xC0,
  kModuleRs422 = 0xC1,
  kModulePowerOn = 0xC2,
  kModulePowerOff = 0xC3,
  kModuleVersion = 0xC4,
  kModuleKeepAlive = 0xC5,
  kModuleBuild = 0xC7,
};

/** With lead and end; 0 for a byte that is no command. */
std::size_t MessageLength(std::uint8_t command);

/** The picture is always a square of this side: the unit asks for no other. */
constexpr int kImageSide = 480;

constexpr std::uint8_t kFrameOpens = '{';  // four times each
constexpr std::uint8_t kFrameCloses = '}';
constexpr std::size_t kFrameMark = 4;
constexpr std::size_t kFrameHeader = 16;
constexpr std::size_t kPackingAt = 14, kQuadrantAt = 15;
constexpr std::uint8_t kWholePacking = 0, kQuadrantPacking = 1;

/** Of the frame with this header, 0 when it is no sound one. A module sends them `masked`: without
 *  the pixels outside the circle. */
std::size_t ImageFrameLength(tBytes header, bool masked);

}  // namespace scanner
