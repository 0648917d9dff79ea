#include "drawing.h"

#include <QFile>
#include <QPainter>
#include <QXmlStreamReader>

#include "tables.h"

tDrawing::tDrawing(const std::filesystem::path& path)
    : path(path), number(std::stoi(path.filename())) {
  QFile file(path.c_str());
  if (!file.open(QFile::ReadOnly)) Fail(this->path + " can't be read");
  auto text = file.readAll();
  QXmlStreamReader reader(text);
  reader.readNextStartElement();
  said = reader.attributes();
  size = QSize(said.value("width").toInt(), said.value("height").toInt());
  if (!picture.load(text) || size.isEmpty()) Fail(this->path + " is no drawing with a size");
  auto place = said.value("data-hot").toString().split(' ');
  hot = place.size() == 2 ? QPoint(place[0].toInt(), place[1].toInt())
                          : QPoint(size.width() / 2, size.height() / 2);
  turns = std::stoi(Said("data-turns", "1"));
}

std::string tDrawing::Said(const char* attribute, const char* otherwise) const {
  return said.hasAttribute(attribute) ? said.value(attribute).toString().toStdString() : otherwise;
}

QImage tDrawing::Fine(int turn) const {
  QImage image(size * kFine, QImage::Format_ARGB32_Premultiplied);
  image.fill(Qt::transparent);
  QPainter painter(&image);
  QPointF middle((hot.x() + 0.5) * kFine, (hot.y() + 0.5) * kFine);
  painter.translate(middle);
  painter.rotate(turn * 22.5);
  painter.translate(-middle);
  picture.render(&painter, QRectF(QPointF(), image.size()));
  return image;
}
