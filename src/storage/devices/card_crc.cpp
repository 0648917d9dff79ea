#include "storage/devices/card_crc.h"

#include <array>

namespace {

/** Row n has the checksums of each byte with n zero bytes behind it, so that eight bytes go in at
 *  once: cards check every block on both sides of the wire. */
using tTables = std::array<std::array<uint16_t, 256>, 8>;

constexpr tTables MakeTables() {
  tTables tables{};
  for (int byte = 0; byte < 256; byte++) {
    uint16_t crc = uint16_t(byte << 8);
    for (auto& table : tables) {
      for (int bit = 0; bit < 8; bit++) crc = uint16_t(crc & 0x8000 ? crc << 1 ^ 0x1021 : crc << 1);
      table[size_t(byte)] = crc;
    }
  }
  return tables;
}

constexpr tTables kTables = MakeTables();

}  // namespace

uint8_t CommandCrc(std::span<const uint8_t> command) {
  uint8_t crc = 0;  // in the upper seven bits
  for (uint8_t byte : command) {
    crc ^= byte;
    for (int bit = 0; bit < 8; bit++) crc = uint8_t(crc & 0x80 ? (crc ^ 0x89) << 1 : crc << 1);
  }
  return crc | 1;
}

uint16_t BlockCrc(std::span<const uint8_t> data) {
  uint16_t crc = 0;
  size_t at = 0;
  for (; at + 8 <= data.size(); at += 8) {
    const uint8_t* next = &data[at];
    crc = uint16_t(kTables[7][next[0] ^ crc >> 8] ^ kTables[6][next[1] ^ (crc & 0xFF)] ^
                   kTables[5][next[2]] ^ kTables[4][next[3]] ^ kTables[3][next[4]] ^
                   kTables[2][next[5]] ^ kTables[1][next[6]] ^ kTables[0][next[7]]);
  }
  for (; at < data.size(); at++) crc = uint16_t(crc << 8 ^ kTables[0][crc >> 8 ^ data[at]]);
  return crc;
}
