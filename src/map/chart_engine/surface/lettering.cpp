#include "map/chart_engine/surface/lettering.h"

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

/** Puts down a cell whose pixels `inkAt(x, y)` gives, with nothing for the ground. */
void DrawCell(tSurface& surface, tPoint at, tPoint size, const tCellStyle& style, auto inkAt) {
  const tPoint times = style.magnification;
  const int reach = std::max(size.x * times.x, size.y * times.y);
  if (!tBox{{-reach, -reach}, surface.Size() + tPoint{reach, reach}}.Contains(at)) return;
  const bool plain = style.quarterTurns == 0 && times == tPoint{1, 1};
  for (int y = 0; y < size.y; ++y) {
    for (int x = 0; x < size.x; ++x) {
      const std::optional<tInk> ink = inkAt(x, y);
      if (!ink) continue;
      if (plain) {
        surface.Plot(at + tPoint{x, y}, *ink);
        continue;
      }
      const tPoint low{x * times.x, y * times.y}, high = low + times - tPoint{1, 1};
      const tPoint corners[] = {at + Turned(low, style.quarterTurns),
                                at + Turned(high, style.quarterTurns)};
      surface.FillBox(BoxAround(corners), *ink);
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

}  // namespace

void DrawText(tSurface& surface, tPoint at, std::string_view text, const tTextStyle& style) {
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
    const int rowBytes = face.rowBytes;
    DrawCell(surface, at, size, style.cell, [=](int x, int y) -> std::optional<tInk> {
      if (glyph[1 + y * rowBytes + x / 2] >> x % 2 * 4 & 15) return style.ink;
      if (style.cell.opaque) return tInk(0, style.ink.op);
      return {};
    });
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
  if (sounding.tenths == 0) return;
  const auto behind = static_cast<int32_t>(whole.size()) * tChartFace::Of(kSmallFace).width;
  DrawText(surface, at + tPoint{behind, -2}, std::to_string(sounding.tenths), {kDigitFace, ink});
}

void DrawSymbol(tSurface& surface, tPoint at, tSymbol symbol, const tCellStyle& style) {
  const tSymbolFont* font = tSymbolFont::Find(symbol.font);
  if (!font || symbol.code >= font->symbols) return;
  const auto [x, y] = font->Anchors()[symbol.code];
  const tPoint anchor{x * style.magnification.x, y * style.magnification.y};
  const uint8_t* const cell = &font->Pixels()[symbol.code * font->bytesPerSymbol];
  const int rowBytes = font->bytesPerRow;
  DrawCell(surface, at - Turned(anchor, style.quarterTurns), {font->width, font->height}, style,
           [=](int column, int row) -> std::optional<tInk> {
             const uint8_t colour = cell[row * rowBytes + column / 2] >> (column % 2 ? 0 : 4) & 15;
             if (colour == tSymbolFont::kClear && !style.opaque) return {};
             return colour;
           });
}

}  // namespace chart
