#include "core/checksum.h"

#include <array>

namespace {

/** The remainders of all bytes for a polynomial whose lowest power stands at the top bit. */
template <class T>
constexpr std::array<T, 256> CrcTable(T polynomial) {
  std::array<T, 256> table{};
  for (int byte = 0; byte < 256; ++byte) {
    auto crc = static_cast<T>(byte);
    for (int bit = 0; bit < 8; ++bit) {
      crc = static_cast<T>(crc & 1 ? crc >> 1 ^ polynomial : crc >> 1);
    }
    table[byte] = crc;
  }
  return table;
}

constexpr auto kCrc8 = CrcTable<std::uint8_t>(0x8C);
constexpr auto kCrc16 = CrcTable<std::uint16_t>(0xA001);
constexpr auto kCrc32 = CrcTable<std::uint32_t>(0xEDB88320);

}  // namespace

std::uint8_t Crc8(std::span<const std::uint8_t> bytes) {
  std::uint8_t crc = 0;
  for (std::uint8_t byte : bytes) crc = kCrc8[byte ^ crc];
  return crc;
}

std::uint16_t Crc16(std::span<const std::uint8_t> bytes) {
  std::uint16_t crc = 0;
  for (std::uint8_t byte : bytes) {
    crc = static_cast<std::uint16_t>(crc >> 8 ^ kCrc16[(byte ^ crc) & 0xFF]);
  }
  return crc;
}

std::uint32_t Crc32(std::span<const std::uint8_t> bytes) {
  std::uint32_t crc = ~0U;
  for (std::uint8_t byte : bytes) crc = crc >> 8 ^ kCrc32[(byte ^ crc) & 0xFF];
  return ~crc;
}

std::uint16_t ByteSum16(std::span<const std::uint8_t> bytes) {
  std::uint32_t sum = 0;
  for (std::uint8_t byte : bytes) sum += byte;
  return static_cast<std::uint16_t>(sum);
}

std::int16_t WordSum16(std::span<const std::uint8_t> bytes) {
  std::uint32_t sum = 0;
  for (std::size_t i = 0; i + 1 < bytes.size(); i += 2) sum += bytes[i] | bytes[i + 1] << 8;
  return static_cast<std::int16_t>(sum);
}
