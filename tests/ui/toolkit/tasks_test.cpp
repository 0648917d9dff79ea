#include <gtest/gtest.h>

#include <mutex>

#include "bench/task_bench.h"
#include "bench/window_bench.h"
#include "kernel/task.h"
#include "ui/toolkit/window_calculation.h"

namespace {

const bench::tServices kServices = {
    {"WindowCalculation", 62, tTaskRow::Task, WindowCalculationMain},
};

std::string gStory;

/** Takes its time with an event, and has a long calculation. */
class tSlow : public tWindow {
 public:
  explicit tSlow(const tWindowOrder& order) : tWindow(order, tSize{300, 200}) {
    events = {kUserDataEvent};
  }
  ~tSlow() override { gStory += "destroyed "; }
  void OnTimer(int) override {
    gStory += "event< ";
    TaskSleep(300);
    gStory += ">event ";
  }
  void OnHide() override { gStory += "hidden "; }
  bool Calculate() override {
    EXPECT_FALSE(Mutex().IsMine());
    std::lock_guard guard(Mutex());
    return ++steps < 3;
  }
  int steps = 0;
};

TEST(WindowTasks, ACloseWaitsForTheEventOnItsWay) {
  gStory.clear();
  bench::Run([] {
    tWindowBench bench;
    tSlow& window = bench.Open<tSlow>({kDialogWindow, 1});
    StartTask(CreateTask(140, "Events", [held = tRef<tWindow>(&window)]() mutable {
      held->DeliverEvent(kUserDataEvent);
      held = nullptr;
    }));
    EXPECT_EQ(gStory, "event< ");
    window.Close();
    bench.Wait(0);
    EXPECT_TRUE(gStory.starts_with("event< >event hidden ")) << gStory;
    TaskSleep(100);
  });
  EXPECT_EQ(gStory, "event< >event hidden destroyed ");
}

TEST(WindowTasks, CalculationsGoOnUntilTheyAreDoneOrTheWindowHasGone) {
  gStory.clear();
  bench::Run([] {
    tWindowBench bench;
    const tRef<tSlow> window(&bench.Open<tSlow>({kDialogWindow, 1}));
    tWindowCalculation::Join(window);
    tWindowCalculation::Wake();
    TaskSleep(100);
    EXPECT_EQ(window->steps, 3);
    bench.Press("EXIT");
    tWindowCalculation::Wake();
    TaskSleep(100);
    EXPECT_EQ(window->steps, 3);
  });
  EXPECT_EQ(gStory, "hidden destroyed ") << "the task holds it no longer";
}

}  // namespace
