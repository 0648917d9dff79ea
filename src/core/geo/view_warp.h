#pragma once

#include <cstdint>

/** What tViewTransform::WarpPerspective fills the rows with that show no map. */
constexpr std::uint16_t kSkyPixel = 7646;
constexpr std::uint16_t kBeyondTheMapPixel = 15941;
