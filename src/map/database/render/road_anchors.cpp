#include "map/database/render/road_anchors.h"

#include <cmath>

#include "core/geo/integer_maths.h"
#include "map/database/render/upright.h"

namespace {

constexpr std::size_t kMostAnchors = 30;
constexpr int kMostOnAPiece = 4096;
constexpr int kMargin = 99;

/** Nearly level and nearly upright texts look better when they are quite so. */
int AngleAlong(double x, double y, double length) {
  constexpr double kUnit = 4096;
  const int degrees = Upright(Atan2Deg(int(-y / length * kUnit), int(x / length * kUnit)));
  if (std::abs(degrees) <= 4) return 0;
  return std::abs(degrees) > 85 ? (degrees > 0 ? 90 : -90) : degrees;
}

}  // namespace

void tRoadAnchors::BeginRoad(int shortest) {
  anchors.clear();
  shortestPiece = shortest;
  carry = std::max<double>(carry, spacing / 3);
}

void tRoadAnchors::Add(const tPathPiece& piece, bool isVisible) {
  const double x = double(piece.stepX) / (1 << shift), y = double(piece.stepY) / (1 << shift);
  const double length = std::sqrt(x * x + y * y);
  carry += length;
  if (carry <= spacing || length < shortestPiece || length == 0) return;
  carry -= spacing;
  const double more = std::max(std::ceil((carry - spacing) / (2 * spacing)), 0.0);
  carry -= more * 2 * spacing;
  if (!isVisible) return;

  const int count = 1 + static_cast<int>(std::min<double>(more, kMostOnAPiece));
  const int angle = AngleAlong(x, y, length);
  for (int i = 1; i <= count && anchors.size() < kMostAnchors; ++i) {
    const double atX = piece.from.x + x * i / (count + 1), atY = piece.from.y + y * i / (count + 1);
    if (atX < -kMargin || atX > view.screenSize.x + kMargin) continue;
    if (atY < -kMargin || atY > view.screenSize.y + kMargin) continue;
    anchors.push_back({{int(atX), int(atY)}, angle});
  }
}
