#pragma once

// The unit keeps distances in nautical miles, and depths and heights in feet; maps, wires and files
// mostly have metres. What the user is shown goes through core/unit_settings.h.

constexpr double kMetresPerNauticalMile = 1852;
constexpr double kMetresPerFoot = 0.3048;
constexpr double kFeetPerMetre = 1 / kMetresPerFoot;
