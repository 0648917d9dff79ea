#include "radar/picture/radar_plan.h"

#include <cmath>

#include "core/geo/angle.h"
#include "core/geo/rounding.h"
#include "graphics/graphics.h"

tRadarPlan tRadarPlan::In(const tRect& box, const tRadarRange& range) {
  const tSize label = tGraphics::GetTextExtent(kRadarFont, "000");
  const int aside = label.width / 2 + 3 * (label.width / 4);
  const int radius = std::min(box.Height() / 2 - label.height, box.Width() / 2 - aside);
  const tScreenPoint centre{(box.left + box.right) / 2, (box.top + box.bottom) / 2};
  const tScreenPoint offset{radius * range.offsetX / 100, radius * range.offsetY / 100};
  return {centre, radius, centre + offset};
}

bool tRadarPlan::Contains(tScreenPoint point) const {
  return std::hypot(point.x - centre.x, point.y - centre.y) <= radius + 1;
}

std::optional<double> tRadarPlan::ToRim(tScreenPoint from, double bearing) const {
  const double east = std::sin(bearing * kRadiansPerDegree);
  const double south = -std::cos(bearing * kRadiansPerDegree);
  const double x = centre.x - from.x, y = centre.y - from.y;
  const double aside = x * south - y * east;
  if (std::abs(aside) > radius) return std::nullopt;
  return x * east + y * south + std::sqrt(radius * radius - aside * aside);
}

tScreenPoint Towards(tScreenPoint from, double bearing, double pixels) {
  const auto part = [&](double share) {
    constexpr double kFarOutside = 10000;
    return RoundToInt32(std::clamp(pixels, -kFarOutside, kFarOutside) * share);
  };
  return {from.x + part(std::sin(bearing * kRadiansPerDegree)),
          from.y - part(std::cos(bearing * kRadiansPerDegree))};
}
