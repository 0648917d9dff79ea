#pragma once

#include <cstdint>
#include <span>

/** The checksums of files, records and links. No bytes give 0. */

/** CRC-8/MAXIM-DOW. */
std::uint8_t Crc8(std::span<const std::uint8_t> bytes);
/** CRC-16/ARC. */
std::uint16_t Crc16(std::span<const std::uint8_t> bytes);
/** CRC-32/ISO-HDLC, for whole files. */
std::uint32_t Crc32(std::span<const std::uint8_t> bytes);
std::uint16_t ByteSum16(std::span<const std::uint8_t> bytes);
/** Sum of the little-endian 16-bit words; an odd last byte does not count. */
std::int16_t WordSum16(std::span<const std::uint8_t> bytes);
