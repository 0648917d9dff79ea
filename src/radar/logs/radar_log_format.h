#pragma once

#include <array>
#include <optional>
#include <variant>

#include "core/byte_array.h"
#include "core/stream.h"
#include "core/text/string.h"
#include "services/sensors/radar_events.h"

// A ".rlg" file: a header, then blocks of one size, each with a spoke or with what the boat did.

struct tRadarLogHeader {
  static constexpr int kSmallestBlock = 18;
  static constexpr int kLargestBlock = 4096;

  std::int32_t begun = 0;  // seconds since 2000
  std::int32_t blockSize = 0;
  /** The unit's name, version and build; the scanner's model, version and serial number; its
   *  module's version and build. */
  std::array<tString, 8> texts = {};

  tByteArray Encode() const;
  /** Nothing for what cannot be played. */
  static std::optional<tRadarLogHeader> Read(tStream& file);
};

struct tRadarNavRecord {
  std::uint32_t ms = 0;  // of the unit's clock
  tRadarLogPosition boat = {};
  std::optional<tReading> depth = {};  // feet
};

using tRadarLogRecord = std::variant<tRadarSpoke, tRadarNavRecord>;

/** Exactly one block; samples that find no room in it are left out. */
tByteArray EncodeSpoke(const tRadarSpoke& spoke, int blockSize);
tByteArray EncodeNavRecord(const tRadarNavRecord& record, int blockSize);

/** Nothing for a block that no radar can have made. */
std::optional<tRadarLogRecord> DecodeRadarBlock(std::span<const std::uint8_t> block);
