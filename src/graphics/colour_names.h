#pragma once

#include <array>

/** What the user calls the first sixteen palette entries (colours.h), in English. */
inline constexpr std::array<const char*, 16> kColourNames = {
    "Black",     "Blue",          "Green",        "Cyan",       "Red",         "Magenta",
    "Yellow",    "Light Gray",    "Dark Gray",    "Light Blue", "Light Green", "Light Cyan",
    "Light Red", "Light Magenta", "Light Yellow", "White"};
