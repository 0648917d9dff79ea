#include "core/geo/view_transform.h"

#include <algorithm>
#include <cmath>

#include "core/geo/cached_maths.h"
#include "core/geo/rounding.h"

namespace {

/** The view's corners wrap, so the eastern one may have the smaller x. */
int32_t EastwardWidth(int32_t west, int32_t east) {
  const int32_t width = DifferenceX(west, east);
  return width < 0 ? width + kMercatorPeriod : width;
}

/** A view or screen without extent counts as one unit wide: nothing then divides by zero. */
int32_t AtLeastOne(int32_t extent) { return std::max(extent, 1); }

/** Points near the poles leave 32 bits when they are turned. */
int32_t Sum(int64_t a, int64_t b) { return static_cast<int32_t>(a + b); }

float PixelsPerMetre(int32_t pixels, int32_t metres) {
  return static_cast<float>(static_cast<double>(AtLeastOne(pixels - 1)) / AtLeastOne(metres));
}

tMercatorRect Shifted(tMercatorRect rect, int32_t x) {
  return {rect.y0, rect.x0 + x, rect.y1, rect.x1 + x};
}

/** Asks for a rectangle as it is and once more a turn nearer to the view. */
template <typename tTest>
bool AsItIsOrATurnAway(const tMercatorRect& relative, tTest&& test) {
  return test(relative) ||
         test(Shifted(relative, relative.x0 <= 0 ? kMercatorPeriod : -kMercatorPeriod));
}

}  // namespace

tViewTransform::tViewTransform(const tMercatorPoint& southWest, const tMercatorPoint& northEast,
                               const tScreenPoint& screen, int rotationDegrees,
                               const tMercatorPoint& centreOfRotation, float unitScale,
                               bool isPerspective, const tScreenPoint& tiltedPicture)
    : origin(southWest),
      farCorner(northEast),
      worldSize{DifferenceY(southWest.y, northEast.y), EastwardWidth(southWest.x, northEast.x)},
      screenSize(screen),
      rotation(static_cast<int16_t>(rotationDegrees)),
      cosRotation(static_cast<float>(CachedCos(rotation * kRadiansPerDegree))),
      sinRotation(static_cast<float>(CachedSin(rotation * kRadiansPerDegree))),
      rotationCentre(ToRelative(centreOfRotation)),
      scaleX(PixelsPerMetre(screenSize.x, worldSize.width)),
      scaleY(PixelsPerMetre(screenSize.y, worldSize.height)),
      metresPerPixel(worldSize.width / AtLeastOne(screenSize.x - 1)),
      perspective(isPerspective),
      perspectiveSize(tiltedPicture) {
  const int32_t halfHeight = worldSize.height >> 1, halfWidth = worldSize.width >> 1;
  const tLatLon centre(ToAbsolute({halfHeight, halfWidth}));
  groundMetresPerPixel = static_cast<float>(CachedCos(centre.lat) * worldSize.width /
                                            AtLeastOne(screenSize.x) / unitScale);
  visibleRect = BoundingBox({0, 0, worldSize.height, worldSize.width}, true);
  marginRect = BoundingBox(
      {-halfHeight, -halfWidth, worldSize.height + halfHeight, worldSize.width + halfWidth}, true);
}

tMercatorPoint tViewTransform::ToRelative(const tMercatorPoint& world) const {
  return {DifferenceY(origin.y, world.y), DifferenceX(origin.x, world.x)};
}

tMercatorPoint tViewTransform::ToAbsolute(const tMercatorPoint& relative) const {
  return {Sum(origin.y, relative.y), tMercatorPoint::Wrapped(Sum(origin.x, relative.x))};
}

tMercatorPoint tViewTransform::SubtractOrigin(const tMercatorPoint& world) const {
  return {DifferenceY(origin.y, world.y), Sum(world.x, -int64_t{origin.x})};
}

tMercatorPoint tViewTransform::Rotate(const tMercatorPoint& relative) const {
  return Turned(relative, sinRotation);
}

