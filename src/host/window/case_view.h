#pragma once

#include <QPixmap>
#include <QWidget>
#include <set>

#include "host/window/skin.h"
#include "host/window/window.h"

namespace host {

/** The case with its screen, at any size. Its keys answer the mouse; everywhere else the mouse
 *  drags the window, and a double-click asks for the other kind of window. */
class tCaseView : public QWidget {
  Q_OBJECT

 public:
  tCaseView(const tWindowSetup& setup, const tSkin& skin);

  const tSkin& Skin() const { return skin; }
  /** The outline of the case. */
  QRegion Shape() const;
  /** Around the case. */
  void SetGround(QColor colour) { ground = colour; }
  /** Shows a key down or up. */
  void ShowKey(tDeviceKey key, tKeyMove move);
  /** The key that the mouse holds goes up: its release may never come. */
  void LetGoMouse();
  /** What the unit's screen shows. */
  QImage Screen() const;
  /** The frame may have changed. */
  void UpdateScreen();
  QSize sizeHint() const override { return skin.size; }

 signals:
  void doubleClicked();
  /** The mouse is about to press a key of the case. */
  void pressing();

 protected:
  void paintEvent(QPaintEvent* event) override;
  void mousePressEvent(QMouseEvent* event) override;
  void mouseMoveEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;
  void mouseDoubleClickEvent(QMouseEvent* event) override;

 private:
  QTransform ToView() const;
  QRect InView(const QRect& place) const;
  void PaintCase(QPainter& painter);
  void PaintScreen(QPainter& painter);
  QPoint InSkin(QPointF point) const;
  void Letter(QPainter& painter, const QRect& place, const std::string& text, double tracking);

  const tWindowSetup& setup;
  const tSkin& skin;
  QColor ground;
  QPixmap free;
  QPixmap pressed;
  std::multiset<tDeviceKey> down;
  const tSkinKey* mouseKey = nullptr;
  QPoint dragStart;
  bool dragging = false;
};

}  // namespace host
