#include "map/chart_engine/view/lens.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace chart {
namespace {

int32_t Limited(double value, double limit) {
  return static_cast<int32_t>(std::lround(std::clamp(value, -limit, limit)));
}

}  // namespace

tViewport tViewport::At(const tChartView& view, tPoint centre, tPoint size, double rotation) {
  const tMap& map = view.Map();
  const double metres = std::ldexp(static_cast<double>(map.bounds.Height()) / map.size.y,
                                   view.Zoom() - tMap::kNativeZoom);
  return {size, centre, double(size.x / 2), double(size.y / 2), metres, metres, rotation};
}

tViewport tViewport::Part(tPoint corner, tPoint partSize) const {
  tViewport part = *this;
  part.size = partSize;
  part.centreX -= corner.x;
  part.centreY -= corner.y;
  return part;
}

tLens::tLens(const tChartView& view, const tViewport& viewport)
    : view(view),
      viewport(viewport),
      cosine(std::cos(viewport.rotation * std::numbers::pi / 180)),
      sine(std::sin(viewport.rotation * std::numbers::pi / 180)) {
  const tMap& map = view.Map();
  const int64_t half = map.bounds.Width() / 2;
  corner = {double(FoldX(map.bounds.low.x + half - viewport.centre.x) - half),
            double(map.bounds.low.y) - viewport.centre.y};
  unit = {double(map.bounds.Width()) / map.size.x, double(map.bounds.Height()) / map.size.y};
  const tVector u = Forward({unit.x, 0}), v = Forward({0, unit.y}), origin = Forward(corner);
  // Only a map that makes no sense has units this large; its products must still fit.
  const auto step = [](double pixels) { return Fixed(std::clamp(pixels, -1e6, 1e6)); };
  xOfU = step(u.x);
  yOfU = step(u.y);
  xOfV = step(v.x);
  yOfV = step(v.y);
  xOfCorner = Fixed(origin.x + viewport.centreX + 0.5);
  yOfCorner = Fixed(origin.y + viewport.centreY + 0.5);
}

int64_t tLens::Fixed(double pixels) {
  return static_cast<int64_t>(std::clamp(pixels, -1e11, 1e11) * (1 << kFraction));
}

tLens::tVector tLens::Forward(tVector metres) const {
  const double x = metres.x / viewport.metresPerPixelX, y = metres.y / viewport.metresPerPixelY;
  return {x * cosine - y * sine, x * sine + y * cosine};
}

tLens::tVector tLens::Back(tVector pixels) const {
  return {(pixels.x * cosine + pixels.y * sine) * viewport.metresPerPixelX,
          (pixels.y * cosine - pixels.x * sine) * viewport.metresPerPixelY};
}

tPoint tLens::FromMetres(tPoint metres) const {
  const tVector pixels = Forward(
      {double(FoldX(int64_t{metres.x} - viewport.centre.x)), double(metres.y) - viewport.centre.y});
  return {Whole(Fixed(pixels.x + viewport.centreX + 0.5)),
          Whole(Fixed(pixels.y + viewport.centreY + 0.5))};
}

tPoint tLens::ToMetres(tPoint pixel) const {
  const tVector metres = Back({pixel.x - viewport.centreX, pixel.y - viewport.centreY});
  return {FoldX(Limited(viewport.centre.x + metres.x, kFarthest)),
          Limited(viewport.centre.y + metres.y, kFarthest)};
}

tPoint tLens::Turn(tPoint step) const {
  return {Limited(step.x * cosine - step.y * sine, kFarthest),
          Limited(step.x * sine + step.y * cosine, kFarthest)};
}

std::pair<tLens::tVector, tLens::tVector> tLens::Reach(int margin) const {
  tVector low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
  for (const int x : {-margin, viewport.size.x + margin}) {
    for (const int y : {-margin, viewport.size.y + margin}) {
      const tVector metres = Back({x - viewport.centreX, y - viewport.centreY});
      low = {std::min(low.x, metres.x), std::min(low.y, metres.y)};
      high = {std::max(high.x, metres.x), std::max(high.y, metres.y)};
    }
  }
  return {low, high};
}

tBox tLens::VisibleMetres(int margin) const {
  const auto [low, high] = Reach(margin);
  const auto place = [&](double x, double y) {
    return tPoint{FoldX(Limited(viewport.centre.x + x, kFarthest)),
                  Limited(viewport.centre.y + y, kLimitY)};
  };
  tBox box{place(low.x - 1, low.y - 1), place(high.x + 1, high.y + 1)};
  if (high.x - low.x > kPeriodX - 4) {
    box.low.x = -kMaxX;
    box.high.x = kMaxX;
  }
  return box;
}

tBox tLens::VisibleUnits(int margin) const {
  const auto [low, high] = Reach(margin);
  const auto units = [&](tVector metres, int more) {
    return tPoint{Limited((metres.x - corner.x) / unit.x + more, kFarthest),
                  Limited((metres.y - corner.y) / unit.y + more, kFarthest)};
  };
  return {units(low, -1), units(high, 1)};
}

}  // namespace chart
