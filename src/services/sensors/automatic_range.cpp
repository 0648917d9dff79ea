#include "services/sensors/automatic_range.h"

#include <cmath>

#include "userdata/depth_range.h"

std::optional<tSonarRange> RangeForBottom(const tSonarRange& shown, float depth,
                                          const tUnitSettings& units) {
  const double factor = units.Depth().factor;
  const bool fromSurface = shown.upperLimit == 0;
  // Round again, as it was chosen.
  const double scale = std::round(shown.lowerLimit / tSonarRange::kPingPart * factor * 100) / 100;
  if (fromSurface && DepthFitsRange(scale, depth * factor)) return std::nullopt;

  const int range = ChooseDepthRange(scale, depth * factor, units.depth);
  if (fromSurface && std::abs(range - scale) <= 0.001) return std::nullopt;
  tSonarRange next = shown;
  next.upperLimit = 0;
  next.lowerLimit = static_cast<float>(range / factor * tSonarRange::kPingPart);
  return next;
}
