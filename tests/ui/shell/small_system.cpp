#include "ui/shell/small_system.h"

#include <algorithm>
#include <functional>
#include <vector>

#include "core/kernel_lock.h"
#include "host/clock.h"
#include "kernel/component_server.h"
#include "kernel/mailbox.h"
#include "kernel/tick.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window.h"

namespace {

constexpr int kTickMs = 5;
bool hasRadar = false;

struct tWork : tMessageOf<tComponent::EventGenerator, 2> {
  explicit tWork(std::function<void()> run) : run(std::move(run)) {}
  const std::function<void()> run;
};

void Ask(std::function<void()> work) {
  Post<tWork>(tComponentServer::Lookup(tComponent::EventGenerator).address, std::move(work));
}

/** Guarded by the kernel lock. */
class tSmallSystem : public tSystem {
 public:
  void StartTimer(int delayMs, std::int16_t key, const tMailAddress& owner) override {
    Add({Now() + delayMs, 0, key, owner});
  }
  void CancelTimer(std::int16_t key, const tMailAddress& owner) override {
    tKernelLock lock;
    std::erase_if(timers, [&](const tTimer& t) { return t.key == key && t.owner == owner; });
  }
  void StartPeriodicTimer(int periodMs, const tMailAddress& owner) override {
    Add({Now() + periodMs, periodMs, -1, owner});
  }
  void WakeWindow(tWindow& window, int delayMs) override {
    tKernelLock lock;
    std::erase_if(timers, [&](const tTimer& t) { return t.window == &window; });
    if (delayMs > 0) Add({Now() + delayMs, 0, 0, {}, &window});
  }

  void AddEventListener(tWindow& window) override {
    tKernelLock lock;
    listeners.push_back(&window);
  }
  void RemoveEventListener(tWindow& window) override {
    tKernelLock lock;
    std::erase(listeners, &window);
  }
  void PostEvent(int event) override {
    Ask([this, event] {
      for (const auto& window : Listeners()) Tell(window, event);
    });
  }

  bool IsRadarPresent() override { return hasRadar; }

  /** In the timer interrupt. */
  void Tick() {
    const std::int64_t now = Now();
    for (std::size_t i = 0; i < timers.size(); ++i) {
      tTimer& timer = timers[i];
      if (timer.due > now) continue;
      if (timer.window) {
        const auto window = tRef<tWindow>::IfHeld(timer.window);
        if (window) Ask([window] { Tell(window, kTimerEvent); });
      } else if (timer.periodMs > 0) {
        Post<tPeriodMessage>(timer.owner);
      } else {
        Post<tTimerMessage>(timer.owner, timer.key);
      }
      timer.due = timer.periodMs > 0 ? timer.due + timer.periodMs : -1;
    }
    std::erase_if(timers, [](const tTimer& timer) { return timer.due < 0; });
  }

 private:
  struct tTimer {
    std::int64_t due;
    int periodMs;
    std::int16_t key;
    tMailAddress owner;
    tWindow* window = nullptr;
  };

  static std::int64_t Now() { return host::TheClock().Milliseconds(); }
  static void Tell(const tRef<tWindow>& window, int event) {
    if (window->DeliverEvent(event)) Shell().RequestRedraw(*window, tRedraw::Soon);
  }
  void Add(const tTimer& timer) {
    tKernelLock lock;
    timers.push_back(timer);
  }
  std::vector<tRef<tWindow>> Listeners() const {
    tKernelLock lock;
    std::vector<tRef<tWindow>> held;
    for (tWindow* listener : listeners) {
      if (auto window = tRef<tWindow>::IfHeld(listener)) held.push_back(window);
    }
    return held;
  }

  std::vector<tTimer> timers;
  std::vector<tWindow*> listeners;
};

}  // namespace

void StartSmallSystem() {
  static tSmallSystem system;
  SetSystem(&system);
  AddTickDuty(EventTick, kTickMs, [](int) { system.Tick(); });
}

void ConnectRadar(bool on) { hasRadar = on; }

void SmallSystemMain() {
  tMailbox mailbox;
  tComponentServer::Register(tComponent::EventGenerator, {mailbox.Address(), {}});
  while (true) {
    mailbox.WaitForMail();
    if (const auto message = mailbox.GetMail()) message->As<tWork>().run();
  }
}
