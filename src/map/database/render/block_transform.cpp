#include "map/database/render/block_transform.h"

#include <limits>

#include "core/geo/rounding.h"

tBlockTransform::tBlockTransform(const tViewTransform& view, const tAT5Section& section)
    : view(view), resolution(section.resolution) {
  const double height = std::max(double(section.place.y1) - section.place.y0, 1.0);
  const double room = std::numeric_limits<std::int32_t>::max() / resolution / view.scaleY / height;
  while (shift > 4 && (1 << shift) > room) --shift;

  const double one = 1 << shift;
  const auto fixed = [&](double pixelsPerMetre) {
    return std::clamp(RoundToInt64(one * resolution * pixelsPerMetre), -kLargest, kLargest);
  };
  const tMercatorPoint& pivot = view.rotationCentre;
  centre = {RoundToInt64(one * pivot.x * view.scaleX),
            RoundToInt64(one * (double(view.worldSize.height) - pivot.y) * view.scaleY)};
  ofSection = {fixed(view.scaleX * view.cosRotation), fixed(view.scaleX * view.sinRotation),
               fixed(view.scaleY * view.cosRotation), fixed(view.scaleY * view.sinRotation)};
}

tBlockTransform::tFixed tBlockTransform::WorldToBlockPixel(const tMercatorPoint& world) const {
  const tMercatorPoint relative = view.ToRelative(world);
  const tFixed step = ofSection.Step({DifferenceY(view.rotationCentre.y, relative.y),
                                      DifferenceY(view.rotationCentre.x, relative.x)});
  return Moved(centre, {step.x / resolution, step.y / resolution});
}

tBlockTransform::tMatrix tBlockTransform::MatrixFor(int scale) const {
  std::int64_t times = 1;
  while (resolution * times < scale) times *= 2;
  const auto coarser = [&](std::int64_t v) { return std::clamp(v * times, -kLargest, kLargest); };
  return {coarser(ofSection.xCos), coarser(ofSection.xSin), coarser(ofSection.yCos),
          coarser(ofSection.ySin)};
}

tBlockTransform::tMatrix tBlockTransform::LocalMatrix(const tAT5VertexBlock& line,
                                                      std::int32_t localScale) const {
  const bool turns = line.mode != line.kLocal;
  const auto part = [&](double of) { return RoundToInt64(localScale * of) >> (16 - shift); };
  const std::int64_t cosine = part(turns ? view.cosRotation : 1);
  const std::int64_t sine = part(turns ? view.sinRotation : 0);
  return {cosine, sine, cosine, sine};
}