tMercatorPoint tViewTransform::Unrotate(const tMercatorPoint& turned) const {
  return Turned(turned, -sinRotation);
}

tMercatorPoint tViewTransform::Turned(const tMercatorPoint& relative, float sine) const {
  if (rotation == 0) return relative;
  const double dy = static_cast<double>(relative.y) - rotationCentre.y;
  const double dx = static_cast<double>(relative.x) - rotationCentre.x;
  return {Sum(rotationCentre.y, TruncateToInt32(dy * cosRotation + dx * sine)),
          Sum(rotationCentre.x, TruncateToInt32(dx * cosRotation - dy * sine))};
}

tMercatorRect tViewTransform::BoundingBox(const tMercatorRect& relative, bool inverse) const {
  if (rotation == 0) return relative;
  const auto turn = [&](int32_t y, int32_t x) {
    return inverse ? Unrotate({y, x}) : Rotate({y, x});
  };
  const tMercatorPoint corners[] = {turn(relative.y0, relative.x0), turn(relative.y0, relative.x1),
                                    turn(relative.y1, relative.x1), turn(relative.y1, relative.x0)};
  tMercatorRect box{corners[0].y, corners[0].x, corners[0].y, corners[0].x};
  for (const tMercatorPoint& corner : corners) {
    box.y0 = std::min(box.y0, corner.y);
    box.x0 = std::min(box.x0, corner.x);
    box.y1 = std::max(box.y1, corner.y);
    box.x1 = std::max(box.x1, corner.x);
  }
  return box;
}

tScreenPoint tViewTransform::RelativeToScreen(const tMercatorPoint& turned) const {
  return {RoundFloatToInt16(static_cast<float>(static_cast<double>(turned.x) * scaleX)),
          RoundFloatToInt16(
              static_cast<float>((static_cast<double>(worldSize.height) - turned.y) * scaleY))};
}

tMercatorPoint tViewTransform::ScreenToRelative(const tScreenPoint& pixel) const {
  return {Sum(worldSize.height, -int64_t{RoundFloatToInt32(pixel.y / scaleY)}),
          RoundFloatToInt32(pixel.x / scaleX)};
}

tScreenPoint tViewTransform::WorldToScreen(const tMercatorPoint& world) const {
  return RelativeToScreen(Rotate(ToRelative(world)));
}

std::optional<tScreenPoint> tViewTransform::WorldToScreenIfNear(const tMercatorPoint& world) const {
  const tMercatorPoint relative = ToRelative(world);
  if (!marginRect.Contains(relative)) return std::nullopt;
  return RelativeToScreen(Rotate(relative));
}

tMercatorPoint tViewTransform::ScreenToWorld(const tScreenPoint& pixel) const {
  return ToAbsolute(Unrotate(ScreenToRelative(pixel)));
}

bool tViewTransform::IsRectVisible(const tMercatorRect& world) const {
  const tMercatorPoint southWest = ToRelative({world.y0, world.x0});
  const tMercatorPoint northEast = ToRelative({world.y1, world.x1});
  return visibleRect.Touches({southWest.y, southWest.x, northEast.y, northEast.x});
}

bool tViewTransform::IsRectVisibleWrapped(const tMercatorRect& world) const {
  const tMercatorPoint southWest = SubtractOrigin({world.y0, world.x0});
  const tMercatorPoint northEast = SubtractOrigin({world.y1, world.x1});
  return AsItIsOrATurnAway({southWest.y, southWest.x, northEast.y, northEast.x},
                           [&](const tMercatorRect& rect) { return visibleRect.Touches(rect); });
}

bool tViewTransform::ContainsRotationCentre(const tMercatorRect& world) const {
  const tMercatorPoint southWest = SubtractOrigin({world.y0, world.x0});
  const tMercatorPoint northEast = SubtractOrigin({world.y1, world.x1});
  return AsItIsOrATurnAway(
      {southWest.y, southWest.x, northEast.y, northEast.x},
      [&](const tMercatorRect& rect) { return rect.Contains(rotationCentre); });
}
