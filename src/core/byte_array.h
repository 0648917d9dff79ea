#pragma once

#include <cstdint>
#include <vector>

/** A block of bytes that travels with a record; a copy has bytes of its own. */
using tByteArray = std::vector<std::uint8_t>;
