// asset_sheet WHAT OUT.png: what the build has drawn, by day and by night. WHAT is fonts, faces (of
// the charts' texts), symbols and fills (of the charts) or the number of an icon set.
#include <QImage>
#include <algorithm>
#include <string>

#include "graphics/assets/chart_face.h"
#include "graphics/assets/fill_pattern.h"
#include "graphics/assets/font_face.h"
#include "graphics/assets/icon_picture.h"
#include "graphics/assets/symbol_font.h"
#include "tables.h"

static int DrawText(QImage& sheet, int x, int y, const tFontFace& font, const std::string& text,
                    QRgb colour, int page = 0) {
  for (unsigned char code : text) {
    auto& glyph = font.Glyph(page, code);
    auto ink = tFontFace::Ink(glyph);
    for (size_t i = 0; i < ink.size(); ++i) {
      int px = x + glyph.left + int(i) % glyph.width, py = y + glyph.top + int(i) / glyph.width;
      if (!sheet.valid(px, py)) continue;
      auto blend = [&](int ground, int own) {
        return ground + (own - ground) * ink[i] / tGlyph::kFullInk;
      };
      QRgb old = sheet.pixel(px, py);
      sheet.setPixel(px, py,
                     qRgb(blend(qRed(old), qRed(colour)), blend(qGreen(old), qGreen(colour)),
                          blend(qBlue(old), qBlue(colour))));
    }
    x += glyph.advance;
  }
  return x;
}

static void DrawFonts(QImage& sheet) {
  int y = 4;
  for (int number = 1; number <= tFontFace::kFonts; ++number) {
    auto& font = tFontFace::Of(number);
    auto label = std::to_string(number) + ": " + std::to_string(font.Ascent()) + "+" +
                 std::to_string(font.Descent()) + " cap " + std::to_string(font.CapHeight());
    for (bool night : {false, true}) {
      int left = night ? sheet.width() / 2 : 0;
      for (int row = 0; row < font.Height() + 2; ++row) {
        for (int x = left; x < left + sheet.width() / 2; ++x)
          sheet.setPixel(x, y + row, night ? qRgb(0, 0, 40) : qRgb(255, 255, 255));
      }
      QRgb colour = night ? qRgb(255, 255, 255) : qRgb(0, 0, 0);
      DrawText(sheet, left + 4, y, tFontFace::Of(9), label, colour);
      int x = DrawText(sheet, left + 90, y, font, "N 41\xB0 23.456'  12.4 ft \xC5 \xD6 Depth \x80 ",
                       colour);
      DrawText(sheet, x, y, font, "\x93\xE5\xE6\xE4 \xC3\xEB\xF3\xE1\xE8\xED\xE0 \xD0\xE0", colour,
               1);
    }
    y += font.Height() + 3;
  }
}

/** Every icon thrice: on white paper, on the blue of the sea and on the black of the night. */
static void DrawIcons(QImage& sheet, int set) {
  const QRgb grounds[] = {qRgb(255, 255, 255), qRgb(120, 180, 230), qRgb(0, 0, 0)};
  int x = 2, y = 2, rowHeight = 0;
  for (auto& icon : tIconPicture::All()) {
    if (icon.set != set) continue;
    int cell = std::max(icon.width + 4, 28);
    if (x + 3 * cell > sheet.width()) {
      x = 2;
      y += rowHeight;
      rowHeight = 0;
    }
    for (int i = 0; i < 3; ++i) {
      for (int py = 0; py < icon.height + 4; ++py) {
        for (int px = 0; px < cell; ++px) sheet.setPixel(x + i * cell + px, y + py, grounds[i]);
      }
      for (int n = 0; n < icon.width * icon.height; ++n) {
        int pixel = icon.Pixels()[n];
        if (pixel == tIconPicture::kClear) continue;
        auto eight = [&](int shift) { return (pixel >> shift & 31) * 255 / 31; };
        sheet.setPixel(x + i * cell + 2 + n % icon.width, y + 2 + n / icon.width,
                       qRgb(eight(10), eight(5), eight(0)));
      }
    }
    DrawText(sheet, x, y + icon.height + 3, tFontFace::Of(1), std::to_string(icon.number),
             qRgb(0, 0, 0));
    x += 3 * cell + 6;
    rowHeight = std::max(rowHeight, icon.height + 16);
  }
}

