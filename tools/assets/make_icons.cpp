// make_icons FOLDER OUT: draws the icons of FOLDER/<set>-<name>/<number>-<name>.svg, as
// icon_picture.h lays them out. Beside width and height in pixels, an icon's svg element may say
//   data-hot="x y"        the pixel that marks the place; the middle when not given
//   data-rim="#rrggbb"    the colour of the line round the icon, or "none"; dark when not given
#include <QFile>
#include <QImage>
#include <QPainter>
#include <QSvgRenderer>
#include <QXmlStreamReader>
#include <algorithm>
#include <cstring>
#include <filesystem>
#include <map>

#include "graphics/assets/icon_picture.h"
#include "tables.h"

/** The icon in its true size. A pixel is taken when the drawing covers half of it, and then it is
 *  whole: the screen knows no half-clear icon pixels. */
static QImage Draw(QSvgRenderer& drawing, QSize size) {
  constexpr int kFine = 8;
  QImage fine(size * kFine, QImage::Format_ARGB32_Premultiplied);
  fine.fill(Qt::transparent);
  QPainter painter(&fine);
  drawing.render(&painter);
  painter.end();
  QImage icon(size, QImage::Format_ARGB32);
  for (int y = 0; y < size.height(); ++y) {
    for (int x = 0; x < size.width(); ++x) {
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
    auto& path = entry.path();
    if (path.extension() != ".svg") continue;
    QFile file(path.c_str());
    if (!file.open(QFile::ReadOnly)) Fail(path.string() + " can't be read");
    auto text = file.readAll();
    QXmlStreamReader reader(text);
    reader.readNextStartElement();
    auto said = reader.attributes();
    QSvgRenderer drawing(text);
    QSize size(said.value("width").toInt(), said.value("height").toInt());
    if (!drawing.isValid() || size.isEmpty()) Fail(path.string() + " is no drawing with a size");

    auto image = Draw(drawing, size);
    auto rim = said.hasAttribute("data-rim") ? said.value("data-rim").toString() : "#101820";
    if (rim != "none") image = Rimmed(image, QColor(rim), path);
    auto hot = said.value("data-hot").toString().split(' ');
    tIconPicture icon{};
    icon.set = std::stoi(path.parent_path().filename());
    icon.number = std::stoi(path.filename());
    icon.width = size.width();
    icon.height = size.height();
    icon.hotX = hot.size() == 2 ? hot[0].toInt() : size.width() / 2;
    icon.hotY = hot.size() == 2 ? hot[1].toInt() : size.height() / 2;
    if (!drawn.try_emplace({icon.set, icon.number}, tDrawn{icon, image}).second)
      Fail(path.string() + ": the number is taken");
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
