#include "host/window/case_view.h"

#include <QApplication>
#include <QBitmap>
#include <QMouseEvent>
#include <QPaintEvent>
#include <QPainter>
#include <QWindow>
#include <algorithm>
#include <cmath>

#include "host/window/screen_picture.h"

namespace host {
namespace {

QPixmap LoadPicture(const tSkin& skin, const char* state) {
  return QPixmap(QString(":/skins/%1-%2.png").arg(skin.name, state));
}

}  // namespace

tCaseView::tCaseView(const tWindowSetup& setup, const tSkin& skin)
    : setup(setup),
      skin(skin),
      free(LoadPicture(skin, "free")),
      pressed(LoadPicture(skin, "pressed")) {
  setAttribute(Qt::WA_OpaquePaintEvent);
  QPainter painter(&free);
  Letter(painter, skin.brandLabel, setup.brand, 4);
  Letter(painter, skin.productLabel, setup.product, 1);
}

void tCaseView::Letter(QPainter& painter, const QRect& place, const std::string& text,
                       double tracking) {
  QFont font("B612");
  font.setBold(true);
  font.setLetterSpacing(QFont::AbsoluteSpacing, tracking);
  const QString shown = QString::fromStdString(text);
  int pixels = std::min(place.height() / 2, 20);
  do {
    font.setPixelSize(pixels);
  } while (QFontMetrics(font).horizontalAdvance(shown) > place.width() - 8 && --pixels > 6);
  painter.setFont(font);
  painter.setPen(QColor(0, 0, 0, 160));
  painter.drawText(place.translated(0, -1), Qt::AlignCenter, shown);
  painter.setPen(QColor(0xC6, 0xCE, 0xD4));
  painter.drawText(place, Qt::AlignCenter, shown);
}

QRegion tCaseView::Shape() const { return QRegion(free.mask()); }

void tCaseView::ShowKey(tDeviceKey key, tKeyMove move) {
  if (move == tKeyMove::Down) {
    down.insert(key);
  } else if (const auto held = down.find(key); held != down.end()) {
    down.erase(held);
  }
  const auto shown = std::ranges::find(skin.keys, key, &tSkinKey::key);
  if (shown != skin.keys.end()) update(InView(shown->place));
}

QImage tCaseView::Screen() const {
  const auto frame = setup.frame();
  const QImage image(reinterpret_cast<const uchar*>(frame.data()), kFrameSize.width(),
                     kFrameSize.height(), 2 * kFrameSize.width(), QImage::Format_RGB555);
  return image.copy();  // the frame ends here
}

void tCaseView::UpdateScreen() { update(InView(skin.screen)); }

QTransform tCaseView::ToView() const {
  const double scale =
      std::min(width() / double(skin.size.width()), height() / double(skin.size.height()));
  return QTransform::fromTranslate((width() - scale * skin.size.width()) / 2,
                                   (height() - scale * skin.size.height()) / 2)
      .scale(scale, scale);
}

QRect tCaseView::InView(const QRect& place) const {
  return ToView().mapRect(QRectF(place)).toAlignedRect();
}

QPoint tCaseView::InSkin(QPointF point) const { return ToView().inverted().map(point).toPoint(); }

void tCaseView::paintEvent(QPaintEvent* event) {
  QPainter painter(this);
  painter.setRenderHint(QPainter::SmoothPixmapTransform);
  const QRect screen = InView(skin.screen);
  if (!screen.contains(event->rect())) {
    painter.fillRect(event->rect(), ground);
    PaintCase(painter);
  }
  if (event->region().intersects(screen)) PaintScreen(painter);
}

void tCaseView::PaintCase(QPainter& painter) {
  painter.setTransform(ToView());
  painter.drawPixmap(0, 0, free);
  for (auto& key : skin.keys) {
    if (down.contains(key.key)) painter.drawPixmap(key.place, pressed, key.place);
  }
}

void tCaseView::PaintScreen(QPainter& painter) {
  const double toPc = devicePixelRatioF();
  const double pcPixels = ToView().m11() * toPc * skin.screen.width() / kFrameSize.width();
  const int block = static_cast<int>(std::lround(pcPixels));
  const bool isWhole = block > 0 && std::abs(pcPixels - block) * kFrameSize.width() < 0.5;
  const QImage picture = ScreenPicture(setup.frame(), isWhole ? block : 1, setup.light());
  if (isWhole) {
    // In the PC's own pixels, so that Qt neither stretches nor smooths it.
    painter.setTransform(QTransform::fromScale(1 / toPc, 1 / toPc));
    painter.drawImage((ToView().map(QPointF(skin.screen.topLeft())) * toPc).toPoint(), picture);
  } else {
    painter.setTransform(ToView());
    painter.drawImage(skin.screen, picture);
  }
}

void tCaseView::mousePressEvent(QMouseEvent* event) {
  if (event->button() != Qt::LeftButton) return;
  mouseKey = skin.KeyAt(InSkin(event->position()));
  dragging = !mouseKey;
  dragStart = event->position().toPoint();
  if (!mouseKey) return;
  emit pressing();
  ShowKey(mouseKey->key, tKeyMove::Down);
  setup.onKey(mouseKey->key, tKeyMove::Down);
}

void tCaseView::mouseMoveEvent(QMouseEvent* event) {
  if (mouseKey && !mouseKey->place.contains(InSkin(event->position()))) LetGoMouse();
  if (!dragging) return;
  const QPoint way = event->position().toPoint() - dragStart;
  if (way.manhattanLength() < QApplication::startDragDistance()) return;
  // The window manager drags best; where there is none the window follows by itself.
  if (window()->windowHandle()->startSystemMove()) {
    dragging = false;
  } else {
    window()->move(window()->pos() + way);
  }
}

void tCaseView::mouseReleaseEvent(QMouseEvent* event) {
  if (event->button() != Qt::LeftButton) return;
  dragging = false;
  LetGoMouse();
}

void tCaseView::mouseDoubleClickEvent(QMouseEvent* event) {
  if (skin.KeyAt(InSkin(event->position()))) {
    mousePressEvent(event);
  } else if (event->button() == Qt::LeftButton) {
    emit doubleClicked();
  }
}

void tCaseView::LetGoMouse() {
  if (!mouseKey) return;
  const tDeviceKey key = mouseKey->key;
  mouseKey = nullptr;
  ShowKey(key, tKeyMove::Up);
  setup.onKey(key, tKeyMove::Up);
}

}  // namespace host
