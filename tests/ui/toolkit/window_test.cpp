#include <gtest/gtest.h>

#include "bench/window_bench.h"
#include "graphics/display.h"
#include "ui/toolkit/level_bar.h"
#include "ui/toolkit/list_box.h"
#include "ui/toolkit/message_box.h"
#include "ui/toolkit/push_button.h"
#include "ui/toolkit/slider.h"
#include "ui/toolkit/tabbed_page.h"
#include "userdata/window_key.h"

namespace {

using enum tControlKind;

/** Four buttons in a square, one below, and a log of the window's life. */
class tSquare : public tWindow {
 public:
  explicit tSquare(const tWindowOrder& order) : tWindow(order, tSize{400, 300}) {
    events = {kVolumesEvent, kVolumesEvent, kUserDataEvent};
  }
  ~tSquare() override { life += "destroyed "; }

  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {
        {PushButton, 3, {200, 80, 180, 33}, "Bottom right"},
        {PushButton, 0, {10, 30, 180, 33}, "Top left"},
        {PushButton, 1, {200, 30, 180, 33}, "Top right"},
        {PushButton, 2, {10, 80, 180, 33}, "Bottom left"},
        // Leads through its table entry to 1, not to what is nearest.
        {PushButton, 4, {10, 200, 180, 33}, "Below", "", {1, 4, 4, 4}},
        {Title, 5, {}, "Square"},
    };
    CreateControls(kControls);
    life += "controls ";
  }
  void Open() override { life += "open "; }
  void OnDataChanged() override { life += "data "; }
  void TakeEntries() override { life += "taken "; }
  void OnHide() override { life += "hidden "; }
  void OnTimer(int event) override { life += "event" + std::to_string(event) + " "; }
  void OnMessageBoxResult(int answer) override { life += "answer" + std::to_string(answer) + " "; }

  using tWindow::Show;
  using tWindow::StartTimer;
  static inline std::string life;
  static std::string Life() { return std::exchange(life, ""); }
};

class Windows : public testing::Test {
 protected:
  void SetUp() override { tSquare::life.clear(); }
  tWindowBench bench;
};

TEST_F(Windows, LifeGoesInOrder) {
  tSquare& window = bench.Open<tSquare>({kDialogWindow, 1});
  EXPECT_EQ(tSquare::Life(), "controls open data ");
  bench.PostEvent(kVolumesEvent);
  bench.PostEvent(kHeartbeatEvent);
  EXPECT_EQ(tSquare::Life(), "event37 ") << "listed twice, told once";
  window.SendCode(kDataChanged);
  EXPECT_EQ(tSquare::Life(), "data ");

  const tRef<tWindow> held(&window);
  window.Close();
  window.Close();
  bench.Press("EXIT");
  EXPECT_EQ(bench.Windows(), 0);
  EXPECT_EQ(tSquare::Life(), "taken hidden ");
  bench.PostEvent(kVolumesEvent);
  held->SendCode(kDataChanged);
  EXPECT_FALSE(held->DeliverEvent(kVolumesEvent));
  EXPECT_EQ(tSquare::Life(), "") << "one that has ended hears nothing";
}

TEST_F(Windows, TheLastReferenceEndsTheObject) {
  bench.Open<tSquare>({kDialogWindow, 1});
  bench.Press("EXIT");
  EXPECT_TRUE(tSquare::Life().ends_with("hidden destroyed "));
}

TEST_F(Windows, OneWhoseControlsFindNoRoomNeverOpens) {
  for (const auto kind : {kDialogWindow, kPageWindow}) {
    const auto window = MakeRef<tSquare>(bench.Order({kind, 1}));
    const tWindowHandle handle = tWindowManager::Register(window);
    bench.OpenPopup(handle);
    std::vector<tRefArray<char>> ballast;
    tRefArray<char> room(2 * sizeof(tPushButton));
    for (int size = 1 << 20; size > 0; size /= 2) {
      while (tRefArray<char> block{size}) ballast.push_back(block);
    }
    room = {};
    bench.Wait(1);
    EXPECT_EQ(bench.Windows(), 0);
    window->SendCode(kDataChanged);
    window->SendCode(kShowInFront);
    window->SendCode(KeyUp(kPagesKey));
    EXPECT_EQ(bench.wanted.size(), kind == kPageWindow ? 1u : 0u) << "a page can still be left";
    EXPECT_EQ(tSquare::Life(), kind == kPageWindow ? "destroyed " : "") << "but for the one before";
  }
}

