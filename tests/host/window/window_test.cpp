#include <gtest/gtest.h>

#include <QAction>
#include <QApplication>
#include <QClipboard>
#include <QEventLoop>
#include <QKeyEvent>
#include <QMenu>
#include <QMouseEvent>
#include <QScreen>
#include <QTimer>
#include <QWindow>

#include "host/window/instrument_window.h"
#include "host/window/window_place.h"

namespace host {
namespace {

class Window : public testing::Test {
 protected:
  tWindowSetup setup{.product = "Mareva-8S",
                     .brand = "VELMARIX",
                     .iniFile = "",
                     .frame = [] { return std::vector<std::uint16_t>(800 * 600, 0x7C00); },
                     .light = [this] { return light; },
                     .onKey =
                         [this](tDeviceKey key, tKeyMove move) {
                           moves += (move == tKeyMove::Down ? " +" : " -") +
                                    std::to_string(static_cast<int>(key));
                         },
                     .onClose = [this] { moves += " close"; }};
  std::string moves;
  double light = 1;
  quint64 moment = 1000;
  tInstrumentWindow window;

  explicit Window(const tSkin& skin = kLargeSkin) : window(setup, skin, false) {}

  void SetUp() override {
    window.show();
    window.activateWindow();
    QApplication::processEvents();
  }
  /** Each key has a place of its own on the keyboard, unless a test says which. */
  void Key(QEvent::Type type, int key, Qt::KeyboardModifiers modifiers = {}, int place = 0) {
    QKeyEvent event(type, key, modifiers, place ? place : key, 0, 0);
    event.setTimestamp(moment);
    QApplication::sendEvent(&window, &event);
  }
  /** Long enough for a release to count, however busy the PC is: timers end in their order. */
  static void Rest() {
    QEventLoop loop;
    QTimer::singleShot(60, Qt::PreciseTimer, &loop, &QEventLoop::quit);
    loop.exec();
  }
  void Mouse(QEvent::Type type, QPoint at) {
    const auto buttons = type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton;
    QMouseEvent event(type, at, window.mapToGlobal(at), Qt::LeftButton, buttons, {});
    QApplication::sendEvent(window.centralWidget(), &event);
  }
};

TEST_F(Window, OnePressIsOneDownAndOneUpHoweverLongItRepeats) {
  Key(QEvent::KeyPress, Qt::Key_F1);
  for (int i = 0; i < 3; ++i) {
    moment += 30;
    Key(QEvent::KeyRelease, Qt::Key_F1);
    Key(QEvent::KeyPress, Qt::Key_F1);
  }
  EXPECT_EQ(moves, " +8");
  moment += 5;
  Key(QEvent::KeyRelease, Qt::Key_F1);
  moment += 5;
  Key(QEvent::KeyPress, Qt::Key_F1);
  EXPECT_EQ(moves, " +8 -8 +8");
  Key(QEvent::KeyRelease, Qt::Key_F1);
  Rest();
  EXPECT_EQ(moves, " +8 -8 +8 -8");
}

TEST_F(Window, AKeyWhoseReleaseWentToAMenuGoesUpWithItsNextOne) {
  for (int i = 0; i < 2; ++i) {
    Key(QEvent::KeyPress, Qt::Key_F1);
    moment += 500;
  }
  Key(QEvent::KeyRelease, Qt::Key_F1);
  Rest();
  EXPECT_EQ(moves, " +8 -8");
}

TEST_F(Window, TwoPcKeysOfOneKeyEachCount) {
  Key(QEvent::KeyPress, Qt::Key_A);
  Key(QEvent::KeyPress, Qt::Key_Minus, Qt::KeypadModifier);
  Key(QEvent::KeyRelease, Qt::Key_A);
  Key(QEvent::KeyRelease, Qt::Key_Minus, Qt::KeypadModifier);
  Rest();
  EXPECT_EQ(moves, " +9 +9 -9 -9");
  Key(QEvent::KeyPress, Qt::Key_Minus);
  Key(QEvent::KeyPress, Qt::Key_Delete);
  EXPECT_EQ(moves, " +9 +9 -9 -9");
}

TEST_F(Window, AKeyGoesUpUnderWhateverNameItIsLetGo) {
  constexpr int kNumberPad1 = 87;
  Key(QEvent::KeyPress, Qt::Key_End, Qt::KeypadModifier, kNumberPad1);
  Key(QEvent::KeyRelease, Qt::Key_1, Qt::KeypadModifier, kNumberPad1);
  Rest();
  EXPECT_EQ(moves, " +11 -11");
}

TEST_F(Window, AKeyThatWasDownBeforeMeansNothing) {
  for (int i = 0; i < 3; ++i) {
    moment += 30;
    Key(QEvent::KeyRelease, Qt::Key_End);
    Key(QEvent::KeyPress, Qt::Key_End);
  }
  Key(QEvent::KeyRelease, Qt::Key_End);
  Rest();
  EXPECT_EQ(moves, "");
  Key(QEvent::KeyPress, Qt::Key_End);
  EXPECT_EQ(moves, " +11");
}

TEST_F(Window, KeysGoUpWhenAMenuTakesTheKeyboard) {
  Key(QEvent::KeyPress, Qt::Key_Left);
  auto* menu = window.findChild<QMenu*>();
  menu->popup({});
  menu->close();
  EXPECT_EQ(moves, " +2 -2");
}

TEST_F(Window, LettersCountByTheirPlaceOnARussianKeyboard) {
  Key(QEvent::KeyPress, 0x42F, {}, 52);
  Key(QEvent::KeyPress, 0x424, {}, 38);
  EXPECT_EQ(moves, " +10 +9");
  QApplication::clipboard()->clear();
  Key(QEvent::KeyPress, 0x421, Qt::ControlModifier, 54);
  EXPECT_FALSE(QApplication::clipboard()->image().isNull());
  Key(QEvent::KeyPress, Qt::Key_Y, {}, 52);
  EXPECT_EQ(moves, " +10 +9");
}

TEST_F(Window, KeysGoUpWhenTheWindowLosesTheKeyboard) {
  Key(QEvent::KeyPress, Qt::Key_End);
  Mouse(QEvent::MouseButtonPress, {1030, 340});
  QWidget other;
  other.show();
  other.activateWindow();
  QApplication::processEvents();
  EXPECT_EQ(moves, " +11 +4 -11 -4");
  Key(QEvent::KeyRelease, Qt::Key_End);
  Mouse(QEvent::MouseButtonRelease, {1030, 340});
  EXPECT_EQ(moves, " +11 +4 -11 -4");
}

TEST_F(Window, MouseHoldsAKeyUntilItLeavesIt) {
  Mouse(QEvent::MouseButtonPress, {1030, 340});
  Mouse(QEvent::MouseMove, {1060, 350});
  EXPECT_EQ(moves, " +4");
  Mouse(QEvent::MouseMove, {1060, 380});
  Mouse(QEvent::MouseButtonRelease, {1060, 380});
  EXPECT_EQ(moves, " +4 -4");
}

TEST_F(Window, AReleasedKeyGoesUpBeforeTheMousePressesTheNext) {
  Key(QEvent::KeyPress, Qt::Key_F1);
  Key(QEvent::KeyRelease, Qt::Key_F1);
  Mouse(QEvent::MouseButtonPress, {1030, 340});
  EXPECT_EQ(moves, " +8 -8 +4");
}

class WindowOfSmallCase : public Window {
 protected:
  WindowOfSmallCase() : Window(kSmallSkin) {}
};

TEST_F(WindowOfSmallCase, DoubleClickChangesTheKindOfWindow) {
  Mouse(QEvent::MouseButtonDblClick, {400, 300});
  EXPECT_TRUE(window.IsStretched());
  EXPECT_TRUE(window.windowHandle()->mask().isEmpty());
  Mouse(QEvent::MouseButtonDblClick, {400, 300});
  EXPECT_FALSE(window.IsStretched());
  EXPECT_EQ(window.size(), kSmallSkin.size);
  EXPECT_FALSE(window.windowHandle()->mask().isEmpty());
}

TEST_F(Window, StaysPlainWhereItsCaseWouldNotFit) {
  Mouse(QEvent::MouseButtonDblClick, {1030, 340});  // on a key
  EXPECT_FALSE(window.IsStretched());
  for (int i = 0; i < 2; ++i) {
    Mouse(QEvent::MouseButtonDblClick, {400, 300});
    EXPECT_TRUE(window.IsStretched());
  }
}

TEST_F(Window, FitsTheDesktopWhenItIsPlain) {
  const int desktop = window.screen()->availableGeometry().height();
  ASSERT_GT(window.height(), desktop);
  Mouse(QEvent::MouseButtonDblClick, {400, 300});
  for (int i = 0; i < 20 && window.height() > desktop; ++i) Rest();
  EXPECT_LE(window.height(), desktop);
  EXPECT_NEAR(window.centralWidget()->width() * 864, window.centralWidget()->height() * 1199, 1199);
}

TEST_F(Window, CopiesTheScreenForOtherPrograms) {
  for (QAction* action : window.actions()) {
    if (action->shortcut() == QKeySequence("Ctrl+C")) action->trigger();
  }
  const QImage copy = QApplication::clipboard()->image();
  EXPECT_EQ(copy.size(), QSize(800, 600));
  EXPECT_EQ(copy.pixelColor(799, 599), QColor(255, 0, 0));
}

TEST_F(Window, TheScreenIsAsBrightAsItsLamp) {
  light = 0.4;
  const QImage desktop = window.grab().toImage();
  EXPECT_EQ(desktop.pixelColor(112, 133), QColor(102, 0, 0));
  EXPECT_EQ(desktop.pixelColor(911, 732), QColor(102, 0, 0));
  EXPECT_NE(desktop.pixelColor(912, 733), QColor(102, 0, 0));
}

TEST_F(Window, CloseBoxOnlyAsks) {
  EXPECT_FALSE(window.close());
  EXPECT_TRUE(window.isVisible());
  EXPECT_EQ(moves, " close");
}

TEST(WindowPlace, IsKeptWhileEnoughIsSeen) {
  const QRect screens[] = {{0, 30, 1920, 1050}, {1920, 0, 1920, 1080}};
  const QPoint middle((1920 - 1199) / 2, 30 + (1050 - 864) / 2);
  struct {
    std::optional<QPoint> saved;
    QPoint place;
    tSeen least = tSeen::InPart;
  } const cases[] = {{std::nullopt, middle},
                     {QPoint(100, 80), QPoint(100, 80)},
                     {QPoint(-1100, 80), QPoint(-1100, 80)},
                     {QPoint(2000, 80), QPoint(2000, 80)},
                     {QPoint(2000, 80), QPoint(2000, 80), tSeen::Whole},
                     {QPoint(800, 80), middle, tSeen::Whole},
                     {QPoint(3900, 80), middle},
                     {QPoint(100, -900), middle}};
  for (auto& c : cases) EXPECT_EQ(PlaceWindow(c.saved, kLargeSkin.size, screens, c.least), c.place);
}

}  // namespace
}  // namespace host

int main(int argc, char** argv) {
  QApplication application(argc, argv);
  testing::InitGoogleTest(&argc, argv);
  return RUN_ALL_TESTS();
}
