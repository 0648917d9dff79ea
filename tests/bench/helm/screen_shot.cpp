#include "bench/helm/screen_shot.h"

#include <QImage>

#include "bench/helm/helm.h"
#include "kernel/host/frame_buffer.h"

void SaveScreen(const std::string& file, const tRect& part) {
  const tFrame frame = ShownFrame();
  const QImage image(reinterpret_cast<const uchar*>(frame.data()), kScreenWidth, kScreenHeight,
                     kScreenWidth * static_cast<qsizetype>(sizeof frame[0]), QImage::Format_RGB555);
  const QRect wanted = image.rect() & QRect(part.left, part.top, part.Width(), part.Height());
  if (!image.copy(wanted).save(QString::fromStdString(file)))
    throw tScriptError("cannot write " + file);
}
