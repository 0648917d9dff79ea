#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>

#include "core/byte_array.h"

/** What a PC and the unit send each other: a header of nine bytes, most with a payload and its
 *  checksum behind it. Numbers stand with their highest byte first. */

enum tPcCommand : std::uint8_t {
  kPcImage = 2,  // software for the unit in one piece
  kPcPing = 4,
  kPcNewRate = 5,
  kPcUserDataGet = 7,  // with a length: as kPcUserData
  kPcUserData = 8,
  kPcBlocks = 9,       // software in numbered blocks
  kPcMoreBlocks = 10,  // its second part
};

/** What software is marked with that is for this unit. */
constexpr std::uint8_t kPcUnitKind = 2;
constexpr std::uint8_t kPcUnitProduct = 122;

struct tPcHeader {
  static constexpr int kSize = 9;
  static constexpr int kLongestPayload = 0xFFFFFF;

  std::uint8_t command = 0;
  std::uint32_t length = 0;  // 24 bits
  std::uint8_t kind = 0;
  std::uint8_t product = 0;

  /** Of blocks, where the length has no other use. */
  int RateIndex() const { return static_cast<int>(length >> 16); }
  int Blocks() const { return static_cast<int>(length & 0xFFFF); }

  tByteArray Bytes() const;
};

/** Nothing when the bytes are no header. */
std::optional<tPcHeader> ReadPcHeader(std::span<const std::uint8_t, tPcHeader::kSize> bytes);

/** Header, payload and checksum, ready to be sent. */
tByteArray MakePcFrame(std::uint8_t command, std::span<const std::uint8_t> payload,
                       std::uint8_t kind = 0, std::uint8_t product = 0);

/** A block of software as it goes out: its number, the bytes, and the checksum of both. */
constexpr int kPcBlockBytes = 1024;
tByteArray MakePcBlock(int number, std::span<const std::uint8_t> bytes);
/** True when the last two bytes are the checksum of those before them. */
bool HasGoodChecksum(std::span<const std::uint8_t> payload);
