#pragma once

#include <cstdint>
#include <span>

/** The checksum of a card's commands, with the end bit that always follows it. */
uint8_t CommandCrc(std::span<const uint8_t> command);

/** The checksum of a card's data blocks (CRC-16-CCITT, beginning with 0). */
uint16_t BlockCrc(std::span<const uint8_t> data);
