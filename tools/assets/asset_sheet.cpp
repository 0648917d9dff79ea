// asset_sheet fonts|icons OUT.png: everything that is drawn at build time, on light and dark
// ground.
#include <QImage>
#include <cstring>
#include <string>

#include "graphics/assets/font_face.h"
#include "graphics/assets/icon_picture.h"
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

int main(int count, char** words) {
  if (count != 3) Fail("usage: asset_sheet fonts|SET OUT.png");
  bool fonts = !std::strcmp(words[1], "fonts");
  QImage sheet(fonts ? 1600 : 800, fonts ? 1100 : 3000, QImage::Format_RGB32);
  sheet.fill(qRgb(200, 205, 210));
  if (fonts)
    DrawFonts(sheet);
  else
    DrawIcons(sheet, std::atoi(words[1]));
  if (!sheet.save(words[2])) Fail("the sheet can't be written");
}
