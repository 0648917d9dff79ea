#include <numeric>
#include <vector>

#include "core/kernel_lock.h"
#include "graphics/canvas.h"
#include "graphics/display.h"
#include "graphics/icon_set.h"

namespace {

void CopyKeyed(tPixel* to, const tPixel* from, int n) {
  for (int i = 0; i < n; ++i) to[i] = from[i] == kTransparentPixel ? to[i] : from[i];
}

void CopyMixed(tPixel* to, const tPixel* from, int n, bool keyed, unsigned ink) {
  for (int i = 0; i < n; ++i) {
    if (!keyed || from[i] != kTransparentPixel) to[i] = Blend(to[i], from[i], ink);
  }
}

/** The clipped overlap of a picture at (x, y); calls row(to, from, n) for its rows. */
template <class F>
void ForEachRow(const tRaster& raster, const tPixmap& picture, int x, int y, F row) {
  const tRect in = tRect{x, y, x + picture.width - 1, y + picture.height - 1}.And(raster.clip);
  if (in.IsEmpty()) return;
  for (int line = in.top; line <= in.bottom; ++line) {
    row(raster.At(in.left, line), picture.Row(line - y) + (in.left - x), in.Width());
  }
}

}  // namespace

void tCanvas::DrawPixmap(int x, int y, const tPixmap& picture, bool keyed, int alpha) {
  if (!state || !picture) return;
  const unsigned ink = (64 - std::clamp(alpha, 0, 64)) / 2;
  if (!keyed && ink >= 16) {
    state->texts.Cover(tRect::At({Near(x), Near(y)}, picture.Size()).And(ClipRect()));
  }
  ForEachRow(state->Raster(), picture, Near(x), Near(y),
             [&](tPixel* to, const tPixel* from, int n) {
               if (ink < 32) {
                 CopyMixed(to, from, n, keyed, ink);
               } else if (keyed) {
                 CopyKeyed(to, from, n);
               } else {
                 std::memmove(to, from, n * sizeof *to);
               }
             });
}

void tCanvas::DrawIcon(int x, int y, int number, bool useHotSpot, bool outlined) {
  if (!state || number == tIconSet::kNoIcon) return;
  tIconSet* set = tIconSet::Of(state->iconSet);
  tIcon* icon = set ? set->Find(number) : nullptr;
  if (!icon) return;
  const tScreenPoint hot = useHotSpot ? icon->hotSpot : tScreenPoint{};
  const tPixmap picture = icon->picture.Shown();
  x = Near(x) - hot.x;
  y = Near(y) - hot.y;
  if (outlined) {
    const tPixel rim = state->Colour(kSlotIconOutline);
    for (int dy = -1; dy <= 1; ++dy) {
      for (int dx = -1; dx <= 1; ++dx) {
        if (dx == 0 && dy == 0) continue;
        ForEachRow(state->Raster(), picture, x + dx, y + dy,
                   [&](tPixel* to, const tPixel* from, int n) {
                     for (int i = 0; i < n; ++i) to[i] = from[i] == kTransparentPixel ? to[i] : rim;
                   });
      }
    }
  }
  ForEachRow(state->Raster(), picture, x, y, CopyKeyed);
}

void tCanvas::DrawPixmapScaled(const tRect& target, const tRect& from, const tPixmap& picture) {
  const tRect to{Near(target.left), Near(target.top), Near(target.right), Near(target.bottom)};
  const tRect source = from.And({0, 0, picture.width - 1, picture.height - 1});
  if (!state || !picture || to.IsEmpty() || source.IsEmpty()) return;
  const tRaster raster = state->Raster();
  const tRect in = to.And(raster.clip);
  if (in.IsEmpty()) return;
  const std::int64_t stepX = (std::int64_t{source.Width()} << 32) / to.Width();
  const std::int64_t stepY = (std::int64_t{source.Height()} << 32) / to.Height();
  // Enlarging onto itself starts at the foot, so that no row is read after it was written.
  const bool upwards = to.Height() > source.Height();
  for (int i = 0; i < in.Height(); ++i) {
    const int y = upwards ? in.bottom - i : in.top + i;
    const tPixel* row =
        picture.Row(source.top + static_cast<int>((stepY * (y - to.top) + stepY / 2) >> 32)) +
        source.left;
    std::int64_t column = stepX * (in.left - to.left) + stepX / 2;
    tPixel* out = raster.At(in.left, y);
    for (int x = in.left; x <= in.right; ++x, ++out, column += stepX) {
      const tPixel pixel = row[column >> 32];
      if (pixel != kTransparentPixel) *out = pixel;
    }
  }
}

