// make_icons FOLDER OUT: draws the icons of FOLDER/<set>-<name>/<number>-<name>.svg, as
// icon_picture.h lays them out. An icon may say data-rim="#rrggbb", the colour of the line round
// it, or "none"; the line is dark when nothing is said. The rest that a drawing can say stands in
// drawing.h.
#include <algorithm>
#include <cstring>
#include <filesystem>
#include <map>

#include "drawing.h"
#include "graphics/assets/icon_picture.h"
#include "tables.h"

/** The icon in its true size. A pixel is taken when the drawing covers half of it, and then it is
 *  whole: the screen knows no half-clear icon pixels. */
static QImage WholePixels(const QImage& fine) {
  constexpr int kFine = tDrawing::kFine;
  QImage icon(fine.size() / kFine, QImage::Format_ARGB32);
  for (int y = 0; y < icon.height(); ++y) {
    for (int x = 0; x < icon.width(); ++x) {
      int sum[4] = {};
      for (int i = 0; i < kFine * kFine; ++i) {
        auto row = reinterpret_cast<const QRgb*>(fine.constScanLine(y * kFine + i / kFine));
        QRgb part = row[x * kFine + i % kFine];
        int parts[] = {qAlpha(part), qRed(part), qGreen(part), qBlue(part)};
        for (int k = 0; k < 4; ++k) sum[k] += parts[k];
      }
      bool taken = sum[0] >= 255 * kFine * kFine / 2;
      auto own = [&](int k) { return std::min(255, sum[k] * 255 / sum[0]); };
      icon.setPixel(x, y, taken ? qRgb(own(1), own(2), own(3)) : 0);
    }
  }
  return icon;
}

/** A line of one pixel round the shape, so that it stands out from charts of any colour. */
static QImage Rimmed(const QImage& icon, QColor rim, const std::string& path) {
  QImage rimmed = icon;
  auto taken = [&](int x, int y) { return icon.valid(x, y) && qAlpha(icon.pixel(x, y)); };
  for (int y = 0; y < icon.height(); ++y) {
    for (int x = 0; x < icon.width(); ++x) {
      bool edge = x == 0 || y == 0 || x == icon.width() - 1 || y == icon.height() - 1;
      if (edge && taken(x, y)) Fail(path + ": no room for the rim");
      bool beside = taken(x - 1, y) || taken(x + 1, y) || taken(x, y - 1) || taken(x, y + 1);
      if (!taken(x, y) && beside) rimmed.setPixel(x, y, rim.rgb());
    }
  }
  return rimmed;
}

static uint16_t Rgb555(QRgb colour) {
  if (!qAlpha(colour)) return tIconPicture::kClear;
  auto five = [](int part) { return (part * 31 + 127) / 255; };
  int packed = five(qRed(colour)) << 10 | five(qGreen(colour)) << 5 | five(qBlue(colour));
  return packed >= 253 && packed <= 255 ? 252 : packed;
}

int main(int count, char** words) {
  if (count != 3) Fail("usage: make_icons FOLDER OUT");
  struct tDrawn {
    tIconPicture icon;
    QImage image;
  };
  std::map<std::pair<int, int>, tDrawn> drawn;
  for (auto& entry : std::filesystem::recursive_directory_iterator(words[1])) {
    if (entry.path().extension() != ".svg") continue;
    tDrawing drawing(entry.path());
    auto rim = drawing.Said("data-rim", "#101820");
    for (int turn = 0; turn < drawing.turns; ++turn) {
      auto image = WholePixels(drawing.Fine(turn));
      if (rim != "none") image = Rimmed(image, QColor(rim.c_str()), drawing.path);
      tIconPicture icon{};
      icon.set = std::stoi(entry.path().parent_path().filename());
      icon.number = drawing.number + turn;
      icon.width = image.width();
      icon.height = image.height();
      icon.hotX = drawing.hot.x();
      icon.hotY = drawing.hot.y();
      if (!drawn.try_emplace({icon.set, icon.number}, tDrawn{icon, image}).second)
        Fail(drawing.path + ": the number is taken");
    }
  }

  std::vector<uint8_t> data(16);
  auto append = [&](const auto& value) {
    auto bytes = reinterpret_cast<const uint8_t*>(&value);
    data.insert(data.end(), bytes, bytes + sizeof value);
  };
  uint32_t icons = drawn.size(), pixels = 0;
  std::memcpy(data.data(), &icons, sizeof icons);
  for (auto& [key, one] : drawn) {
    one.icon.firstPixel = pixels;
    pixels += one.image.width() * one.image.height();
    append(one.icon);
  }
  for (auto& [key, one] : drawn) {
    for (int y = 0; y < one.image.height(); ++y) {
      for (int x = 0; x < one.image.width(); ++x) append(Rgb555(one.image.pixel(x, y)));
    }
  }
  WriteFile(words[2], data);
}
