#include "map/chart_engine/geo/coarse_angles.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace chart {
namespace {

using std::numbers::pi;
constexpr double kStep = 0.0001;
constexpr double kQuarterTurn = 1.5707963268;
constexpr int kStepsInQuarter = 15708;

}  // namespace

double CoarseSin(double radians) {
  const double size = std::abs(radians);
  const double quarters = std::floor(size / kQuarterTurn);
  const double quadrant = std::fmod(quarters, 4);
  const double rest = quadrant == 1 || quadrant == 3 ? (quarters + 1) * kQuarterTurn - size
                                                     : size - quarters * kQuarterTurn;
  const double sine = std::sin(std::round(rest / kStep) * kStep);
  return (radians >= 0) == (quadrant < 2) ? sine : -sine;
}

double CoarseCos(double radians) { return CoarseSin(radians + kQuarterTurn); }

double CoarseAsin(double sine) {
  if (std::isnan(sine)) return 0;
  if (std::abs(sine) < 0.003) return sine;
  const double steps = std::round(std::asin(std::clamp(sine, -1.0, 1.0)) / kStep);
  return steps * kQuarterTurn / kStepsInQuarter;
}

double AngleOf(double opposite, double adjacent, double radius) {
  if (radius == 0) return 0;
  const double angle = CoarseAsin(opposite / radius);
  if (adjacent >= 0) return angle;
  return opposite >= 0 ? pi - angle : -pi - angle;
}

double PositiveAngle(double x, double y) {
  const double angle = std::atan2(y, x);
  return angle < 0 ? angle + 2 * pi : angle;
}

}  // namespace chart
