#pragma once

#include <cstdint>

/** The commands of memory cards that drivers send and the card made of an image file takes. */
enum tCardCommand : uint8_t {
  kGoIdle = 0,
  kSendOpCond = 1,
  kAllSendCid = 2,
  kSetRelativeAddress = 3,
  kSetBusWidthOfSd = 6,
  kSelectCard = 7,
  kSendCsd = 9,
  kSendCid = 10,
  kStopTransmission = 12,
  kSendStatus = 13,
  kSetBlockLength = 16,
  kReadOneBlock = 17,
  kWriteOneBlock = 24,
  kClearProtection = 29,
  kSdSendOpCond = 41,
  kSetClearPullUp = 42,
  kNextIsForSd = 55,
  kCrcOnOff = 59,
};
