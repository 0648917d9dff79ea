#include "map/chart_engine/geo/mercator.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace chart {
namespace {

constexpr double kRadius = 6378388;
constexpr double kGeocentric = 1.0067642927;
constexpr double kQuarterTurn = 1.570796327;
constexpr double kDegrees = 180 / std::numbers::pi;

}  // namespace

tBox BoxAround(std::span<const tPoint> points) {
  tBox box{points.front(), points.front()};
  for (const tPoint p : points) {
    box.low = {std::min(box.low.x, p.x), std::min(box.low.y, p.y)};
    box.high = {std::max(box.high.x, p.x), std::max(box.high.y, p.y)};
  }
  return box;
}

int32_t FoldX(int64_t x) {
  if (std::abs(x) <= kMaxX) return static_cast<int32_t>(x);
  x %= kPeriodX;
  return static_cast<int32_t>(x > kMaxX ? x - kPeriodX : x < -kMaxX ? x + kPeriodX : x);
}

std::optional<tPoint> ToMetres(tLatLng position) {
  if (!(std::abs(position.lat) <= 80 && std::abs(position.lng) <= 180)) return {};
  const double geocentric = std::atan(std::tan(position.lat / kDegrees) / kGeocentric);
  return tPoint{
      std::clamp(static_cast<int32_t>(position.lng * kRadius / kDegrees), -kMaxX, kMaxX),
      static_cast<int32_t>(kRadius * std::log(std::tan((geocentric + kQuarterTurn) / 2)))};
}

bool IsOnEarth(tPoint metres) {
  return -kLimitY < metres.y && metres.y < kLimitY && -kMaxX <= metres.x && metres.x <= kMaxX;
}

std::optional<tLatLng> ToLatLng(tPoint metres) {
  if (!IsOnEarth(metres)) return {};
  const double geocentric = 2 * std::atan(std::exp(metres.y / kRadius)) - kQuarterTurn;
  return tLatLng{metres.y == 0 ? 0 : std::atan(std::tan(geocentric) * kGeocentric) * kDegrees,
                 std::clamp(metres.x * kDegrees / kRadius, -180.0, 180.0)};
}

tLatLng Midpoint(tLatLng a, tLatLng b) {
  const double turn = std::abs(a.lng - b.lng) > 180 ? 360 : 0;
  return {(a.lat + b.lat) / 2, NormalLongitude((a.lng + b.lng + turn) / 2)};
}

std::optional<tPoint> Midpoint(tPoint a, tPoint b) {
  const auto from = ToLatLng(a), to = ToLatLng(b);
  if (!from || !to) return {};
  return ToMetres(Midpoint(*from, *to));
}

double Bearing(tPoint from, tPoint to) {
  const double north = static_cast<double>(to.y) - from.y;
  return NormalBearing(std::atan2(FoldX(int64_t{to.x} - from.x), north) * kDegrees);
}

std::optional<double> RhumbDistance(tPoint from, tPoint to) {
  const auto a = ToLatLng(from), b = ToLatLng(to);
  if (!a || !b) return {};
  // From both legs: dividing one by the cosine of the course fails towards east and west.
  const double departure = NormalLongitude(b->lng - a->lng) * LongitudeScale((a->lat + b->lat) / 2);
  return 60 * std::hypot(b->lat - a->lat, departure);
}

double LongitudeScale(double latitude) {
  static constexpr double kScales[] = {
      1.0015, 1.0013, 1.0008, 0.9999, 0.9988, 0.9974, 0.9957, 0.9936, 0.9913, 0.9886, 0.9857,
      0.9824, 0.9789, 0.9750, 0.9709, 0.9664, 0.9617, 0.9567, 0.9513, 0.9457, 0.9398, 0.9336,
      0.9271, 0.9204, 0.9133, 0.9060, 0.8984, 0.8905, 0.8824, 0.8739, 0.8653, 0.8563, 0.8471,
      0.8376, 0.8279, 0.8179, 0.8077, 0.7973, 0.7866, 0.7756, 0.7644, 0.7530, 0.7414, 0.7295,
      0.7174, 0.7051, 0.6926, 0.6799, 0.6669, 0.6538, 0.6405, 0.6269, 0.6132, 0.5993, 0.5852,
      0.5710, 0.5565, 0.5420, 0.5272, 0.5123, 0.4972, 0.4820, 0.4666, 0.4511, 0.4355, 0.4197,
      0.4038, 0.3878, 0.3716, 0.3554, 0.3390, 0.3226, 0.3060, 0.2894, 0.2726, 0.2558, 0.2389,
      0.2220, 0.2049, 0.1878, 0.1707};
  return std::abs(latitude) <= 80 ? kScales[std::lround(std::abs(latitude))] : 0;
}

double NormalBearing(double degrees) {
  const double rest = std::fmod(degrees, 360);
  return rest < 0 ? rest + 360 : rest;
}

double NormalLongitude(double degrees) {
  const double rest = std::fmod(degrees, 360);
  return rest > 180 ? rest - 360 : rest < -180 ? rest + 360 : rest;
}

}  // namespace chart
