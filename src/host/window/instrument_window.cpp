#include "host/window/instrument_window.h"

#include <QApplication>
#include <QClipboard>
#include <QCloseEvent>
#include <QDialog>
#include <QDialogButtonBox>
#include <QLabel>
#include <QMenuBar>
#include <QScreen>
#include <QVBoxLayout>
#include <QWindow>

#include "host/window/pc_keys.h"

namespace host {
namespace {

constexpr const char* kKeyHelp =
    "ENT\t\tEnter\nEXIT\t\tEsc\nPAGES\t\tF1\nMENU\t\tF2\nWPT\t\tF3\nZOUT\t\t- (Number pad minus)\n"
    "ZIN\t\t+ (Number pad plus)\nPWR\t\tEnd\n\nThe arrow keys control the arrow rocker key.";

constexpr int kRepeatGapMs = 20;

}  // namespace

bool FitsOn(const QScreen& screen, const tSkin& skin) {
  return skin.size.boundedTo(screen.availableSize()) == skin.size;
}

tInstrumentWindow::tInstrumentWindow(const tWindowSetup& setup, const tSkin& skin, bool stretched)
    : setup(setup), view(new tCaseView(setup, skin)), stretched(stretched) {
  setWindowTitle(QString::fromStdString(setup.product) +
                 (stretched ? " Emulator" : " Emulator (Hold down power key to exit)"));
  setCentralWidget(view);
  setFocusPolicy(Qt::StrongFocus);
  BuildMenu();
  connect(view, &tCaseView::doubleClicked, this, &tInstrumentWindow::ToggleMode);
  connect(view, &tCaseView::pressing, this, &tInstrumentWindow::LetGoReleased);
  proportions.setSingleShot(true);
  proportions.setInterval(100);
  connect(&proportions, &QTimer::timeout, this, &tInstrumentWindow::KeepProportions);
  ApplyMode();
}

void tInstrumentWindow::BuildMenu() {
  menuBar()->addMenu("&File")->addAction("E&xit", setup.onClose);
  QAction* copy = menuBar()->addMenu("&Edit")->addAction("&Screen Copy");
  copy->setShortcut(QKeySequence::Copy);
  connect(copy, &QAction::triggered, this, &tInstrumentWindow::CopyScreen);
  addAction(copy);  // so that Ctrl+C works while the menu is hidden
  menuBar()->addMenu("&Help")->addAction("&Keys", [this] { ShowKeyHelp(); });
  for (const QAction* row : menuBar()->actions()) {
    connect(row->menu(), &QMenu::aboutToShow, this, &tInstrumentWindow::LetGoAll);
  }
}

void tInstrumentWindow::ApplyMode() {
  clearMask();  // first: the new frame makes a new window, which would inherit the shape
  setWindowFlag(Qt::FramelessWindowHint, !stretched);
  menuBar()->setVisible(stretched);
  // Behind the case: a frame around it, or the dark that its soft edge fades into.
  view->SetGround(stretched ? 0x404040 : 0x101214);
  if (stretched) {
    setMinimumSize(320, 240);
    setMaximumSize(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX);
    lastSize = {};
    resize(view->Skin().size + QSize(0, menuBar()->sizeHint().height()));
  } else {
    setFixedSize(view->Skin().size);
    setMask(view->Shape());
  }
}

QPoint tInstrumentWindow::Place() const {
  if (!stretched) return geometry().topLeft();  // pos() may still count a frame that has gone
  return isMaximized() ? normalGeometry().topLeft() - frameCorner : pos();
}

void tInstrumentWindow::ToggleMode() {
  if (stretched && !FitsOn(*screen(), view->Skin())) return;
  const QPoint place = Place();
  stretched = !stretched;
  ApplyMode();
  showNormal();
  // The window manager adds the frame: its size is not known yet, or is that of the old one.
  windowHandle()->setFramePosition(place);
}

void tInstrumentWindow::resizeEvent(QResizeEvent*) {
  if (stretched) proportions.start();
}

void tInstrumentWindow::KeepProportions() {
  if (!stretched || isMaximized() || isFullScreen()) return;
  if (!windowHandle()->isExposed()) return proportions.start();  // it may have no frame yet
  frameCorner = geometry().topLeft() - pos();
  const QSize skin = view->Skin().size;
  const int menu = height() - view->height();
  const auto byHeight = [&](int tall) {
    return QSize((tall - menu) * skin.width() / skin.height(), tall);
  };
  const auto byWidth = [&](int wide) {
    return QSize(wide, wide * skin.height() / skin.width() + menu);
  };
  // The side that the user moved wins, the width when it was both.
  lastSize = width() == lastSize.width() ? byHeight(height()) : byWidth(width());
  const QSize room = screen()->availableSize() - (frameGeometry().size() - size());
  if (lastSize.height() > room.height()) lastSize = byHeight(room.height());
  if (lastSize.width() > room.width()) lastSize = byWidth(room.width());
  resize(lastSize);
}

void tInstrumentWindow::MoveKey(tDeviceKey key, tKeyMove move) {
  view->ShowKey(key, move);
  setup.onKey(key, move);
}

void tInstrumentWindow::keyPressEvent(QKeyEvent* event) {
  const auto down = held.find(event->nativeScanCode());
  // Without a release it is down still: another window may have got that.
  if (down != held.end() &&
      down->second.released.value_or(event->timestamp()) == event->timestamp()) {
    down->second.released.reset();
    return;
  }
  if (IsScreenCopy(*event)) return CopyScreen();
  const auto key = DeviceKeyOf(*event);
  if (!key) return QMainWindow::keyPressEvent(event);
  if (event->isAutoRepeat()) return;
  LetGoReleased();
  held[event->nativeScanCode()] = {*key, std::nullopt};
  MoveKey(*key, tKeyMove::Down);
}

void tInstrumentWindow::keyReleaseEvent(QKeyEvent* event) {
  if (event->isAutoRepeat()) return;
  const quint64 moment = event->timestamp();
  held[event->nativeScanCode()].released = moment;
  QTimer::singleShot(kRepeatGapMs, this, [this, moment] {
    LetGo([moment](const tHeldKey& key) { return key.released == moment; });
  });
}

void tInstrumentWindow::LetGoReleased() {
  LetGo([](const tHeldKey& key) { return key.released.has_value(); });
}

void tInstrumentWindow::LetGoAll() {
  LetGo([](const tHeldKey&) { return true; });
}

void tInstrumentWindow::LetGo(const std::function<bool(const tHeldKey&)>& which) {
  for (auto next = held.begin(); next != held.end();) {
    const auto down = next++;
    if (!which(down->second)) continue;
    const auto key = down->second.key;
    held.erase(down);
    if (key) MoveKey(*key, tKeyMove::Up);
  }
}

void tInstrumentWindow::changeEvent(QEvent* event) {
  QMainWindow::changeEvent(event);
  if (event->type() != QEvent::ActivationChange || isActiveWindow()) return;
  LetGoAll();
  view->LetGoMouse();
}

void tInstrumentWindow::closeEvent(QCloseEvent* event) {
  event->ignore();
  setup.onClose();
}

void tInstrumentWindow::CopyScreen() { QApplication::clipboard()->setImage(view->Screen()); }

void tInstrumentWindow::ShowKeyHelp() {
  auto* dialog = new QDialog(this);
  dialog->setAttribute(Qt::WA_DeleteOnClose);
  dialog->setWindowTitle("Key Help");
  auto* layout = new QVBoxLayout(dialog);
  layout->addWidget(new QLabel(kKeyHelp));
  auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok);
  connect(buttons, &QDialogButtonBox::accepted, dialog, &QDialog::accept);
  layout->addWidget(buttons);
  dialog->open();
}

}  // namespace host
