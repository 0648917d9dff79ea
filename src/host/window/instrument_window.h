#pragma once

#include <QMainWindow>
#include <QTimer>
#include <map>

#include "host/window/case_view.h"

namespace host {

/** The top-level window in its two modes: cut to the shape of the case, or stretched: a plain
 *  window with a frame and a menu, resizable with the proportions of the case. */
class tInstrumentWindow : public QMainWindow {
  Q_OBJECT

 public:
  tInstrumentWindow(const tWindowSetup& setup, const tSkin& skin, bool stretched);
  void UpdateScreen() { view->UpdateScreen(); }
  bool IsStretched() const { return stretched; }

 protected:
  void keyPressEvent(QKeyEvent* event) override;
  void keyReleaseEvent(QKeyEvent* event) override;
  void changeEvent(QEvent* event) override;
  void closeEvent(QCloseEvent* event) override;
  void resizeEvent(QResizeEvent* event) override;

 private:
  void BuildMenu();
  void ApplyMode();
  void ToggleMode();
  void KeepProportions();
  void CopyScreen();
  void ShowKeyHelp();
  void MoveKey(tDeviceKey key, tKeyMove move);

  const tWindowSetup& setup;
  tCaseView* view;
  bool stretched;
  /** Keys of the PC that are down, with the unit's key that each holds. */
  std::multimap<int, tDeviceKey> held;
  QSize lastSize;
  QTimer proportions;
};

}  // namespace host
