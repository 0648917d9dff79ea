#include <gtest/gtest.h>

#include <array>
#include <random>
#include <vector>

#include "core/text/string.h"
#include "graphics/canvas.h"
#include "graphics/graphics.h"

namespace {

/** A surface in the middle of a larger field of pixels: what drawing puts beside it shows. */
struct tFencedSurface {
  static constexpr int kWidth = 90, kHeight = 70, kFence = 40, kStride = kWidth + 2 * kFence;
  static constexpr tPixel kUntouched = 0x1234;
  std::vector<tPixel> field = std::vector<tPixel>(kStride * (kHeight + 2 * kFence), kUntouched);
  tCanvas canvas;

  tFencedSurface() {
    tPixmap picture(&field[kFence * kStride + kFence], {kWidth, kHeight});
    picture.stride = kStride;
    canvas.Attach(tSharedHandle(MakeRef<tDrawState>(picture)));
  }

  /** The first pixel changed outside the clip rectangle, or nothing. */
  std::string Damage() const {
    const tRect clip = canvas.ClipRect();
    for (int i = 0; i < static_cast<int>(field.size()); ++i) {
      const int x = i % kStride - kFence, y = i / kStride - kFence;
      if (field[i] != kUntouched && !clip.Contains(x, y)) {
        return std::to_string(x) + "," + std::to_string(y);
      }
    }
    return "";
  }
};

constexpr int kCalls = 18;

/** One drawing call of each kind, with whatever numbers come. */
void Draw(tCanvas& c, int call, const std::array<int, 8>& n, const tSharedHandle& other) {
  const tScreenPoint points[3] = {{n[0], n[1]}, {n[2], n[3]}, {n[4], n[5]}};
  const std::span<const tScreenPoint, 3> triangle(points);
  static const tBitmap ring({8, 8});
  static const std::vector<std::uint8_t> samples(200, 7);
  const int style = n[6] & 31;
  switch (call) {
    case 0:
      return c.DrawLine(n[0], n[1], n[2], n[3], style, n[7] % 9);
    case 1:
      return c.DrawBox(n[0], n[1], n[2], n[3], style, n[7] % 70);
    case 2:
      return c.DrawEllipse(n[0], n[1], n[2], n[3], style % 9);
    case 3:
      return c.DrawCircle(n[0], n[1], n[7] & 63, style % 9);
    case 4:
      return c.DrawArc(n[0], n[1], n[2], n[3], n[4], n[5], style);
    case 5:
      return c.FillTriangle(triangle, style % 6, n[6], points[0]);
    case 6:
      return c.FillRingSector(n[0], n[1], n[7] & 31, n[6] & 255, n[2], n[3]);
    case 7:
      return c.FillSector(n[0], n[1], 0, n[6], n[2], n[3], points[1], n[7] & 127);
    case 8:
      return c.DrawText(n[0], n[1], "Wg\nÅj", n[6] & 0x3FFF, n[7]);
    case 9:
      return c.DrawTextHighlight(points[0], n[2], n[3], "Wg", 0, n[6] & 7, n[7] & 7);
    case 10:
      return c.DrawIcon(n[0], n[1], n[6] & 1 ? n[7] & 255 : 10000 + (n[7] & 127), n[2] & 1,
                        n[3] & 1);
    case 11:
      return c.DrawSurface(points[0], other, points[1], {n[6], n[7]}, n[5] & 1);
    case 12:
      return c.DrawSurface(points[0], c.GetSurface(), points[1], {n[6], n[7]}, n[5] & 1);
    case 13:
      return c.DrawPixmapScaled({n[0], n[1], n[2], n[3]}, {n[4], n[5], n[6], n[7]},
                                tDrawState::Of(other)->pixmap);
    case 14:
      return c.Scroll({n[0], n[1], n[2], n[3]}, n[4], n[5]);
    case 15:
      return c.DrawCenteredBarLine(n[0], n[1], n[2], n[3]);
    case 16:
      return c.DrawRing(n[0], n[1], {ring.pixels.Get(), 64}, 8, 8, samples, 199);
    default:
      c.BeginPolygon();
      for (int contour = 0; contour < 2; ++contour) {
        c.BeginContour(contour);
        for (int i = 0; i < 4; ++i)
          c.AddPolygonPoint(n[(i * 2 + contour) % 8], n[i * 2 + 1 - contour]);
      }
      return c.FillPolygon();
  }
}

TEST(Canvas, NeverDrawsOutsideItsClipRectangle) {
  tFencedSurface surface;
  const tSharedHandle other = tGraphics::CreateSurface({50, 40});
  tCanvas unbound;
  std::mt19937 random(1);
  constexpr int kExtremes[] = {INT32_MIN, INT32_MAX, -32768, 32767, 0, -1, 89, 90, 70};
  const auto number = [&]() -> int {
    switch (random() % 8) {
      case 0:
        return kExtremes[random() % std::size(kExtremes)];
      case 1:
        return static_cast<int>(random() % 4000) - 2000;
      default:
        return static_cast<int>(random() % 200) - 50;
    }
  };
  for (int round = 0; round < 30'000; ++round) {
    std::array<int, 8> numbers;
    for (int& n : numbers) n = number();
    if (round % 50 == 0) {
      std::fill(surface.field.begin(), surface.field.end(), tFencedSurface::kUntouched);
      surface.canvas.SetClipRect(number(), number(), number(), number());
      surface.canvas.SetFillPattern(random(), number());
      surface.canvas.SetLineScale(number());
      surface.canvas.SetLineExtent(number());
      surface.canvas.SelectFont(number());
    }
    const int call = static_cast<int>(random() % kCalls);
    Draw(unbound, call, numbers, other);
    Draw(surface.canvas, call, numbers, other);
    if (round % 50 == 49 || !surface.Damage().empty()) {
      ASSERT_EQ(surface.Damage(), "") << "call " << call << " in round " << round;
    }
  }
}

}  // namespace