#ifndef NDEBUG
TEST_F(Windows, AControlIsNotTakenForAnotherKind) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  tSquare& window = bench.Open<tSquare>({kDialogWindow, 1});
  EXPECT_DEATH(window.Control<tSlider>(0), "another kind");
}
#endif

TEST_F(Windows, WhatLiesOnTopStandsOutInEveryScheme) {
  const tRect place = bench.Open<tSquare>({kDialogWindow, 1}).Place();
  const auto ground = [&](int code) {
    bench.Draw(code);
    return bench.Picture().Row(place.bottom - 10)[place.right - 10];
  };
  for (const tDisplayMode mode : {kUserMode, kNightMode, kHighContrastMode, kDayMode}) {
    tDisplay::SetMode(mode);
    EXPECT_NE(ground(kShowInFront), ground(kShowUnderPopup)) << mode;
  }
}

TEST_F(Windows, ANoticeCanBeReadWhereOnlyThePageIsSeenBehindIt) {
  const tScreenOptions before = tGraphics::GetScreenOptions();
  tScreenOptions clear = before;
  clear.transparency = 64;
  tGraphics::SetScreenOptions(clear);
  const tRect place =
      bench.Open(MakeRef<tMessageBox>(bench.Order({kDialogWindow, 3}), tNotice{.text = "Adrift"}))
          .Place()
          .Shrunk(4);
  bench.Draw();
  int rims = 0;
  for (int y = place.top; y <= place.bottom; ++y) {
    const tPixel* row = bench.Picture().Row(y);
    rims += std::count(row + place.left, row + place.right, tDisplay::LogicalPixel(kColourWindow));
  }
  EXPECT_GT(rims, 0);
  tGraphics::SetScreenOptions(before);
}

TEST_F(Windows, FocusMovesOverWhatCannotHaveIt) {
  tSquare& window = bench.Open<tSquare>({kDialogWindow, 1});
  const struct {
    const char* keys;
    int focus;
  } ways[] = {
      {"RIGHT", 1},     {"DOWN", 3}, {"LEFT", 2},     {"UP", 0},
      {"DOWN DOWN", 4}, {"UP", 1},   {"UP RIGHT", 1},  // no way on
  };
  for (const auto& way : ways) {
    bench.Press(way.keys);
    EXPECT_EQ(window.Focus(), way.focus) << way.keys;
  }
  EXPECT_EQ(bench.beeps, 2);

  window.SetFocus(0);
  window.Control(2).SetVisible(false);
  window.Control(3).SetEnabled(false);
  bench.Press("DOWN");
  EXPECT_EQ(window.Focus(), 4);
  window.Control(1).SetVisible(false);
  bench.Press("UP");
  EXPECT_EQ(window.Focus(), 0) << "on from a hidden neighbour";
  window.Control(0).SetFocusable(false);
  bench.Draw();
  EXPECT_EQ(window.Focus(), 4) << "one that only shows passes it on";
  bench.Press("UP");
  EXPECT_EQ(window.Focus(), 4);
}

TEST_F(Windows, TheFocusBeginsWhereTheScreenWantsIt) {
  struct tChoice : tWindow {
    tChoice(const tWindowOrder& order, std::optional<int> first)
        : tWindow(order, tSize{400, 300}), first(first) {}
    void BuildControls() override {
      static constexpr tControlTemplate kControls[] = {{ListBox, 0, {10, 30, 180, 100}},
                                                       {PushButton, 1, {10, 150, 180, 33}, "One"},
                                                       {PushButton, 2, {10, 200, 180, 33}, "Two"}};
      CreateControls(kControls);
    }
    void Open() override {
      if (first) SetFocus(*first);
    }
    const std::optional<int> first;
  };
  const auto open = [&](std::optional<int> first) -> tChoice& {
    return bench.Open(MakeRef<tChoice>(bench.Order({kDialogWindow, 1}), first));
  };
  tChoice& window = open({});
  EXPECT_EQ(window.Focus(), 1) << "the list is empty";
  window.Control<tListBox>(0).AddItem("found");
  bench.Draw();
  EXPECT_EQ(window.Focus(), 0) << "nobody has touched a key, and here are the results";
  EXPECT_TRUE(window.IsEditing());

  EXPECT_EQ(open(0).Focus(), 0) << "its rows will come";
  EXPECT_EQ(open(tWindow::kNoControl).Focus(), tWindow::kNoControl);
  tChoice& busy = open(1);
  busy.Control(1).SetEnabled(false);
  bench.Draw();
  EXPECT_EQ(busy.Focus(), 2) << "a greyed button passes it on";
}

