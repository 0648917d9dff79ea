#include "storage/devices/card_registers.h"

uint32_t RegisterBits(const tCardRegister& from, int high, int low) {
  uint32_t value = 0;
  for (int bit = high; bit >= low; bit--)
    value = value << 1 | (from[size_t(15 - bit / 8)] >> bit % 8 & 1);
  return value;
}

void SetRegisterBits(tCardRegister& to, int high, int low, uint32_t value) {
  for (int bit = low; bit <= high; bit++, value >>= 1) {
    uint8_t& byte = to[size_t(15 - bit / 8)];
    const uint8_t mask = uint8_t(1 << bit % 8);
    byte = value & 1 ? byte | mask : byte & ~mask;
  }
}

tCardData ReadCsd(const tCardRegister& csd, tCardKind kind) {
  constexpr uint32_t kTenths[] = {10, 10, 12, 13, 15, 20, 25, 30, 35, 40, 45, 50, 55, 60, 70, 80};
  tCardData card;
  card.version = kind == tCardKind::Sd && RegisterBits(csd, 127, 126) == 1 ? 2 : 1;
  card.readBlockLength = 1u << RegisterBits(csd, 83, 80);
  card.writeBlockLength = 1u << RegisterBits(csd, 25, 22);
  if (card.version == 2) {
    card.sectorCount = (RegisterBits(csd, 69, 48) + 1) * 1024;
  } else {
    const uint64_t blocks = uint64_t(RegisterBits(csd, 73, 62) + 1)
                            << (RegisterBits(csd, 49, 47) + 2);
    card.sectorCount = uint32_t(blocks * card.readBlockLength / 512);
  }
  card.partialReads = RegisterBits(csd, 79, 79);
  card.partialWrites = RegisterBits(csd, 21, 21);
  card.isWriteProtected = RegisterBits(csd, 13, 12) != 0;
  uint32_t unit = 1;
  for (uint32_t i = RegisterBits(csd, 114, 112); i > 0; i--) unit *= 10;
  card.accessTimeNs = uint32_t(uint64_t(kTenths[RegisterBits(csd, 118, 115)]) * unit / 10);
  card.accessClocks = RegisterBits(csd, 111, 104) * 100;
  card.writeFactor = 1u << RegisterBits(csd, 28, 26);
  return card;
}

tMediaInfo ReadCid(const tCardRegister& cid, tCardKind kind) {
  const bool isSd = kind == tCardKind::Sd;
  tMediaInfo info;
  if (kind == tCardKind::None) return info;
  info.valid = true;
  info.manufacturerId = RegisterBits(cid, 127, 104);
  for (int high = 103; high > (isSd ? 63 : 55); high -= 8)
    info.productName += char(RegisterBits(cid, high, high - 7));
  info.revisionMajor = int16_t(isSd ? RegisterBits(cid, 63, 60) : RegisterBits(cid, 47, 44));
  info.revisionMinor = int16_t(isSd ? RegisterBits(cid, 59, 56) : RegisterBits(cid, 43, 40));
  info.serialNumber = int32_t(isSd ? RegisterBits(cid, 55, 24) : RegisterBits(cid, 39, 16));
  if (info.serialNumber == -1) info.serialNumber = 0;
  info.month = int16_t(isSd ? RegisterBits(cid, 11, 8) : RegisterBits(cid, 15, 12));
  info.year = int16_t(isSd ? 2000 + RegisterBits(cid, 19, 12) : 1997 + RegisterBits(cid, 11, 8));
  return info;
}
