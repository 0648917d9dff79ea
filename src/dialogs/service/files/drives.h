#pragma once

#include <optional>
#include <vector>

#include "core/byte_array.h"
#include "storage/file_info.h"

/** Those that a user may look into, and that have something in them, formatted or not. */
std::vector<int> UsersDrives();

/** Nothing when the file is longer than `most`, or than the unit's memory, or can't be read to its
 *  end. */
std::optional<tByteArray> ReadFileInOnePiece(std::int32_t fileId, std::int32_t most = INT32_MAX);
