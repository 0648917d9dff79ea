#pragma once

#include <span>

#include "core/byte_array.h"

/** A byte that comes twice is followed by how often it comes again. Empty when the result would be
 *  longer than `limit`. */
tByteArray EncodeRuns(std::span<const std::uint8_t> bytes, std::size_t limit);
tByteArray DecodeRuns(std::span<const std::uint8_t> code, std::size_t limit);
