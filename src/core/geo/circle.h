#pragma once

#include <cstdint>

#include "core/geo/plane_point.h"

struct tCircle {
  tPlanePoint centre;
  std::int32_t radius = 0;
};

/** Where the endless line through two points meets a circle: 0, 1 or 2 points, the first on the
 *  side of `to`. */
int IntersectLineCircle(tPlanePoint from, tPlanePoint to, const tCircle& circle,
                        tPlanePoint (&points)[2]);

enum class tCirclesMeet { Apart, Touch, Cross, FirstInside, SecondInside };
/** Both points are given where circles touch or cross. Equal ones lie inside each other. */
tCirclesMeet IntersectCircles(const tCircle& a, const tCircle& b, tPlanePoint (&points)[2]);
