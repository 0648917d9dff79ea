#include "map/database/view_raster.h"

#include <array>
#include <cmath>
#include <vector>

#include "core/geo/rounding.h"
#include "graphics/display.h"

namespace {

std::int64_t FloorDivide(std::int64_t a, std::int64_t b) { return a / b - (a % b < 0); }

/** Narrows the steps [first, end) to those at which start + n * step lies in [0, limit). */
void Narrow(std::int64_t start, std::int64_t step, std::int64_t limit, std::int64_t& first,
            std::int64_t& end) {
  if (step < 0) start = limit - 1 - start, step = -step;
  if (step == 0) {
    if (start < 0 || start >= limit) end = 0;
    return;
  }
  first = std::max(first, -FloorDivide(start, step));
  end = std::min(end, FloorDivide(limit - 1 - start, step) + 1);
}

template <class T>
void Draw(tCanvas& canvas, const tViewTransform& view, const tWorldRaster<T>& raster,
          auto convert) {
  const tDrawState* surface = tDrawState::Of(canvas.GetSurface());
  if (!surface) return;
  const tPixmap& picture = surface->pixmap;
  tRasterWalk(view, raster.place, raster.size)
      .Fill(raster.samples, picture.pixels, picture.Size(), picture.stride, convert);
}

/** Like all else on the map, a picture is dimmed at night. */
tPixel Shown(tPixel byDay) {
  return tDisplay::IsNight() ? tDisplay::Shown(UnpackRgb(byDay)) : byDay;
}

}  // namespace

tRasterWalk::tRasterWalk(const tViewTransform& view, const tMercatorRect& place, tSize samples)
    : screen{view.screenSize.x, view.screenSize.y} {
  const double width = double(place.x1) - place.x0, height = double(place.y1) - place.y0;
  if (width <= 0 || height <= 0) return;
  const double columns = samples.width / width, rows = samples.height / height;  // in a metre
  // Beyond this the raster is a speck, or far away; and sums over a screen still fit.
  constexpr double kLargest = 1 << 22;
  bool fits = true;
  const auto fixed = [&](double east, double north) {
    fits = fits && std::abs(east * columns) < kLargest && std::abs(north * rows) < kLargest;
    return tFixed{RoundToInt64(std::ldexp(east * columns, kFraction)),
                  RoundToInt64(std::ldexp(north * rows, kFraction))};
  };
  const tMercatorPoint corner = view.ScreenToWorld({0, 0});
  // The short way round to the middle: a raster may be wider than half the earth.
  const auto middle = static_cast<std::int32_t>(place.x0 + width / 2);
  start = fixed(DifferenceX(middle, corner.x) + (double(middle) - place.x0),
                double(corner.y) - place.y0);
  across = fixed(view.cosRotation / view.scaleX, -view.sinRotation / view.scaleX);
  down = fixed(-view.sinRotation / view.scaleY, -view.cosRotation / view.scaleY);
  if (fits) size = samples;
}

tRasterWalk::tRun tRasterWalk::Run(int y, int width) const {
  const tFixed left{start.column + y * down.column, start.row + y * down.row};
  std::int64_t first = 0, end = width;
  Narrow(left.column, across.column, std::int64_t{size.width} << kFraction, first, end);
  Narrow(left.row, across.row, std::int64_t{size.height} << kFraction, first, end);
  if (first >= end) return {};
  return {static_cast<int>(first),
          static_cast<int>(end),
          {left.column + first * across.column, left.row + first * across.row}};
}

void tRasterWalk::FillMixed(std::span<const tPixel> samples, const tPixmap& picture) const {
  constexpr int kToPart = kFraction - 5;  // thirty-seconds, as Blend takes them
  constexpr std::int64_t kHalf = std::int64_t{1} << (kFraction - 1);
  if (size.IsEmpty() || samples.size() < std::size_t(size.width) * size.height) return;
  const int width = std::min<int>(screen.width, picture.width);
  for (int y = 0; y < std::min<int>(screen.height, picture.height); ++y) {
    KernelSafePoint();
    auto [x, end, at] = Run(y, width);
    tPixel* out = picture.Row(y);
    for (; x < end; ++x, at.column += across.column, at.row += across.row) {
      const std::int64_t column = at.column - kHalf, row = at.row - kHalf;
      const int left = static_cast<int>(column >> kFraction);
      const int below = static_cast<int>(row >> kFraction);
      const tPixel* low = &samples[std::size_t(std::max(below, 0)) * size.width];
      const tPixel* high = &samples[std::size_t(std::min(below + 1, size.height - 1)) * size.width];
      const int west = std::max(left, 0), east = std::min(left + 1, size.width - 1);
      const unsigned part = column >> kToPart & 31;
      out[x] = Blend(Blend(low[west], low[east], part), Blend(high[west], high[east], part),
                     row >> kToPart & 31);
    }
  }
}

void DrawGreyRaster(tCanvas& canvas, const tViewTransform& view,
                    const tWorldRaster<std::uint8_t>& raster) {
  std::array<tPixel, 256> greys;
  for (int v = 0; v < 256; ++v) {
    const auto channel = static_cast<std::uint8_t>(v);
    greys[v] = Shown(PackRgb({channel, channel, channel}));
  }
  Draw(canvas, view, raster, [&](tPixel& pixel, std::uint8_t v) { pixel = greys[v]; });
}

void DrawColourRaster(tCanvas& canvas, const tViewTransform& view,
                      const tWorldRaster<std::uint16_t>& raster) {
  const tDrawState* surface = tDrawState::Of(canvas.GetSurface());
  if (!surface) return;
  std::vector<tPixel> colours(raster.samples.size());
  std::ranges::transform(raster.samples, colours.begin(), [](std::uint16_t v) {
    return Shown(static_cast<tPixel>((v >> 1 & 0x7FE0) | (v & 0x1F)));
  });
  tRasterWalk(view, raster.place, raster.size).FillMixed(colours, surface->pixmap);
}

void DrawTerrainRaster(tCanvas& canvas, const tViewTransform& view,
                       const tWorldRaster<std::uint16_t>& raster, const tTerrainShading& shading) {
  constexpr int kShadeBits = 0xC000, kSnowLineAtEquator = 4572;
  const bool isPlain = shading.window == 3 || shading.window == 4;
  const auto middle = static_cast<std::int32_t>((double(raster.place.y0) + raster.place.y1) / 2);
  const int snowLine =
      RoundToInt32(std::cos(tLatLon(tMercatorPoint(middle, 0)).lat) * kSnowLineAtEquator);

  int last = -1;  // neighbours mostly show the same sample
  tPixel colour = 0;
  Draw(canvas, view, raster, [&](tPixel& pixel, std::uint16_t v) {
    const bool isSea = (v & kShadeBits) == kShadeBits;
    if (isSea && isPlain) return;
    if (v != last) {
      last = v;
      colour = isSea ? MakeRgb555(0, 0, 255, tDisplay::IsNight())
                     : shading.colourOf(v & ~kShadeBits, shading.base, shading.step, v & kShadeBits,
                                        snowLine);
    }
    pixel = colour;
  });
}

void CopyHeightRaster(const tViewTransform& view, const tWorldRaster<std::uint16_t>& raster) {
  const tSize screen{view.screenSize.x, view.screenSize.y};
  if (view.buffer.Size() < screen.width * screen.height) return;
  tRasterWalk(view, raster.place, raster.size)
      .Fill(raster.samples, view.buffer.Get(), screen, screen.width,
            [](std::int16_t& height, std::uint16_t v) { height = static_cast<std::int16_t>(v); });
}
