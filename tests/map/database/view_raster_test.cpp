#include "map/database/view_raster.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numeric>

#include "graphics/display.h"
#include "graphics/graphics.h"

namespace {

TEST(ViewRaster, EachPixelShowsTheSampleUnderIt) {
  struct {
    const char* what;
    tMercatorRect place;
    int west, rotation;
  } const cases[] = {
      {"north up", {200, 300, 840, 940}, 0, 0},
      {"turned", {200, 300, 840, 940}, 0, 37},
      {"oblong samples", {200, 0, 520, 1280}, 0, 200},
      {"one sample is larger than the screen", {-80000, -80000, 81000, 81000}, 0, 90},
      {"beyond the date line",
       {0, -kMercatorMaxX, 640, -kMercatorMaxX + 640},
       kMercatorMaxX - 500,
       0},
      {"out of sight", {5000, 5000, 6000, 6000}, 0, 0},
  };
  std::vector<std::uint16_t> samples(16 * 16);
  std::iota(samples.begin(), samples.end(), 0);
  for (const auto& c : cases) {
    tViewTransform view({0, c.west}, {1000, tMercatorPoint::Wrapped(c.west + 1000)}, {101, 101},
                        c.rotation, {500, c.west + 500});
    view.buffer.Allocate(101 * 101);
    std::fill_n(view.buffer.Get(), 101 * 101, -1);
    CopyHeightRaster(view, {c.place, {16, 16}, samples});
    int wrong = 0;
    for (int i = 0; i < 101 * 101; ++i) {
      const tMercatorPoint at = view.ScreenToWorld({i % 101, i / 101});
      const double column = 16.0 * DifferenceX(c.place.x0, at.x) / (c.place.x1 - c.place.x0);
      const double row = 16.0 * (at.y - c.place.y0) / (c.place.y1 - c.place.y0);
      const auto isOnSeam = [](double v) { return std::abs(v - std::round(v)) < 0.11; };
      if (isOnSeam(column) || isOnSeam(row)) continue;
      const bool isOn = column > 0 && column < 16 && row > 0 && row < 16;
      wrong += view.buffer[i] != (isOn ? int(row) * 16 + int(column) : -1);
    }
    EXPECT_EQ(wrong, 0) << c.what;
  }
}

TEST(ViewRaster, SamplesBecomeColours) {
  const tViewTransform view({0, 0}, {100, 100}, {11, 11}, 0, {});
  const tMercatorRect all{-10, -10, 110, 110};
  tCanvas canvas;
  canvas.Attach(tGraphics::CreateSurface({11, 11}));
  const tPixel& pixel = tDrawState::Of(canvas.GetSurface())->pixmap.Row(5)[5];
  const std::uint8_t grey[] = {0x88};
  const std::uint16_t white[] = {0xFFFF}, hill[] = {0x4000 + 700};
  DrawGreyRaster(canvas, view, {all, {1, 1}, grey});
  EXPECT_EQ(pixel, 0x4631);
  DrawColourRaster(canvas, view, {all, {1, 1}, white});
  EXPECT_EQ(pixel, 0x7FFF);
  DrawColourRaster(canvas, view, {all, {2, 2}, hill});  // too few samples
  EXPECT_EQ(pixel, 0x7FFF);
  tDisplay::SetMode(kNightMode);
  DrawColourRaster(canvas, view, {all, {1, 1}, white});
  EXPECT_LT(UnpackRgb(pixel).blue, 80);
  tDisplay::SetMode(kDayMode);

  tTerrainShading shading{.window = 3, .colourOf = [](int height, int, int, int, int snowLine) {
                            return tPixel(height + snowLine);
                          }};
  DrawTerrainRaster(canvas, view, {all, {1, 1}, hill}, shading);
  EXPECT_EQ(pixel, 700 + 4572);
  DrawTerrainRaster(canvas, view, {all, {1, 1}, white}, shading);
  EXPECT_EQ(pixel, 700 + 4572);
  shading.window = 0;
  DrawTerrainRaster(canvas, view, {all, {1, 1}, white}, shading);
  EXPECT_EQ(pixel, 0x001F);
}

}  // namespace