/** Every chart symbol by day and by night, in the chart's own colours. */
static void DrawSymbols(QImage& sheet) {
  static const QRgb colours[][16] = {
      {0x000000, 0x800000, 0xb4c86d, 0xfedc69, 0x0000ff, 0xcc00cc, 0x82e7ee, 0xdef7fc, 0x969696,
       0xff3300, 0x22b422, 0xffff00, 0x00ffff, 0x9651c7, 0xdef7fc, 0xffffff},
      {0xffffff, 0x800000, 0xc8c864, 0x808032, 0x0000ff, 0xcc00cc, 0x2482fe, 0x3333cc, 0x969696,
       0xff3300, 0x00ff00, 0xffff00, 0x00ffff, 0xff00ff, 0x3333cc, 0x000000}};
  int x = 2, y = 2;
  for (int number : {20, 27, 24, 23, 25, 26, 22}) {
    auto& font = *tSymbolFont::Find(number);
    for (int code = 0; code < font.symbols; ++code) {
      auto pixels = font.Pixels().subspan(code * font.bytesPerSymbol, font.bytesPerSymbol);
      if (std::ranges::count(pixels, tSymbolFont::kClear * 0x11) == font.bytesPerSymbol) continue;
      if (x + 2 * font.width > sheet.width()) {
        x = 2;
        y += font.height + 12;
      }
      DrawText(sheet, x, y, tFontFace::Of(1), std::to_string(code), qRgb(0, 0, 0));
      for (int i = 0; i < 2 * font.width * font.height; ++i) {
        int night = i % (2 * font.width) / font.width, px = i % font.width;
        int row = i / (2 * font.width);
        int pair = pixels[(font.height - 1 - row) * font.bytesPerRow + px / 2];
        sheet.setPixel(x + night * font.width + px, y + 9 + row,
                       0xFF000000 | colours[night][px % 2 ? pair & 15 : pair >> 4]);
      }
      x += 2 * font.width + 4;
    }
    x = 2;
    y += font.height + 16;
  }
}

/** The faces of the charts' texts, black on the colour of deep water. */
static void DrawChartFaces(QImage& sheet) {
  int y = 4;
  for (int slot = 0; slot < tChartFace::kFaces; ++slot) {
    auto& face = tChartFace::Of(slot);
    int x = 4;
    for (unsigned char code :
         std::string("12.5 Port Hydra :+-.' gjpqy \xC5 \xC9\xF8 Wk 0369 AMBQ")) {
      if (code < face.first || code > face.last) continue;
      auto glyphs = face.Glyphs();
      int at = 4 * (code - face.first);
      auto glyph = glyphs.subspan(glyphs[at] | glyphs[at + 1] << 8 | glyphs[at + 2] << 16);
      for (int row = 0; row < face.height; ++row) {
        for (int column = 0; column < face.width; ++column) {
          int pair = glyph[1 + row * face.rowBytes + column / 2];
          bool ink = column % 2 ? pair >> 4 : pair & 15;
          if (sheet.valid(x + column, y))
            sheet.setPixel(x + column, y + face.height - 1 - row, ink ? 0xFF000000 : 0xFFDEF7FC);
        }
      }
      x += glyph[0];
    }
    y += face.height + 4;
  }
}

/** The textures of the charts' areas, tile beside tile. */
static void DrawFills(QImage& sheet) {
  int x = 4, y = 4;
  for (int number = 1; number <= 3; ++number) {
    auto& pattern = *tFillPattern::Find(number);
    int rowBytes = pattern.bytesPerVariant / pattern.height;
    for (int variant = 0; variant < pattern.variants; ++variant) {
      auto bits = pattern.Bits().subspan(variant * pattern.bytesPerVariant);
      int width = std::max(64, int(pattern.width)), height = std::max(64, int(pattern.height));
      if (x + width > sheet.width()) {
        x = 4;
        y += height + 4;
      }
      for (int row = 0; row < height; ++row) {
        for (int column = 0; column < width; ++column) {
          int bit = rowBytes * 8 - pattern.width + column % pattern.width;
          bool ink = bits[row % pattern.height * rowBytes + bit / 8] >> bit % 8 & 1;
          sheet.setPixel(x + column, y + row, ink ? 0xFF9651C7 : 0xFFDEF7FC);
        }
      }
      x += width + 4;
    }
  }
}

int main(int count, char** words) {
  if (count != 3) Fail("usage: asset_sheet fonts|faces|symbols|fills|SET OUT.png");
  std::string what = words[1];
  QImage sheet(what == "fonts" ? 1600 : 800, 3000, QImage::Format_RGB32);
  sheet.fill(qRgb(200, 205, 210));
  if (what == "fonts")
    DrawFonts(sheet);
  else if (what == "faces")
    DrawChartFaces(sheet);
  else if (what == "symbols")
    DrawSymbols(sheet);
  else if (what == "fills")
    DrawFills(sheet);
  else
    DrawIcons(sheet, std::stoi(what));
  if (!sheet.save(words[2])) Fail("the sheet can't be written");
}