TEST_F(Windows, HelpAppearsWhenTheUserHesitates) {
  struct tExplained : tWindow {
    explicit tExplained(const tWindowOrder& order) : tWindow(order, tSize{400, 300}) {}
    void BuildControls() override {
      static constexpr tControlTemplate kControls[] = {
          {ListBox, 0, {10, 30, 180, 100}, "", "Choose a card."},
          {NameEntry, 1, {10, 150, 180, 57}, "Name", "Enter a name."}};
      CreateControls(kControls);
      Control<tListBox>(0).AddItem("MMC 1");
    }
  };
  const auto picture = [&](int code) {
    bench.Draw(code);
    const tPixmap& shown = bench.Picture();
    return std::vector<tPixel>(shown.pixels, shown.Row(shown.height));
  };
  tExplained& window = bench.Open<tExplained>({kDialogWindow, 1});
  EXPECT_NE(picture(kShowHelp), picture(kShowInFront)) << "the arrows work the list already";
  window.SetFocus(1);
  EXPECT_NE(picture(kShowHelp), picture(kShowInFront));
  bench.Press("ENT");
  EXPECT_EQ(picture(kShowHelp), picture(kShowInFront)) << "nothing covers what he writes";
}

TEST_F(Windows, AHeldKeyBeepsOnce) {
  bench.Open<tSquare>({kDialogWindow, 1});
  bench.Hold("LEFT", 20);
  bench.Hold("ZIN", 20);
  EXPECT_EQ(bench.beeps, 2);
}

TEST_F(Windows, AKeyThatOpenedTheWindowDoesNothingInIt) {
  bench.Open<tSquare>({kDialogWindow, 1});
  bench.Send(KeyUp(kExitKey));
  EXPECT_EQ(bench.Windows(), 1);
  bench.Press("EXIT");
  EXPECT_EQ(bench.Windows(), 0);
}

TEST_F(Windows, PagesHandTheirKeysToTheShell) {
  bench.Open<tSquare>({kPageWindow, 3002});
  bench.Press("EXIT");
  EXPECT_EQ(bench.beeps, 1) << "a page is not closed";
  bench.Press("PAGES WPT");
  EXPECT_EQ(bench.wanted, (std::vector<tWindowKey>{{kDialogWindow, 1}, {kDialogWindow, 2036}}));
}

TEST_F(Windows, AChainOfDialogsClosesWhole) {
  tSquare& first = bench.Open<tSquare>({kDialogWindow, 1});
  struct tNext : tWindow {
    explicit tNext(const tRef<tWindow>& parent)
        : tWindow(parent, {kDialogWindow, 9}, tSize{100, 100}) {}
  };
  tNext& second = bench.Open(MakeRef<tNext>(tRef<tWindow>(&first)));
  tNext& third = bench.Open(MakeRef<tNext>(tRef<tWindow>(&second)));
  EXPECT_EQ(&first.Mutex(), &third.Mutex()) << "a family has one lock";
  third.CloseDialogChain();
  bench.Press("UP");
  EXPECT_EQ(bench.Windows(), 0);
}

TEST_F(Windows, BoxAnswersOnce) {
  tSquare& owner = bench.Open<tSquare>({kDialogWindow, 1});
  const struct {
    tNotice notice;
    const char* keys;
    const char* heard;
  } cases[] = {
      {{.buttons = {"Yes", "No"}}, "ENT", "answer1 "},
      {{.buttons = {"Yes", "No"}, .standard = 2}, "ENT", "answer2 "},
      {{.buttons = {"Yes", "No"}}, "RIGHT ENT", "answer2 "},
      {{.buttons = {"Yes", "No"}}, "EXIT", "answer0 "},
      {{.buttons = {"Yes"}, .reportsExit = false}, "EXIT", ""},
      {{.text = "Saved."}, "DOWN", "answer0 "},
      {{.text = "Please wait.", .reportsExit = false}, "ENT", ""},
  };
  for (const auto& c : cases) {
    tSquare::life.clear();
    owner.Show(c.notice);
    bench.Press("");
    bench.PostEvent(kHeartbeatEvent);
    ASSERT_EQ(bench.Windows(), 2);
    bench.Press(c.keys);
    EXPECT_EQ(bench.Windows(), 1) << c.keys;
    EXPECT_EQ(tSquare::Life(), c.heard) << c.keys;
  }

  owner.Show({.text = "Saved.", .closeAfterMs = 3000});
  bench.Wait(2990);
  EXPECT_EQ(bench.Windows(), 2);
  bench.Wait(10);
  EXPECT_EQ(bench.Windows(), 1);
  EXPECT_EQ(tSquare::Life(), "answer0 ");
}

