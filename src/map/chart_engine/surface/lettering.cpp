#include "map/chart_engine/surface/lettering.h"

#include <bit>
#include <cmath>
#include <numbers>
#include <string>

#include "core/little_endian.h"
#include "graphics/assets/chart_face.h"
#include "graphics/assets/symbol_font.h"

namespace chart {
namespace {

tPoint Turned(tPoint p, int quarterTurns) {
  for (; quarterTurns > 0; --quarterTurns) p = {-p.y, p.x};
  return p;
}

/** Pixels of 4 bits from the bottom row up, in rows of whole words of eight. */
struct tCell {
  const uint8_t* bytes;
  int rowBytes;
  tPoint size;
  uint8_t ground;
  bool leftIsHigh;
};

/** `inkOf(value)` says what each pixel is drawn with. */
void DrawCell(tSurface& surface, tPoint at, const tCell& cell, const tCellStyle& style,
              auto inkOf) {
  constexpr int kInWord = 8;
  const tPoint times = style.magnification;
  const int reach = std::max(cell.size.x * times.x, cell.size.y * times.y);
  if (!tBox{{-reach, -reach}, surface.Size() + tPoint{reach, reach}}.Contains(at)) return;
  const bool plain = style.quarterTurns == 0 && times == tPoint{1, 1};
  const auto put = [&](tPoint pixel, tInk ink) {
    if (plain) return surface.Plot(at + pixel, ink);
    const tPoint low{pixel.x * times.x, pixel.y * times.y}, high = low + times - tPoint{1, 1};
    const tPoint corners[] = {at + Turned(low, style.quarterTurns),
                              at + Turned(high, style.quarterTurns)};
    surface.FillBox(BoxAround(corners), ink);
  };

  for (int y = 0; y < cell.size.y; ++y) {
    for (int first = 0; first < cell.size.x; first += kInWord) {
      const auto word = LoadLittle<uint32_t>(cell.bytes + y * cell.rowBytes + first / 2);
      // Most of a cell is ground: go from one drawn pixel to the next.
      for (uint32_t drawn = style.opaque ? ~0u : word ^ cell.ground * 0x11111111u; drawn != 0;) {
        const int place = std::countr_zero(drawn) / 4, x = first + (place ^ cell.leftIsHigh);
        drawn &= ~(15u << 4 * place);
        if (x < cell.size.x) put({x, y}, inkOf(static_cast<uint8_t>(word >> 4 * place & 15)));
      }
    }
  }
}

/** To the next letter: where a line at that angle leaves the cell. */
tPoint Advance(tPoint cell, int degrees) {
  if (degrees == 0) return {cell.x, 0};
  const double x = std::cos(degrees * std::numbers::pi / 180);
  const double y = std::sin(degrees * std::numbers::pi / 180);
  const double length = 1 / std::max(std::abs(x) / cell.x, std::abs(y) / cell.y);
  return {static_cast<int32_t>(std::lround(x * length)),
          static_cast<int32_t>(std::lround(y * length))};
}

/** Of a symbol's pixel. */
uint8_t ColourOf(uint8_t pixel) {
  switch (pixel) {
    case tSymbolFont::kBlackPaint:
      return kBlackPaint;
    case tSymbolFont::kWhitePaint:
      return kWhitePaint;
    case tSymbolFont::kWhiteLight:
      return kWhiteLight;
    default:
      return pixel;
  }
}

}  // namespace

void DrawText(tSurface& surface, tPoint at, std::string_view text, const tTextStyle& style) {
  if (style.edge) {
    tTextStyle edge = style;
    edge.ink = *style.edge;
    edge.edge.reset();
    for (const tPoint step :
         {tPoint{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}})
      DrawText(surface, at + step, text, edge);
  }
  const tChartFace& face = tChartFace::Of(style.face);
  const uint8_t* const glyphs = face.Glyphs().data();
  const tPoint times = style.cell.magnification;
  const int angle = style.cell.quarterTurns == 0 ? style.angle : 0;
  const bool backwards = angle >= 90 && angle < 270;
  for (size_t i = 0; i < text.size(); ++i) {
    uint8_t code = text[backwards ? text.size() - 1 - i : i];
    if (code < face.first || code > face.last) code = ' ';
    const uint8_t* const glyph = glyphs + LoadLittle<uint32_t>(glyphs + 4 * (code - face.first));
    const tPoint size{std::min<int>(glyph[0], face.width), face.height};
    DrawCell(surface, at, {glyph + 1, face.rowBytes, size, 0, false}, style.cell,
             [&](uint8_t value) { return value ? style.ink : tInk(0, style.ink.op); });
    at = at + Turned(Advance({size.x * times.x, size.y * times.y}, angle), style.cell.quarterTurns);
  }
}

tPoint AlignText(tPoint anchor, size_t length, uint8_t slot, int alignment) {
  const tChartFace& face = tChartFace::Of(slot);
  const int below[] = {face.height, (face.height - face.descent) / 2 + face.descent, 0,
                       face.descent};
  if (alignment / 3 >= std::ssize(below)) return anchor;
  return anchor - tPoint{static_cast<int32_t>(length) * face.width * (alignment % 3) / 2,
                         below[alignment / 3]};
}

void DrawSounding(tSurface& surface, tPoint at, const tSounding& sounding, tInk ink) {
  const std::string whole = std::to_string(sounding.whole);
  DrawText(surface, at, whole, {kSmallFace, ink});
  if (sounding.drying) DrawText(surface, at - tPoint{0, 1}, "_", {kSmallFace, ink});
  if (sounding.parts == 0) return;
  const auto behind = static_cast<int32_t>(whole.size()) * tChartFace::Of(kSmallFace).width;
  DrawText(surface, at + tPoint{behind, -2}, std::to_string(sounding.parts), {kDigitFace, ink});
}

void DrawSymbol(tSurface& surface, tPoint at, tSymbol symbol, const tCellStyle& style) {
  const tSymbolFont* font = tSymbolFont::Find(symbol >> 8);
  const int code = symbol & 0xFF;
  if (!font || code >= font->symbols) return;
  const auto [x, y] = font->Anchors()[code];
  const tPoint anchor{x * style.magnification.x, y * style.magnification.y};
  const tCell cell{&font->Pixels()[code * font->bytesPerSymbol],
                   font->bytesPerRow,
                   {font->width, font->height},
                   tSymbolFont::kClear,
                   true};
  DrawCell(surface, at - Turned(anchor, style.quarterTurns), cell, style,
           [](uint8_t colour) { return tInk(ColourOf(colour)); });
}

}  // namespace chart
