#pragma once

#include "core/settings_record.h"

/** Tells this unit from all others of its kind, on the boat's network and to a PC. */
struct tSerialNumber {
  std::uint64_t value = 0;

  void Fields(auto& record) {
    auto low = static_cast<std::uint32_t>(value);
    auto high = static_cast<std::uint32_t>(value >> 32);
    record.UInt32(low, high);
    value = std::uint64_t{high} << 32 | low;
  }
};

/** A new unit draws one. */
tSerialNumber DrawSerialNumber();

/** Lies behind the options that the user can reset. */
inline constexpr tSettingsRecord<tSerialNumber> kSerialNumber{
    .number = 138,
    .defaults = DrawSerialNumber,
    .whenMissing = tSettingsRecord<tSerialNumber>::WriteAndCommit};
