#pragma once

#include <cstdint>
#include <span>
#include <string>

namespace mapmaker {

/** The file is there whole or as it was before, and a unit that reads it meanwhile reads the old one.
 *  Throws std::runtime_error when it can't be written. */
void ReplaceFile(const std::string& path, std::span<const uint8_t> bytes);

}  // namespace mapmaker
