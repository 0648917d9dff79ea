#pragma once

#include <QMainWindow>
#include <QTimer>
#include <map>
#include <optional>

#include "host/window/case_view.h"

namespace host {

/** Whether the whole case can be seen there. */
bool FitsOn(const QScreen& screen, const tSkin& skin);

/** The top-level window in its two modes: cut to the shape of the case, or stretched: a plain
 *  window with a frame and a menu, resizable with the proportions of the case. */
class tInstrumentWindow : public QMainWindow {
  Q_OBJECT

 public:
  tInstrumentWindow(const tWindowSetup& setup, const tSkin& skin, bool stretched);
  void UpdateScreen() { view->UpdateScreen(); }
  bool IsStretched() const { return stretched; }
  /** Its corner on the desktop, also while it is maximised: where it will be afterwards. */
  QPoint Place() const;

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
  void ShowKeyHelp();
  void CopyScreen();
  void MoveKey(tDeviceKey key, tKeyMove move);

  const tWindowSetup& setup;
  tCaseView* view;
  bool stretched;
  /** A key of the PC that is down. */
  struct tHeldKey {
    /** None when it went down before the window had the keyboard: then it means nothing here. */
    std::optional<tDeviceKey> key;
    /** When it was let go, if it was: X servers repeat a held key as a release and a press of the
     *  same moment, so the release counts only when no press follows at once. */
    std::optional<quint64> released;
  };
  /** By the physical key, since Shift and NumLock may give its release another name than its press. */
  std::map<quint32, tHeldKey> held;
  void LetGo(const std::function<bool(const tHeldKey&)>& which);
  /** The next press of any key, on the keyboard or with the mouse, ends the wait for a repeat, so
   *  that the unit gets every key's release before it. */
  void LetGoReleased();
  /** Another window or a menu will get the release of the keys that are still down. */
  void LetGoAll();
  QSize lastSize;
  /** Of the frame while it is not maximised: some desktops then leave its sides out. */
  QPoint frameCorner;
  QTimer proportions;
};

}  // namespace host
