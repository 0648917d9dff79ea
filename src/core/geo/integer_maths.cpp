#include "core/geo/integer_maths.h"

#include <array>
#include <cmath>
#include <cstdlib>
#include <limits>

#include "core/geo/angle.h"
#include "core/geo/rounding.h"

namespace {

constexpr std::array<int32_t, 91> kCosines = [] {
  std::array<int32_t, 91> table{};
  for (int k = 0; k <= 90; ++k) table[k] = RoundToInt32(65536 * std::cos(k * kRadiansPerDegree));
  return table;
}();

constexpr int32_t kQuarterTurn = 90 * 8;

/** Eighths of a degree for slopes from 0 to 1 in 512 steps. */
constexpr std::array<int32_t, 513> kArcTangents = [] {
  std::array<int32_t, 513> table{};
  for (int k = 0; k <= 512; ++k) {
    table[k] = RoundToInt32(8 * kDegreesPerRadian * std::atan(k / 512.0));
  }
  return table;
}();

}  // namespace

int32_t CosDeg16(int32_t degrees) {
  // The cosine is even, so the sign goes first.
  const int32_t angle = std::abs(degrees % 360);
  if (angle <= 90) return kCosines[angle];
  if (angle <= 180) return -kCosines[180 - angle];
  if (angle <= 270) return -kCosines[angle - 180];
  return kCosines[360 - angle];
}

int32_t SinDeg16(int32_t degrees) { return CosDeg16(degrees % 360 - 90); }

int32_t Atan2Eighths(int32_t y, int32_t x) {
  if (x == 0) return y == 0 ? 0 : y > 0 ? kQuarterTurn : -kQuarterTurn;
  int64_t rise = std::abs(static_cast<int64_t>(y));
  int64_t run = std::abs(static_cast<int64_t>(x));
  if (rise > 0x200000) {
    rise >>= 9;
    run >>= 9;
  }
  const int32_t steep =
      rise < run ? kArcTangents[rise * 512 / run] : kQuarterTurn - kArcTangents[run * 512 / rise];
  const int32_t angle = x > 0 ? steep : 2 * kQuarterTurn - steep;
  return y < 0 ? -angle : angle;
}

int32_t Atan2Deg(int32_t y, int32_t x) { return Atan2Eighths(y, x) >> 3; }

int32_t ISqrt(uint32_t value) { return RoundToInt32(std::sqrt(static_cast<double>(value))); }

int32_t IHypot(int32_t a, int32_t b) {
  const auto isShort = [](int32_t side) { return side == static_cast<int16_t>(side); };
  if (!isShort(a) || !isShort(b)) return std::numeric_limits<int32_t>::max();
  return ISqrt(static_cast<uint32_t>(a * a) + static_cast<uint32_t>(b * b));
}
