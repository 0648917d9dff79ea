#include "instruments/gauges/cut_out.h"

#include "core/kernel_lock.h"
#include "graphics/canvas.h"
#include "graphics/graphics.h"

namespace {

constexpr tPixel kBlackPixel = 0, kWhitePixel = 0x7FFF;
constexpr int kFull = 31;
constexpr int kChannels[] = {0, 5, 10};

int Channel(tPixel pixel, int shift) { return pixel >> shift & kFull; }

tPixmap DrawOn(tPixel ground, tSize size, const std::function<void(tCanvas&)>& draw) {
  const tSharedHandle surface = tGraphics::CreateSurface(size);
  if (!surface) return {};
  const tPixmap& picture = tDrawState::Of(surface)->pixmap;
  picture.Fill(ground);
  tCanvas canvas;
  canvas.Attach(surface);
  canvas.SetClipRect(tRect::At({0, 0}, size));
  draw(canvas);
  KernelSafePoint();
  return picture;
}

tPixel WithGround(tPixel own, tPixel ground, int part) {
  int mixed = 0;
  for (const int shift : kChannels) {
    const int shining = (Channel(ground, shift) * part + kFull / 2) / kFull;
    mixed |= std::min(Channel(own, shift) + shining, kFull) << shift;
  }
  return PackRgb(UnpackRgb(static_cast<tPixel>(mixed)));
}

}  // namespace

tCutOut::tCutOut(tSize size, const std::function<void(tCanvas&)>& draw)
    : onBlack(DrawOn(kBlackPixel, size, draw)) {
  const tPixmap onWhite = DrawOn(kWhitePixel, size, draw);
  if (!onBlack || !onWhite) return;
  for (std::int16_t y = 0; y < size.height; ++y) {
    KernelSafePoint();
    const tPixel *black = onBlack.Row(y), *white = onWhite.Row(y);
    for (std::int16_t x = 0; x < size.width; ++x) {
      const auto ground =
          static_cast<std::int16_t>(std::max(Channel(white[x], 0) - Channel(black[x], 0), 0));
      if (ground == kFull) continue;
      tRun* last = runs.empty() ? nullptr : &runs.back();
      if (last && last->y == y && last->to == x - 1 && last->ground == ground) {
        last->to = x;
      } else {
        runs.push_back({y, x, x, ground});
      }
    }
  }
}

void tCutOut::LayOver(tCanvas& canvas, tScreenPoint corner) const {
  const tDrawState* surface = tDrawState::Of(canvas.GetSurface());
  if (!surface) return;
  const tRaster raster = surface->Raster();
  for (const tRun& run : runs) {
    const int y = corner.y + run.y;
    const int from = std::max(corner.x + run.from, raster.clip.left);
    const int count = std::min(corner.x + run.to, raster.clip.right) - from + 1;
    if (y < raster.clip.top || y > raster.clip.bottom || count <= 0) continue;
    const tPixel* own = onBlack.Row(run.y) + (from - corner.x);
    tPixel* to = raster.At(from, y);
    if (run.ground == 0) {
      std::copy_n(own, count, to);
    } else {
      for (int i = 0; i < count; ++i) to[i] = WithGround(own[i], to[i], run.ground);
    }
  }
}
