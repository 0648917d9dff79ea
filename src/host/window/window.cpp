#include "host/window/window.h"

#include <QApplication>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingCall>
#include <QIcon>
#include <QMessageBox>
#include <QScreen>
#include <QTimer>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <mutex>

#include "host/window/instrument_window.h"
#include "host/window/window_place.h"

namespace host {
namespace {

constexpr int kNarrowDesktop = 800;
constexpr int kAboardCheckMs = 5000;
/** Of a plain window beside the case: frame and menu. */
constexpr QSize kFrameRoom{20, 70};

std::mutex openLock;
tInstrumentWindow* open = nullptr;
std::atomic<bool> isOver = false;
std::atomic<bool> repaintAsked = false;

/** False when the unit is off already. */
bool SetOpenWindow(tInstrumentWindow* window) {
  std::lock_guard hold(openLock);
  open = window;
  return !isOver;
}

/** Wayland lets no window have a shape or choose its place; the X server that it brings along does. */
void PreferX() {
  if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "xcb;wayland");
}

/** Qt has the whole program read letters and numbers as the PC's language does. To a Turkish one
 *  "[Serial Ports]" is another word than "[SERIAL PORTS]". */
void ReadFilesAlikeOnEveryPc() { qputenv("LC_ALL", "C"); }

/** Of each screen; the primary one comes first. */
std::vector<QRect> WorkAreas() {
  std::vector<QRect> areas;
  for (const QScreen* screen : QGuiApplication::screens()) {
    areas.push_back(screen->availableGeometry());
  }
  return areas;
}

/** At anchor nobody touches a key, and with the PC all alarms would fall asleep. Some desktops let only
 *  logind keep them awake. Both take it back when the program ends. */
void KeepAwake(const std::string& product) {
  const QString who = QString::fromStdString(product), why = "It watches over a boat";
  const QString desktop = "org.freedesktop.ScreenSaver", logind = "org.freedesktop.login1";
  QDBusMessage call =
      QDBusMessage::createMethodCall(desktop, "/org/freedesktop/ScreenSaver", desktop, "Inhibit");
  QDBusConnection::sessionBus().send(call << who << why);

  call = QDBusMessage::createMethodCall(logind, "/org/freedesktop/login1", logind + ".Manager",
                                        "Inhibit");
  call << "idle:sleep" << who << why << "block";
  // It holds for as long as the file in the answer is open.
  static const QDBusPendingCall answer = QDBusConnection::systemBus().asyncCall(call);
}

}  // namespace

int RunWindow(int& argc, char** argv, const tWindowSetup& setup) {
  PreferX();
  ReadFilesAlikeOnEveryPc();
  QApplication application(argc, argv);
  application.setWindowIcon(QIcon(":/skins/icon.png"));
  application.setQuitOnLastWindowClosed(false);

  const bool narrow = application.primaryScreen()->geometry().width() <= kNarrowDesktop;
  const tSkin& skin = narrow ? kSmallSkin : kLargeSkin;
  const QSize desktop = application.primaryScreen()->availableSize();
  const bool fits = FitsOn(*application.primaryScreen(), skin);
  const bool stretched = narrow || !fits || setup.product.find("Stretch") != setup.product.npos;
  tInstrumentWindow window(setup, skin, stretched);
  if (!fits) window.resize(skin.size.scaled(desktop - kFrameRoom, Qt::KeepAspectRatio));
  const QSize taken = fits ? window.size() : window.size() + kFrameRoom;
  // The place may be from a larger desktop.
  window.move(PlaceWindow(SavedPlace(setup.iniFile), taken, WorkAreas(),
                          fits ? tSeen::InPart : tSeen::Whole));
  window.show();
  const bool isOn = SetOpenWindow(&window);

  QTimer aboardCheck;
  QObject::connect(&aboardCheck, &QTimer::timeout, [&] {
    if (!setup.isAboard()) return;
    aboardCheck.stop();
    KeepAwake(setup.product);
  });
  aboardCheck.start(kAboardCheckMs);

  QMessageBox warning(QMessageBox::Warning, QString::fromStdString(setup.product),
                      QString::fromStdString(setup.warning), QMessageBox::Ok, &window);
  if (!setup.warning.empty()) {
    std::fprintf(stderr, "%s\n", setup.warning.c_str());
    warning.show();
  }

  // Without a desktop, as after logging out, Qt ends the program. The unit goes off in order first.
  static std::function<void()> onExit;
  onExit = [&] {
    SetOpenWindow(nullptr);
    setup.onClose();
    isOver.wait(false);
    SavePlace(setup.iniFile, window.Place());
    std::_Exit(EXIT_SUCCESS);
  };
  std::atexit([] { onExit(); });
  const int exitCode = isOn ? application.exec() : EXIT_SUCCESS;
  onExit = [] {};

  SetOpenWindow(nullptr);
  SavePlace(setup.iniFile, window.Place());
  return exitCode;
}

void EndWindow() {
  std::lock_guard hold(openLock);
  isOver = true;
  isOver.notify_all();
  if (open)
    QMetaObject::invokeMethod(
        open, [] { QApplication::exit(); }, Qt::QueuedConnection);
}

int RefuseToStart(int& argc, char** argv, const std::string& reason) {
  std::fprintf(stderr, "%s\n", reason.c_str());
  PreferX();
  QApplication application(argc, argv);
  const bool isSeen = QGuiApplication::platformName() != "offscreen";
  if (isSeen) QMessageBox::information(nullptr, {}, QString::fromStdString(reason));
  return EXIT_FAILURE;
}

void RepaintScreen() {
  if (repaintAsked.exchange(true)) return;
  std::lock_guard hold(openLock);
  if (!open) {
    repaintAsked = false;
    return;
  }
  QMetaObject::invokeMethod(
      open,
      [window = open] {
        repaintAsked = false;
        window->UpdateScreen();
      },
      Qt::QueuedConnection);
}

}  // namespace host