TEST_F(Windows, AnAnswerMayAskTheNextQuestionAndOutliveTheOwner) {
  tSquare& owner = bench.Open<tSquare>({kDialogWindow, 1});
  std::string answers;
  owner.Show({.buttons = {"Yes", "No"}, .onAnswer = [&](int first) {
                answers += std::to_string(first);
                owner.Show({.buttons = {"Yes", "No"},
                            .onAnswer = [&](int second) { answers += std::to_string(second); }});
              }});
  owner.Close();
  bench.Wait(1);
  ASSERT_EQ(bench.Windows(), 1) << "only the box is left";
  bench.Press("ENT RIGHT ENT");
  EXPECT_EQ(answers, "12");
  EXPECT_EQ(bench.Windows(), 0);
  EXPECT_TRUE(tSquare::Life().ends_with("destroyed "));
}

/** A popup with nothing but a bar: it could not be left if ENT and EXIT only ended its edit. */
TEST_F(Windows, APopupWithOneBarClosesWithIt) {
  struct tBar : tWindow {
    explicit tBar(const tWindowOrder& order) : tWindow(order, tSize{73, 176}) {}
    void BuildControls() override {
      static constexpr tControlTemplate kControls[] = {{LevelBar, 0, {28, 8, 40, 142}},
                                                       {Label, 2, {24, 156, 44, 16}, "0%"}};
      CreateControls(kControls);
    }
  };
  for (const char* key : {"ENT", "EXIT"}) {
    tBar& bar = bench.Open<tBar>({kDialogWindow, 28});
    bench.Press("UP*3");
    EXPECT_EQ(bar.Control<tLevelBar>(0).GetValue(), 3) << "the arrows work it at once";
    bench.Press(key);
    EXPECT_EQ(bench.Windows(), 0) << key;
  }
}

class tLeaf : public tWindow {
 public:
  tLeaf(const tRef<tWindow>& parent, const char* name)
      : tWindow(parent, {kDialogWindow, 60}, tRect::At({0, 0}, {340, 200})) {
    SetTitle(name);
  }
  ~tLeaf() override { ++gone; }
  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {{PushButton, 0, {10, 30, 180, 33}, "One"},
                                                     {PushButton, 1, {10, 80, 180, 33}, "Two"}};
    CreateControls(kControls);
  }
  void OnControlActivated(int id) override { pressed = id; }
  void OnDataChanged() override { ++read; }
  tString Complaint() const override { return complaint; }
  void TakeEntries() override { ++stored; }
  using tWindow::exitDiscards;
  tString complaint;
  int pressed = -1, read = 0, stored = 0;
  static inline int gone = 0;
};

TEST_F(Windows, EntriesThatWillNotDoAreCorrectedOrDropped) {
  const struct {
    const char* complaint;
    bool exitDiscards;
    const char* keys;
    bool closes;
    int stored, storedBeside;
  } cases[] = {
      {"", false, "", true, 1, 1},
      {"No such day.", false, "ENT", false, 0, 0},
      {"No such day.", false, "EXIT", false, 0, 0},
      {"No such day.", true, "EXIT", true, 0, 1},
      {"No such day.", false, "RIGHT ENT", true, 0, 1},
  };
  for (const auto& c : cases) {
    const auto container = MakeRef<tPageContainer>(bench.Order({kDialogWindow, 50}), tSize{});
    const auto page = MakeRef<tLeaf>(container, "First");
    const auto beside = MakeRef<tLeaf>(container, "Second");
    container->AddPage(page);
    container->AddPage(beside);
    page->complaint = c.complaint;
    page->exitDiscards = c.exitDiscards;
    bench.Open(container);
    bench.Press("RIGHT EXIT");
    bench.Press(c.keys);
    EXPECT_EQ(bench.Windows(), c.closes ? 0 : 1) << c.complaint << c.keys;
    EXPECT_EQ(page->stored, c.stored) << c.complaint << c.keys;
    EXPECT_EQ(beside->stored, c.storedBeside) << c.complaint << c.keys;
    if (c.closes) continue;
    EXPECT_EQ(container->SelectedPage(), 0) << "that of the entry";
    page->complaint = {};
    bench.Press("EXIT");
    EXPECT_EQ(bench.Windows(), 0);
    EXPECT_EQ(page->stored, 1);
  }

  tSquare& window = bench.Open<tSquare>({kDialogWindow, 1});
  tSquare::life.clear();
  window.Discard();
  bench.Press("EXIT");
  EXPECT_EQ(tSquare::Life(), "hidden destroyed ");
}

