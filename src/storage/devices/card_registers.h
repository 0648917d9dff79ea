#pragma once

#include <array>
#include <cstdint>

#include "storage/devices/media_info.h"

/** A card's 128-bit register as it comes over the wire, most significant byte first. */
using tCardRegister = std::array<uint8_t, 16>;

/** Bits `high` to `low`, at most 32 of them, counted from 127 down as card makers do. */
uint32_t RegisterBits(const tCardRegister& from, int high, int low);
void SetRegisterBits(tCardRegister& to, int high, int low, uint32_t value);

enum class tCardKind { Sd, Mmc, None };

/** What a card's CSD register tells of its size and speed. */
struct tCardData {
  int version = 1;  // 2: a high-capacity card
  uint32_t readBlockLength = 0;
  uint32_t writeBlockLength = 0;
  uint32_t sectorCount = 0;  // of 512 bytes
  bool partialReads = false;
  bool partialWrites = false;
  bool isWriteProtected = false;  // the whole card, for good or for now
  uint32_t accessTimeNs = 0;
  uint32_t accessClocks = 0;
  uint32_t writeFactor = 1;  // how much longer a write takes than a read
};
tCardData ReadCsd(const tCardRegister& csd, tCardKind kind);

/** Maker, name and serial number from a card's CID register. */
tMediaInfo ReadCid(const tCardRegister& cid, tCardKind kind);
