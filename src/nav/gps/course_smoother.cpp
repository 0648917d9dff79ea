#include "nav/gps/course_smoother.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "core/geo/integer_maths.h"
#include "core/geo/rounding.h"

namespace {

constexpr double kFast = 3.5;
constexpr double kVeryFast = 10;
constexpr double kStanding = 0.6;
constexpr int kHoldMs = 20000;

int ToDegrees(double course) { return RoundToInt32(course * kDegreesPerRadian); }

}  // namespace

tCourseSmoother::tDirection::tDirection(int degrees)
    : cosine(static_cast<std::int8_t>(CosDeg16(degrees) * 100 >> 16)),
      sine(static_cast<std::int8_t>(SinDeg16(degrees) * 100 >> 16)) {}

void tCourseSmoother::Restart(double course) {
  recent.fill(tDirection(ToDegrees(course)));
  lastFastCourse = course;
}

/** Where the boat really goes, when the receiver's courses on the way there say something else. */
int tCourseSmoother::TravelledDegrees(double speed, double course, const tMercatorPoint& position) {
  constexpr double kWay = 40;  // metres of the map; the direction of a shorter one is guesswork
  constexpr double kLeap = 10 * kWay;
  constexpr int kTolerance = 5;  // degrees
  const tMercatorPoint from = comparedAt.value_or(position);
  const std::int32_t north = DifferenceY(from.y, position.y);
  const std::int32_t east = DifferenceX(from.x, position.x);
  said += speed * std::polar(1.0, course);
  const double way = std::hypot(north, east);
  if (!comparedAt || way >= kWay) {
    const double apart = std::remainder(Atan2Deg(east, north) - ToDegrees(std::arg(said)), 360);
    const bool isWrong = way >= kWay && way < kLeap && std::abs(apart) > kTolerance;
    correction = isWrong ? static_cast<int>(apart) : 0;
    comparedAt = position;
    said = 0;
  }
  return ToDegrees(course) + correction;
}

/** Nothing when the directions cancel each other out. */
std::optional<int> tCourseSmoother::MeanDegrees() const {
  constexpr int kFaint = 10;
  int cosines = 0, sines = 0;
  for (const tDirection& direction : recent) {
    cosines += direction.cosine;
    sines += direction.sine;
  }
  if (std::abs(cosines) < kFaint && std::abs(sines) < kFaint) return std::nullopt;
  return Atan2Deg(sines, cosines);
}

double tCourseSmoother::Smooth(double speed, double course, const tMercatorPoint& position,
                               std::int64_t nowMs) {
  course = std::fmod(course, kTwoPi);
  if (speed <= kStanding) comparedAt.reset();  // a receiver guesses the course of a boat at anchor
  const tDirection direction(TravelledDegrees(speed, course, position));
  double shown = lastFastCourse;
  if (speed >= kFast || !isOn) {
    recent.fill(direction);
    shown = lastFastCourse = course;
    if (speed > kVeryFast) holdUntilMs = nowMs + kHoldMs;
  } else if (nowMs >= holdUntilMs) {
    if (speed > kStanding) {
      const double perKnot = static_cast<double>(recent.size()) / (kFast - kStanding);
      const int fresh =
          std::min(RoundToInt32((speed - kStanding) * perKnot), static_cast<int>(recent.size()));
      std::shift_right(recent.begin(), recent.end(), fresh);
      std::fill_n(recent.begin(), fresh, direction);
    }
    if (const auto mean = MeanDegrees()) shown = *mean * kRadiansPerDegree;
  }
  return shown < 0 ? shown + kTwoPi : shown;
}
