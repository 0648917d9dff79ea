#pragma once

#include <QImage>
#include <QSvgRenderer>
#include <QXmlStreamAttributes>
#include <filesystem>
#include <string>

/** An SVG file named <number>-<name>.svg. Beside width and height, which are pixels of the
 *  instrument's screen, its svg element may say
 *    data-hot="x y"   the pixel that lies on the marked place; the middle when not given
 *    data-turns="n"   that it stands for n pictures, each turned on clockwise about the hot pixel
 *                     by 22.5 degrees; they take the numbers from its own upwards */
class tDrawing {
 public:
  static constexpr int kFine = 8;

  explicit tDrawing(const std::filesystem::path& path);

  /** The picture in kFine times its size, from which the caller makes whole pixels. */
  QImage Fine(int turn) const;

  std::string Said(const char* attribute, const char* otherwise) const;

  const std::string path;
  const int number;
  QSize size;
  QPoint hot;
  int turns;

 private:
  mutable QSvgRenderer picture;
  QXmlStreamAttributes said;
};
