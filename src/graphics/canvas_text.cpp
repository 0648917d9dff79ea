#include <cmath>
#include <numbers>
#include <vector>

#include "graphics/canvas.h"
#include "graphics/text_layout.h"

namespace {

/** Lines of text placed about the origin, which is the point that the caller gave. */
struct tBlock {
  const tFontFace& font;
  const tString& text;
  int flags;
  int lines = 0;
  int width = 0;
  int top = 0;

  tBlock(const tFontFace& font, const tString& text, int flags)
      : font(font), text(text), flags(flags) {
    ForEachTextLine(text, [&](tTextLine line) {
      ++lines;
      width = std::max(width, TextWidth(font, line));
    });
    top = Top();
  }

  int Height() const { return lines * font.Height(); }
  tRect Box() const {
    const int left = Left(width);
    return {left, top, left + width - 1, top + Height() - 1};
  }

  /** Calls glyph(x, y, const tGlyph&) with the place of each letter's pen at the top of its line.
   */
  template <class F>
  void ForEachGlyph(F glyph) const {
    int y = top;
    ForEachTextLine(text, [&](tTextLine line) {
      int x = Left(TextWidth(font, line));
      for (const tUnit unit : line) {
        const tGlyph& g = font.Glyph(unit.page, unit.code);
        if (g.width) glyph(x, y, g);
        x += g.advance;
      }
      y += font.Height();
    });
  }

 private:
  int Left(int lineWidth) const {
    if (flags & kTextCentred) return -(lineWidth / 2);
    return flags & kTextRight ? -lineWidth : 0;
  }
  int Top() const {
    const int aboveCapitals = font.Ascent() - font.CapHeight();
    const int height = Height();
    if (flags & kTextMiddle) return -(height / 2);
    if (flags & kTextCapMiddle) return -((aboveCapitals + height - font.Descent()) / 2);
    if (flags & kTextBottom) return -height;
    if (flags & kTextBaseline) return -(height - font.Descent());
    if (flags & kTextRowTop) return (font.Height() - font.CapHeight()) / 2 - aboveCapitals;
    return 0;
  }
};

/** Puts a box of ink values onto the raster. */
void PutInk(const tRaster& raster, int left, int top, int width, int height,
            std::span<const std::uint8_t> ink, tPixel colour) {
  const tRect in = tRect{left, top, left + width - 1, top + height - 1}.And(raster.clip);
  for (int y = in.top; y <= in.bottom; ++y) {
    const std::uint8_t* from = &ink[static_cast<std::size_t>(y - top) * width + (in.left - left)];
    tPixel* to = raster.At(in.left, y);
    for (int x = in.left; x <= in.right; ++x, ++from, ++to) {
      if (*from >= tGlyph::kFullInk) {
        *to = colour;
      } else if (*from) {
        *to = Blend(*to, colour, *from);
      }
    }
  }
}

/** What DrawText puts down in one colour: the letters, or the rim around them. */
struct tLayer {
  bool halo;
  int shift;  // to the right and down, for shadows
  tPixel colour;
};

void DrawLayer(const tRaster& raster, const tBlock& block, int x, int y, const tLayer& layer) {
  block.ForEachGlyph([&](int gx, int gy, const tGlyph& g) {
    const int left = x + gx + g.left + layer.shift;
    const int top = y + gy + g.top + layer.shift;
    if (layer.halo) {
      PutInk(raster, left - 1, top - 1, g.width + 2, g.height + 2, tFontFace::Halo(g),
             layer.colour);
    } else {
      PutInk(raster, left, top, g.width, g.height, tFontFace::Ink(g), layer.colour);
    }
  });
}

/** The same for turned text: the layer's ink is put together lying flat and then looked up from
 * each pixel that the turned box reaches. */
void DrawTurnedLayer(const tRaster& raster, const tBlock& block, int x, int y, int degrees,
                     const tLayer& layer) {
  constexpr int kMargin = 3;
  const tRect box = block.Box().Shrunk(-kMargin);
  const int width = box.Width();
  std::vector<std::uint8_t> sheet(static_cast<std::size_t>(width) * box.Height());
  block.ForEachGlyph([&](int gx, int gy, const tGlyph& g) {
    const int grown = layer.halo ? 1 : 0;
    const auto ink = layer.halo ? tFontFace::Halo(g) : tFontFace::Ink(g);
    const int left = gx + g.left + layer.shift - grown - box.left;
    const int top = gy + g.top + layer.shift - grown - box.top;
    const int glyphWidth = g.width + 2 * grown;
    for (int i = 0; i < static_cast<int>(ink.size()); ++i) {
      const int column = left + i % glyphWidth;
      const int row = top + i / glyphWidth;
      if (column < 0 || column >= width || row < 0 || row >= box.Height()) continue;
      auto& to = sheet[static_cast<std::size_t>(row) * width + column];
      to = std::max(to, ink[i]);
    }
  });

  const double angle = degrees * std::numbers::pi / 180;
  const double cosine = std::cos(angle), sine = std::sin(angle);
  // Sixty-fourths of a pixel; quarter turns come out exactly.
  const int stepX = static_cast<int>(std::lround(cosine * 65536));
  const int stepY = static_cast<int>(std::lround(sine * 65536));
  const double reach = std::hypot(std::max(std::abs(box.left), std::abs(box.right)),
                                  std::max(std::abs(box.top), std::abs(box.bottom))) +
                       2;
  const int r = static_cast<int>(reach);
  const tRect in = tRect{x - r, y - r, x + r, y + r}.And(raster.clip);
  const auto inkAt = [&](int column, int row) -> int {
    return column < 0 || column >= width || row < 0 || row >= box.Height()
               ? 0
               : sheet[static_cast<std::size_t>(row) * width + column];
  };
  for (int py = in.top; py <= in.bottom; ++py) {
    for (int px = in.left; px <= in.right; ++px) {
      const std::int64_t dx = px - x, dy = py - y;
      const std::int64_t u = dx * stepX - dy * stepY - (std::int64_t{box.left} << 16);
      const std::int64_t v = dx * stepY + dy * stepX - (std::int64_t{box.top} << 16);
      const int column = static_cast<int>(u >> 16), row = static_cast<int>(v >> 16);
      if (column < -1 || column >= width || row < -1 || row >= box.Height()) continue;
      const int fx = static_cast<int>(u >> 11 & 31), fy = static_cast<int>(v >> 11 & 31);
      const int upper = inkAt(column, row) * (32 - fx) + inkAt(column + 1, row) * fx;
      const int lower = inkAt(column, row + 1) * (32 - fx) + inkAt(column + 1, row + 1) * fx;
      const int ink = (upper * (32 - fy) + lower * fy + 512) >> 10;
      if (ink) *raster.At(px, py) = Blend(*raster.At(px, py), layer.colour, ink);
    }
  }
}

struct tTextColours {
  int text;
  int shadow;  // -1: none
};

tTextColours ColoursOf(int flags) {
  if (flags & kTextSelected) {
    if (flags & kTextGreyed) return {kSlotGreyedSelected, -1};
    return {flags & kTextNotInFront ? kSlotRestingText : kSlotSelectedText, -1};
  }
  if (flags & kTextGreyed) return {kSlotGreyedText, kSlotGreyedShadow};
  return {kSlotText, -1};
}

}  // namespace

