#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

/** Gives each satellite in the sky a number of its own. In sentences every system counts from 1
 *  again: `letters` are those that a sentence begins with, `system` is what newer receivers say
 *  instead, or 0. GPS satellites keep theirs; those that send corrections get their PRN, which
 *  sentences shorten. */
std::int16_t SatelliteNumber(std::int16_t said, std::string_view letters, int system = 0);
/** What a sentence of the unit calls that satellite; nothing for those of systems that these sentences
 *  have no numbers for. */
std::optional<std::int16_t> SentenceNumber(std::int16_t prn);
