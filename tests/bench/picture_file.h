#pragma once

#include <cstdint>
#include <string>

/** Writes screen pixels (RGB555, rows `stride` pixels apart) as a PNG picture. False when the file
 *  cannot be written. */
bool WritePng(const std::string& path, const std::uint16_t* pixels, int width, int height,
              int stride);