void tCanvas::DrawText(int x, int y, const tString& text, int flags, int degrees) {
  if (!state || text.IsEmpty()) return;
  const tRaster raster = state->Raster();
  const tBlock block(tFontFace::Of(state->settings.font), text, flags);
  degrees = (degrees % 360 + 360) % 360;
  x = Near(x);
  y = Near(y);

  if (flags & (kTextBoxed | kTextOnGround) && degrees == 0) {
    const tRect box = block.Box().Shrunk(-2);
    DrawBox(x + box.left, y + box.top, x + box.right, y + box.bottom,
            flags & kTextBoxed ? kBoxCallout : kBoxFilled);
    flags &= ~kTextOutlined;
  }
  const auto draw = [&](const tLayer& layer) {
    if (degrees == 0) {
      DrawLayer(raster, block, x, y, layer);
    } else {
      DrawTurnedLayer(raster, block, x, y, degrees, layer);
    }
  };
  const tTextColours colours = ColoursOf(flags);
  if (flags & kTextOutlined) {
    draw({true, 0, state->Colour(kSlotTextOutline)});
  } else if (colours.shadow >= 0) {
    draw({false, 1, state->Colour(colours.shadow)});
  }
  draw({false, 0, state->Colour(colours.text)});
}

void tCanvas::DrawTextHighlight(tScreenPoint at, int first, int count, const tString& text,
                                int flags, int paddingAbove, int paddingBelow) {
  if (!state || text.IsEmpty()) return;
  DrawText(at, text, flags & ~kTextSelected);
  first = std::clamp(first, 0, text.Length());
  count = std::clamp(count, 0, text.Length() - first);
  if (count == 0) return;

  const tFontFace& font = tFontFace::Of(state->settings.font);
  const tRect box = tBlock(font, text, flags).Box();
  const tTextLine line(text.begin(), text.end());
  const int left = at.x + box.left + TextWidth(font, line.first(first));
  const int width = TextWidth(font, line.subspan(first, count));
  const int top = at.y + box.top;
  state->Raster().Fill(
      {left, top - paddingAbove, left + width - 1, at.y + box.bottom + paddingBelow},
      state->Colour(kSlotSelectedGround));
  DrawText(left, top, text.Mid(first, first + count - 1), kTextSelected);
}
