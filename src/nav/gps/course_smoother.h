#pragma once

#include <array>
#include <complex>
#include <cstdint>
#include <optional>

#include "core/geo/mercator.h"

/** Keeps the course steady at slow speeds, where a receiver's wanders. Below 3.5 knots it is the
 *  mean of the last ones, and newer ones weigh the more the faster the boat is; after a fast run it
 *  stands still for 20 s. Courses in radians, speeds in knots. */
class tCourseSmoother {
 public:
  explicit tCourseSmoother(double course = 0) { Restart(course); }
  /** As after a long run on this course. */
  void Restart(double course);

  /** What to show for a fix, in [0, 2 pi). */
  double Smooth(double speed, double course, const tMercatorPoint& position, std::int64_t nowMs);

  /** What the user has chosen. */
  bool isOn = true;

 private:
  /** Both in hundredths. */
  struct tDirection {
    explicit tDirection(int degrees = 0);
    std::int8_t cosine;
    std::int8_t sine;
  };

  int TravelledDegrees(double speed, double course, const tMercatorPoint& position);
  std::optional<int> MeanDegrees() const;

  std::array<tDirection, 20> recent;  // the newest first
  double lastFastCourse;
  std::int64_t holdUntilMs = 0;
  /** Since the courses were last compared with the way. */
  std::optional<tMercatorPoint> comparedAt;
  std::complex<double> said;  // the way by speeds and courses
  int correction = 0;         // degrees
};
