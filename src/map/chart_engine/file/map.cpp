#include "map/chart_engine/file/map.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <numbers>

namespace chart {

std::optional<tMap> tMap::Make(const tBox& bounds, tPoint size, uint32_t content) {
  constexpr double kMetresInDegree = 111136.2;
  constexpr double kMetresInRange = 3704.54;  // over 512 pixels
  constexpr int kWholePixels = 512;
  if (!IsOnEarth(bounds.low) || !IsOnEarth(bounds.high) || bounds.Width() < 1 ||
      bounds.Height() < 1 || std::min(size.x, size.y) < 1 || std::max(size.x, size.y) > UINT16_MAX)
    return {};

  // The range is that of a square as wide as the map.
  const int64_t top = bounds.low.y + bounds.Height() * size.x / size.y;
  if (top >= kLimitY || top == bounds.low.y) return {};
  const double degrees = ToLatLng({0, static_cast<int32_t>(top)})->lat - ToLatLng(bounds.low)->lat;
  const auto wholePixel = static_cast<uint32_t>(size.y) * (1 << kNativeZoom) / kWholePixels;
  return tMap{bounds, size, content, static_cast<int>(std::bit_width(wholePixel)) - 1,
              degrees * kMetresInDegree / kMetresInRange};
}

int tMap::HighestZoom() const { return std::min(wholeZoom, kNativeZoom + kHighestLevel); }

double tMap::RangeAt(int zoom) const { return std::ldexp(wholeRange, zoom - wholeZoom); }

int tMap::ZoomForRange(double range) const {
  return wholeZoom + static_cast<int>(std::floor(std::log2(range / wholeRange) + 0.5));
}

double tMap::BoundaryDistance(tPoint place) const {
  const tLatLng at = ToLatLng(place).value_or(tLatLng{});
  const tLatLng low = *ToLatLng(bounds.low), high = *ToLatLng(bounds.high);
  const double shrink = std::cos(at.lat * std::numbers::pi / 180);
  return 60 *
         std::min({at.lat - low.lat, high.lat - at.lat, NormalBearing(at.lng - low.lng) * shrink,
                   NormalBearing(high.lng - at.lng) * shrink});
}

}  // namespace chart
