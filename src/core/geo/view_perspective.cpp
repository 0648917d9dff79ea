#include <cstdlib>

#include "core/geo/integer_maths.h"
#include "core/geo/rounding.h"
#include "core/geo/view_transform.h"

namespace {

/** So far beyond the edges of the tilted picture a symbol may still show a part. */
constexpr int32_t kMargin = 100;

}  // namespace

int32_t tViewTransform::EyeDistance() const { return RoundFloatToInt32(perspectiveSize.y * 0.28f); }

bool tViewTransform::TiltPoint(tScreenPoint& pixel, int32_t* degrees) const {
  if (!perspective) return true;
  const int32_t height = perspectiveSize.y, halfWidth = perspectiveSize.x / 2;
  const int32_t eye = EyeDistance();
  const int32_t ahead = height - pixel.y - kFlatRowsBelow;
  if (ahead <= -20 || ahead >= kFlatRowsBelow) return false;
  if (eye <= 0 || ahead + eye <= 0) return false;

  const int32_t up = ahead * height / (ahead + eye);
  const int32_t toHorizon = height - up;
  const int32_t right = (pixel.x - halfWidth) * toHorizon / eye;
  if (degrees && *degrees != 0) {
    *degrees =
        Atan2Deg((ahead + eye) * SinDeg16(*degrees) / height, eye * CosDeg16(*degrees) / toHorizon);
  }
  if (up < -kMargin || up > height + kMargin) return false;
  if (std::abs(right) > halfWidth + kMargin) return false;
  pixel = {right + halfWidth, toHorizon - 1};
  return true;
}

bool tViewTransform::FlatToPerspective(tScreenPoint& pixel) const {
  return TiltPoint(pixel, nullptr);
}

bool tViewTransform::FlatToPerspective(tScreenPoint& pixel, int32_t& degrees) const {
  return TiltPoint(pixel, &degrees);
}

bool tViewTransform::FlatToPerspective(tPlanePoint& pixel) const {
  if (!perspective) return true;
  constexpr int32_t kFurthest = 1999;
  if (std::abs(pixel.x) > kFurthest || std::abs(pixel.y) > kFurthest) return false;
  tScreenPoint tilted(pixel.x, pixel.y);
  if (!TiltPoint(tilted, nullptr)) return false;
  pixel = {tilted.x, tilted.y};
  return true;
}

bool tViewTransform::PerspectiveToFlat(tScreenPoint& pixel) const {
  if (!perspective) return true;
  const int32_t height = perspectiveSize.y, halfWidth = perspectiveSize.x / 2;
  const int32_t toHorizon = pixel.y + 1;
  if (toHorizon == 0) {
    pixel = {-1000, -1000};
    return false;
  }
  const int32_t eye = EyeDistance();
  pixel = {halfWidth + (pixel.x - halfWidth) * eye / toHorizon,
           height - (height - toHorizon) * eye / toHorizon - kFlatRowsBelow};
  return true;
}

std::optional<int32_t> tViewTransform::ScreenDistanceSquared(const tMercatorPoint& world,
                                                             const tScreenPoint& offset,
                                                             const tScreenPoint& target) const {
  std::optional<tScreenPoint> pixel = WorldToScreenIfNear(world);
  if (!pixel) return std::nullopt;
  *pixel += offset;
  if (!FlatToPerspective(*pixel)) return std::nullopt;
  const int32_t dx = pixel->x - target.x, dy = pixel->y - target.y;
  return dx * dx + dy * dy;
}
