#pragma once

#include <optional>

#include "core/unit_settings.h"
#include "userdata/settings/sonar_chart.h"

/** The range that a sonar chart needs for its bottom, in feet; nothing when the one it has will do.
 *  Automatic ranges begin at the surface and are round numbers in the user's unit. */
std::optional<tSonarRange> RangeForBottom(const tSonarRange& shown, float depth,
                                          const tUnitSettings& units);