void tCanvas::DrawSurface(tScreenPoint to, const tSharedHandle& sourceSurface, tScreenPoint from,
                          tSize size, bool keyed) {
  const tDrawState* source = tDrawState::Of(sourceSurface);
  if (!state || !source || size.IsEmpty()) return;
  const tRaster raster = state->Raster();
  const tPixmap& picture = source->pixmap;
  const tRect target = tRect::At(to, {Near(size.width), Near(size.height)});
  const int dx = from.x - to.x, dy = from.y - to.y;
  const tRect covered =
      target.And({-dx, -dy, picture.width - 1 - dx, picture.height - 1 - dy}).And(raster.clip);

  if (!keyed) state->texts.Cover(target.And(raster.clip));
  state->texts.CopyFrom(source->texts, -dx, -dy, covered);

  const tPixel ground = state->Colour(kSlotFill);
  if (covered.IsEmpty()) {
    raster.Fill(target, ground);
    return;
  }
  raster.Fill({target.left, target.top, target.right, covered.top - 1}, ground);
  raster.Fill({target.left, covered.bottom + 1, target.right, target.bottom}, ground);
  raster.Fill({target.left, covered.top, covered.left - 1, covered.bottom}, ground);
  raster.Fill({covered.right + 1, covered.top, target.right, covered.bottom}, ground);

  const int n = covered.Width();
  if (!keyed && source != state) {
    CopyRows(raster.At(covered.left, covered.top), raster.stride,
             picture.Row(covered.top + dy) + covered.left + dx, picture.stride, n,
             covered.Height());
    return;
  }
  const tPixel line = state->Colour(kSlotLine);
  // Upwards when a surface is copied down onto itself, so that no row is read after it was written.
  const bool upwards = source == state && dy < 0;
  for (int i = 0; i < covered.Height(); ++i) {
    const int y = upwards ? covered.bottom - i : covered.top + i;
    tPixel* out = raster.At(covered.left, y);
    const tPixel* in = picture.Row(y + dy) + covered.left + dx;
    if (!keyed) {
      std::memmove(out, in, n * sizeof *out);
      continue;
    }
    for (int x = 0; x < n; ++x) {
      const tPixel p = in[x];
      out[x] = p == kTransparentPixel ? out[x]
               : p == kLineSlotPixel  ? line
               : p == kFillSlotPixel  ? ground
                                      : p;
    }
  }
}

