#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "storage/devices/card_registers.h"

/** What the card screen shows of the card in a slot of the instrument. */
struct tCardInfo {
  tCardKind kind = tCardKind::None;  // None also while a card is being tried
  std::string status;                // "Initizalized", else the last error
  int csdVersion = 0;
  uint32_t sectorCount = 0;
  uint32_t blockLength = 0;
  uint32_t transferClockHz = 0;
  uint32_t accessTimeNs = 0;
  uint32_t manufacturerId = 0;
  int32_t serialNumber = 0;
  tCardRegister csd{}, cid{};
  std::string csdText, cidText;  // the registers' bytes in decimal, one behind the other
};

constexpr int kCardSlots = 2;
tCardInfo& CardInfo(int slot);

/** Counts what went wrong on the wires of all slots, for whoever looks for the reason. */
struct tCardCounters {
  int transferErrors = 0;
  int unexpectedStates = 0;
  int failedRecoveries = 0;
  int retriesOfLastRead = 0;
};
extern tCardCounters cardCounters;