TEST_F(Windows, ContainerTurnsItsPages) {
  const auto container = MakeRef<tPageContainer>(bench.Order({kDialogWindow, 50}), tSize{});
  const auto first = MakeRef<tLeaf>(container, "First");
  const auto second = MakeRef<tLeaf>(container, "Second");
  container->AddPage(first);
  container->AddPage(second);
  EXPECT_EQ(container->Place(), tRect::At({230, 200}, {340, 200}));
  bench.Open(container);
  bench.Press("RIGHT DOWN DOWN ENT");
  EXPECT_EQ(container->SelectedPage(), 1);
  EXPECT_EQ(second->pressed, 1);
  bench.Press("UP UP LEFT DOWN ENT");
  EXPECT_EQ(first->pressed, 0);
  EXPECT_EQ(bench.beeps, 0);
  bench.Press("LEFT*3");
  EXPECT_EQ(bench.beeps, 3) << "a page refuses each key aloud";
  const int read = second->read;
  container->SendCode(kDataChanged);
  EXPECT_EQ(second->read, read + 1) << "pages show settings, too";
  bench.Press("EXIT");
  EXPECT_EQ(bench.Windows(), 0);
  EXPECT_EQ(first->stored, 1);
  EXPECT_EQ(second->stored, 1) << "changes on a page that was turned over are not lost";
  EXPECT_TRUE(container->Pages().empty()) << "or they would hold each other for ever";
}

TEST_F(Windows, TabsAreReachedFromTheControlsBesideThem) {
  struct tTabs : tTabbedPage {
    explicit tTabs(const tWindowOrder& order) : tTabbedPage(order, tSize{480, 381}) {}
    void BuildControls() override {
      static constexpr tControlTemplate kControls[] = {
          {GroupBox, 1, {130, 27, 345, 346}, ""},
          {PushButton, 0, {9, 330, 110, 39}, "Restore", "", {0, 0, 0, 1}},
      };
      CreateControls(kControls);
      SetArea(1);
    }
    void Open() override {
      AddPage(MakeRef<tLeaf>(tRef<tWindow>(this), "First"));
      AddPage(MakeRef<tLeaf>(tRef<tWindow>(this), "Second"));
    }
  };
  tLeaf::gone = 0;
  tTabs& tabs = bench.Open<tTabs>({kDialogWindow, 35});
  bench.Press("RIGHT RIGHT DOWN ENT");
  EXPECT_EQ(static_cast<tLeaf&>(*tabs.Pages()[1]).pressed, 0);
  bench.Press("UP LEFT LEFT");
  EXPECT_EQ(tabs.Focus(), 0);
  bench.Press("EXIT");
  EXPECT_EQ(tLeaf::gone, 2);
}

TEST_F(Windows, FactoryKnowsWhatAreasAdded) {
  AddWindow<tSquare>({kDialogWindow, 7001});
  AddWindow<tSquare>({kAlarmWindow, kAnyWindowId});
  AddWindow({kDialogWindow, 7002}, nullptr);
  EXPECT_EQ(bench.OpenByKey({kDialogWindow, 7001})->GetTitle(), "Square");
  EXPECT_EQ(bench.OpenByKey({kAlarmWindow, 55})->GetTitle(), "Square");
  EXPECT_EQ(bench.OpenByKey({kDialogWindow, 7002}), nullptr);
  EXPECT_EQ(bench.OpenByKey({kDialogWindow, 7004})->GetTitle(), "") << "a blank page for the rest";
}

}  // namespace
