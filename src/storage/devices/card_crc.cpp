#include "storage/devices/card_crc.h"

#include <array>
#include <cstring>

namespace {

/** Row n has the checksums of each byte with n zero bytes behind it, so that eight bytes go in at
 *  once. */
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

uint16_t CrcByTables(std::span<const uint8_t> data) {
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

/** 16 words with the same checksum as `kWords` words. Squaring x^16 + x^12 + x^5 + 1 only doubles
 *  its exponents, so it also divides the polynomial that has whole words in place of bits: a word
 *  may be left out when it is added to those that come 4, 11 and 16 behind it. */
template <class tWord, size_t kWords>
std::array<uint8_t, 16 * sizeof(tWord)> Shorten(const uint8_t* data) {
  constexpr size_t kLeftOut = kWords - 16;
  std::array<tWord, kWords> words;
#pragma GCC unroll 64
  for (size_t i = 0; i < kWords; i++) {
    tWord word;
    std::memcpy(&word, data + i * sizeof word, sizeof word);
    if (i >= 4 && i - 4 < kLeftOut) word ^= words[i - 4];
    if (i >= 11 && i - 11 < kLeftOut) word ^= words[i - 11];
    if (i >= 16) word ^= words[i - 16];
    words[i] = word;
  }
  std::array<uint8_t, 16 * sizeof(tWord)> rest;
  std::memcpy(rest.data(), &words[kLeftOut], rest.size());
  return rest;
}

}  // namespace

uint8_t CommandCrc(std::span<const uint8_t> command) {
  uint8_t crc = 0;
  for (const uint8_t byte : command) crc = kCommandTable[crc ^ byte];
  return crc | 1;
}

uint16_t BlockCrc(std::span<const uint8_t> data) {
  // Every sector is checked on both sides of the wire, which is much of what a transfer costs.
  if (data.size() != 512) return CrcByTables(data);
  return CrcByTables(Shorten<uint32_t, 32>(Shorten<uint64_t, 64>(data.data()).data()));
}
