#include <gtest/gtest.h>

#include "bench/task_bench.h"
#include "core/trace.h"
#include "services/eventgen/event_generator.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window.h"

namespace {

std::vector<std::pair<char, int>> heard;

class tListener : public tWindow {
 public:
  tListener(char name, std::vector<int> wanted) : tWindow(tWindowOrder{}), name(name) {
    events = std::move(wanted);
  }
  using tWindow::events;
  void OnTimer(int event) override { heard.emplace_back(name, event); }
  const char name;
};

struct tRedrawCount : tShell {
  using tShell::RequestRedraw;
  tRedrawCount() { SetShell(this); }
  ~tRedrawCount() override { SetShell(nullptr); }
  void RequestRedraw(tRedraw how) override { asked.push_back(how); }
  std::vector<tRedraw> asked;
};

using tHeard = std::vector<std::pair<char, int>>;
using tAsked = std::vector<tRedraw>;

TEST(EventListeners, HearWhatTheyWantAndHaveItDrawnOnce) {
  const auto a =
      MakeRef<tListener>('a', std::vector<int>{kPlotDoneEvent, kBlinkEvent, kBlinkEvent});
  const auto b = MakeRef<tListener>('b', std::vector<int>{kGpsSecondEvent, kPlotDoneEvent});
  tEventListeners listeners;
  listeners.Add(*a);
  listeners.Add(*b);
  const bool phase = listeners.BlinkPhase();

  struct {
    int event;
    tHeard heard;
    tAsked asked;
  } const cases[] = {
      {kVolumesEvent, {}, {}},
      {kPlotDoneEvent, {{'a', 15}, {'b', 15}}, {tRedraw::Now}},
      {kGpsSecondEvent, {{'a', 1}, {'b', 12}}, {tRedraw::Lazy, tRedraw::Lazy}},
  };
  for (const auto& c : cases) {
    tRedrawCount shell;
    heard.clear();
    listeners.Tell(c.event);
    EXPECT_EQ(heard, c.heard);
    EXPECT_EQ(shell.asked, c.asked);
  }
  EXPECT_NE(listeners.BlinkPhase(), phase);

  listeners.Remove(*a);
  heard.clear();
  listeners.Tell(kPlotDoneEvent);
  EXPECT_EQ(heard, (tHeard{{'b', 15}}));
}

TEST(EventListeners, ThoseBeyondTheLimitAreLeftOut) {
  tEventListeners listeners;
  std::vector<tRef<tListener>> windows;
  for (int i = 0; i <= tEventListeners::kMostListeners; ++i) {
    windows.push_back(MakeRef<tListener>('x', std::vector<int>{kVolumesEvent}));
    listeners.Add(*windows.back());
  }
  heard.clear();
  listeners.Tell(kVolumesEvent);
  EXPECT_EQ(heard.size(), 45u);
  EXPECT_NE(TraceLine(0).find("hears no events"), std::string::npos);
}

/** An event that comes while a window is ending must not bring it back to life. */
TEST(EventListeners, AnEndingWindowHearsNothing) {
  static tEventListeners listeners;
  struct tEnding : tListener {
    tEnding() : tListener('e', {kVolumesEvent}) { listeners.Add(*this); }
    ~tEnding() override {
      listeners.Tell(kVolumesEvent);
      listeners.Remove(*this);
    }
  };
  heard.clear();
  MakeRef<tEnding>();
  EXPECT_EQ(heard, tHeard{});
}

TEST(EventGenerator, WakesOneWindowAndTellsAllThatListen) {
  const auto window = MakeRef<tListener>('w', std::vector<int>{kHeartbeatEvent, kFrameEvent});
  heard.clear();
  bench::Run([&] {
    System().AddEventListener(*window);
    System().WakeWindow(*window, 500);
    System().WakeWindow(*window, 300);
  });
  bench::Wait(295);
  EXPECT_EQ(std::ranges::count(heard, std::pair{'w', int{kTimerEvent}}), 0);
  bench::Wait(3730);
  EXPECT_EQ(std::ranges::count(heard, std::pair{'w', int{kTimerEvent}}), 1);
  EXPECT_EQ(std::ranges::count(heard, std::pair{'w', int{kHeartbeatEvent}}), 5);
  EXPECT_NEAR(std::ranges::count(heard, std::pair{'w', int{kFrameEvent}}), 80, 1);
  EXPECT_FALSE(EventGenerator().load.IsBusy());
  bench::Run([&] { System().RemoveEventListener(*window); });
}

TEST(EventGenerator, FramesThatNobodyWantedComeAgainWhenAWindowChangesItsMind) {
  const auto window = MakeRef<tListener>('w', std::vector<int>{kVolumesEvent});
  bench::Run([&] { System().AddEventListener(*window); });
  bench::Wait(5000);
  EXPECT_FALSE(EventGenerator().load.IsBusy());  // although hardly a task has run
  window->events = {kFrameEvent};
  bench::Wait(1000);
  heard.clear();
  bench::Wait(1000);
  EXPECT_EQ(heard.size(), 20u);
  bench::Run([&] { System().RemoveEventListener(*window); });
}

}  // namespace
