// asset_sheet fonts|icons OUT.png: everything that is drawn at build time, on light and dark
// ground.
#include <QImage>
#include <string>

#include "graphics/assets/font_face.h"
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

int main(int count, char** words) {
  if (count != 3) Fail("usage: asset_sheet fonts|icons OUT.png");
  QImage sheet(1600, 1100, QImage::Format_RGB32);
  sheet.fill(qRgb(160, 170, 180));
  DrawFonts(sheet);
  if (!sheet.save(words[2])) Fail("the sheet can't be written");
}
