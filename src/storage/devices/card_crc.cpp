#include "storage/devices/card_crc.h"

#include <array>

namespace {

/** The checksum of a command's byte, in the upper seven bits. */
constexpr auto kCommandTable = [] {
  std::array<uint8_t, 256> table{};
  for (size_t byte = 0; byte < table.size(); byte++) {
    auto crc = uint8_t(byte);
    for (int bit = 0; bit < 8; bit++) crc = uint8_t(crc & 0x80 ? (crc ^ 0x89) << 1 : crc << 1);
    table[byte] = crc;
  }
  return table;
}();

constexpr auto kBlockTable = [] {
  std::array<uint16_t, 256> table{};
  for (size_t byte = 0; byte < table.size(); byte++) {
    auto crc = uint16_t(byte << 8);
    for (int bit = 0; bit < 8; bit++) crc = uint16_t(crc & 0x8000 ? crc << 1 ^ 0x1021 : crc << 1);
    table[byte] = crc;
  }
  return table;
}();

}  // namespace

uint8_t CommandCrc(std::span<const uint8_t> command) {
  uint8_t crc = 0;
  for (const uint8_t byte : command) crc = kCommandTable[crc ^ byte];
  return crc | 1;
}

uint16_t BlockCrc(std::span<const uint8_t> data) {
  uint16_t crc = 0;
  for (const uint8_t byte : data) crc = uint16_t(crc << 8 ^ kBlockTable[crc >> 8 ^ byte]);
  return crc;
}
