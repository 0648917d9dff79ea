#include "graphics/canvas.h"
#include "graphics/ink_sheet.h"
#include "graphics/text_block.h"
#include "graphics/text_news.h"

namespace {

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

/** Calls put(left, top, width, height, ink) for each letter of a layer. */
template <class F>
void ForEachInk(const tTextBlock& block, const tLayer& layer, F put) {
  block.ForEachGlyph([&](int x, int y, const tGlyph& g) {
    if (layer.halo) {
      put(x - 1, y - 1, g.width + 2, g.height + 2, tFontFace::Halo(g));
    } else {
      put(x + layer.shift, y + layer.shift, g.width, g.height, tFontFace::Ink(g));
    }
  });
}

void DrawLayer(const tRaster& raster, const tTextBlock& block, int x, int y, int degrees,
               const tLayer& layer) {
  if (degrees == 0) {
    ForEachInk(block, layer, [&](int left, int top, int width, int height, auto ink) {
      PutInk(raster, x + left, y + top, width, height, ink, layer.colour);
    });
    return;
  }
  constexpr int kOverhang = 3;  // of accents, slanted letters and rims
  tInkSheet sheet(block.Box().Shrunk(-kOverhang));
  ForEachInk(block, layer, [&](int left, int top, int width, int, auto ink) {
    sheet.Add(left, top, width, ink);
  });
  sheet.DrawTurned(raster, x, y, degrees, layer.colour);
}

/** A turned text counts as a small square about its point. */
tRect PlaceOf(const tTextBlock& block, int x, int y, int degrees) {
  const tRect box = block.Box();
  if (degrees != 0) return tRect{x, y, x, y}.Shrunk(-box.Height() / 2);
  return {x + box.left, y + box.top, x + box.right, y + box.bottom};
}

tRect InkOf(const tTextBlock& block, int x, int y) {
  tRect ink;
  block.ForEachGlyph([&](int left, int top, const tGlyph& glyph) {
    const tRect box = tRect::At({x + left, y + top}, {glyph.width, glyph.height});
    if (ink.IsEmpty()) ink = box;
    ink = {std::min(ink.left, box.left), std::min(ink.top, box.top), std::max(ink.right, box.right),
           std::max(ink.bottom, box.bottom)};
  });
  return ink;
}

struct tTextColours {
  int text;
  int shadow;  // -1: none
};

tTextColours ColoursOf(int flags) {
  if (flags & kTextSelected) {
    // The light grey that is made for the bar in front would be lost on the pale one behind.
    if (flags & kTextGreyed) {
      return {flags & kTextNotInFront ? kSlotGreyedText : kSlotGreyedSelected, -1};
    }
    return {flags & kTextNotInFront ? kSlotRestingText : kSlotSelectedText, -1};
  }
  if (flags & kTextGreyed) return {kSlotGreyedText, kSlotGreyedShadow};
  return {kSlotText, -1};
}

}  // namespace

void tCanvas::DrawText(int x, int y, const tString& text, int flags, int degrees) {
  if (!state || text.IsEmpty()) return;
  const tRaster raster = state->Raster();
  const tFontFace& font = tFontFace::Of(state->settings.font);
  const tTextBlock block(font, text, flags);
  degrees = (degrees % 360 + 360) % 360;
  x = Near(x);
  y = Near(y);

  if (flags & (kTextBoxed | kTextOnGround) && degrees == 0) {
    const tRect box = block.Box().Shrunk(-2);
    DrawBox(x + box.left, y + box.top, x + box.right, y + box.bottom,
            flags & kTextBoxed ? kBoxCallout : kBoxFilled);
    flags &= ~kTextOutlined;
  }
  const tTextColours colours = ColoursOf(flags);
  if (flags & kTextOutlined) {
    // Large figures have a wider rim, or they were lost on dark echoes.
    const int wider = font.CapHeight() / 16, step = std::max(wider, 1);
    for (int down = -wider; down <= wider; down += step) {
      for (int right = -wider; right <= wider; right += step) {
        DrawLayer(raster, block, x + right, y + down, degrees,
                  {true, 0, state->Colour(kSlotTextOutline)});
      }
    }
  } else if (colours.shadow >= 0) {
    DrawLayer(raster, block, x, y, degrees, {false, 1, state->Colour(colours.shadow)});
  }
  DrawLayer(raster, block, x, y, degrees, {false, 0, state->Colour(colours.text)});
  if (AreScreenTextsKept()) {
    state->texts.Add(PlaceOf(block, x, y, degrees).And(raster.clip), text.ToUtf8());
    const tRect ink = degrees == 0 ? InkOf(block, x, y) : tRect{x, y, x, y};
    TextDrawn().Tell({this, text, state->settings.font, ink, raster.clip});
  }
}

void tCanvas::DrawTextHighlight(tScreenPoint at, int first, int count, const tString& text,
                                int flags, int paddingAbove, int paddingBelow) {
  if (!state || text.IsEmpty()) return;
  DrawText(at, text, flags & ~kTextSelected);
  first = std::clamp(first, 0, text.Length());
  count = std::clamp(count, 0, text.Length() - first);
  if (count == 0) return;

  const tFontFace& font = tFontFace::Of(state->settings.font);
  const tRect box = tTextBlock(font, text, flags).Box();
  const tTextLine line(text.begin(), text.end());
  const int left = at.x + box.left + TextWidth(font, line.first(first));
  const int width = TextWidth(font, line.subspan(first, count));
  const int top = at.y + box.top;
  state->Raster().Fill(
      {left, top - paddingAbove, left + width - 1, at.y + box.bottom + paddingBelow},
      state->Colour(kSlotSelectedGround));
  const tString marked = text.Mid(first, first + count - 1);
  DrawLayer(state->Raster(), tTextBlock(font, marked, kTextPlain), Near(left), Near(top), 0,
            {false, 0, state->Colour(kSlotSelectedText)});
}