void tCanvas::Blur(const tRect& region) {
  constexpr int kReach = 8, kSide = 2 * kReach + 1;
  if (!state) return;
  const tRaster raster = state->Raster();
  const tRect area = region.And(raster.clip);
  if (area.IsEmpty()) return;
  state->texts.Cover(area);
  const int width = area.Width(), last = area.Height() - 1;

  // All three channels of a sum are worked on at once, 21 bits each.
  constexpr auto spread = [](tPixel p) {
    return std::uint64_t(p & 0x7C00) << 32 | std::uint64_t(p & 0x3E0) << 16 | (p & 0x1F);
  };
  constexpr auto mean = [](std::uint64_t sum) {
    constexpr unsigned kArea = kSide * kSide, kShift = 22, kPart = (1 << kShift) / kArea;
    const auto channel = [sum](int bit) {
      return ((unsigned(sum >> bit) & 0x1FFFFF) + kArea / 2) * kPart >> kShift;
    };
    const auto pixel = static_cast<tPixel>(channel(42) << 10 | channel(21) << 5 | channel(0));
    return IsMark(pixel) ? static_cast<tPixel>(pixel + (1 << 5)) : pixel;
  };

  std::vector<tPixel> above(std::size_t(kSide) * width);  // rows as they were before the blur
  // Sums of kSide pixels one below the other. At its ends the region goes on as it ended.
  std::vector<std::uint64_t> columns(width + 2 * kReach + 1);
  const auto add = [&](const tPixel* row, auto sign) {
    for (int x = 0; x < width; ++x) columns[kReach + x] += sign * spread(row[x]);
  };
  const auto rowAt = [&](int y) { return raster.At(area.left, area.top + std::clamp(y, 0, last)); };
  for (int y = -kReach; y < kReach; ++y) add(rowAt(y), std::uint64_t{1});
  for (int y = 0; y <= last; ++y) {
    KernelSafePoint();
    add(rowAt(y + kReach), std::uint64_t{1});
    std::fill_n(columns.begin(), kReach, columns[kReach]);
    std::fill(columns.end() - kReach - 1, columns.end(), columns[kReach + width - 1]);
    tPixel* out = rowAt(y);
    std::copy_n(out, width, &above[std::size_t(y % kSide) * width]);
    std::uint64_t sum = std::accumulate(columns.begin(), columns.begin() + kSide, std::uint64_t{0});
    for (int x = 0; x < width; ++x) {
      out[x] = mean(sum);
      sum += columns[x + kSide] - columns[x];
    }
    add(&above[std::size_t(std::max(y - kReach, 0) % kSide) * width], ~std::uint64_t{0});
  }
}

void tCanvas::Scroll(const tRect& region, int dx, int dy) {
  if (!state) return;
  const tRaster raster = state->Raster();
  const tRect area = region.And(raster.clip);
  if (area.IsEmpty()) return;
  dx = std::clamp(dx, -area.Width(), area.Width());
  dy = std::clamp(dy, -area.Height(), area.Height());
  const tRect kept =
      tRect{area.left + dx, area.top + dy, area.right + dx, area.bottom + dy}.And(area);
  for (int i = 0; i < kept.Height(); ++i) {
    const int y = dy > 0 ? kept.bottom - i : kept.top + i;
    std::memmove(raster.At(kept.left, y), raster.At(kept.left - dx, y - dy),
                 std::max(kept.Width(), 0) * sizeof(tPixel));
  }
  const tPixel ground = state->Colour(kSlotFill);
  raster.Fill({area.left, area.top, area.right, area.top + dy - 1}, ground);
  raster.Fill({area.left, area.bottom + dy + 1, area.right, area.bottom}, ground);
  raster.Fill({area.left, area.top, area.left + dx - 1, area.bottom}, ground);
  raster.Fill({area.right + dx + 1, area.top, area.right, area.bottom}, ground);
}

void tCanvas::DrawRing(int x, int y, std::span<const std::uint8_t> quarterMap, int width,
                       int height, std::span<const std::uint8_t> samples, int last) {
  if (!state || width <= 0 || height <= 0) return;
  const tRaster raster = state->Raster();
  const tPixel* colours = tDisplay::PalettePixels();
  x = Near(x);
  y = Near(y);
  const auto put = [&](int column, int row, int sample) {
    if (sample >= 0 && static_cast<std::size_t>(sample) < samples.size()) {
      raster.Set(column, row, colours[samples[sample]]);
    }
  };
  const std::size_t cells = std::min(quarterMap.size(), static_cast<std::size_t>(width) * height);
  for (std::size_t i = 0; i < cells; ++i) {
    const int sample = quarterMap[i];
    if (sample == kNoColour) continue;
    const int right = static_cast<int>(i % width);
    const int up = height - 1 - static_cast<int>(i / width);
    put(x + right, y - up, sample);
    put(x + right, y + up, last / 2 - sample);
    put(x - right, y + up, last / 2 + sample);
    put(x - right, y - up, last - sample);
  }
}
