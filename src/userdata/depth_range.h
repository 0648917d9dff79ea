#pragma once

#include <span>

#include "core/unit_settings.h"

/** The depth ranges that a sonar chart can have, in whole units, the smallest first. */
std::span<const int> DepthRanges(tDepthUnit unit);

/** Whether the bottom lies well within a chart: neither near its lower edge nor far above it. */
constexpr bool DepthFitsRange(double range, double depth) {
  return 0.4 * range <= depth && depth <= 0.95 * range;
}

/** The range that shows the bottom well, as near to the one shown now as can be. */
int ChooseDepthRange(double shown, double depth, tDepthUnit unit);
