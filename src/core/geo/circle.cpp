#include "core/geo/circle.h"

#include <algorithm>
#include <cmath>

#include "core/geo/rounding.h"

namespace {

tPlanePoint Moved(tPlanePoint from, double dx, double dy) {
  return {from.x + TruncateToInt32(dx), from.y + TruncateToInt32(dy)};
}

}  // namespace

int IntersectLineCircle(tPlanePoint from, tPlanePoint to, const tCircle& circle,
                        tPlanePoint (&points)[2]) {
  const double dx = static_cast<double>(to.x) - from.x;
  const double dy = static_cast<double>(to.y) - from.y;
  const double cx = static_cast<double>(from.x) - circle.centre.x;
  const double cy = static_cast<double>(from.y) - circle.centre.y;
  const double radius = circle.radius;
  const double a = dx * dx + dy * dy;
  const double b = 2 * (cx * dx + cy * dy);
  const double c = cx * cx + cy * cy - radius * radius;
  const double discriminant = b * b - 4 * a * c;
  if (a == 0 || discriminant < 0) return 0;
  const double root = std::sqrt(discriminant);
  const auto at = [&](double t) { return Moved(from, dx * t, dy * t); };
  points[0] = at((root - b) / (2 * a));
  points[1] = at((-b - root) / (2 * a));
  return discriminant == 0 ? 1 : 2;
}

tCirclesMeet IntersectCircles(const tCircle& a, const tCircle& b, tPlanePoint (&points)[2]) {
  const double dx = static_cast<double>(b.centre.x) - a.centre.x;
  const double dy = static_cast<double>(b.centre.y) - a.centre.y;
  const double distance = std::hypot(dx, dy);
  const double ra = a.radius;
  const double rb = b.radius;
  if (ra + rb < distance) return tCirclesMeet::Apart;
  if (std::abs(ra - rb) > distance || distance == 0) {
    return ra > rb ? tCirclesMeet::SecondInside : tCirclesMeet::FirstInside;
  }
  const double along = (ra * ra - rb * rb + distance * distance) / (2 * distance);
  const double across = std::sqrt(std::max(ra * ra - along * along, 0.0));
  const tPlanePoint base = Moved(a.centre, along * dx / distance, along * dy / distance);
  const tPlanePoint offset = Moved({}, -across * dy / distance, across * dx / distance);
  points[0] = {base.x + offset.x, base.y + offset.y};
  points[1] = {base.x - offset.x, base.y - offset.y};
  return offset == tPlanePoint() ? tCirclesMeet::Touch : tCirclesMeet::Cross;
}
