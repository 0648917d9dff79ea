#include "bench/helm/monkey.h"

#include <array>
#include <random>
#include <thread>

#include "bench/task_bench.h"
#include "kernel/host/device_keys.h"
#include "kernel/start.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/toolkit/window_names.h"

namespace {

constexpr int kCheckEvery = 100;

class tMonkey {
 public:
  tMonkey(unsigned seed, void (*pause)(int ms)) : random(seed), pause(pause) {}

  /** Moves one key, mostly the one that was moved last, so that most presses are single. */
  void Move() {
    if (down[last] || Chance(90)) {
      Toggle(last);
      pause(Chance(90) ? 5 * Pick(20) : 5 * Pick(160));
    }
    if (Chance(60)) last = static_cast<std::size_t>(Pick(kDeviceKeys));
    const auto power = static_cast<std::size_t>(tDeviceKey::Power);
    if (down[power]) Toggle(power);
  }

  void LetGo() {
    for (std::size_t key = 0; key < down.size(); ++key) {
      if (down[key]) Toggle(key);
    }
    bench::Wait(5);
  }

  void Press(tDeviceKey key) {
    Toggle(static_cast<std::size_t>(key));
    bench::Wait(5);
    Toggle(static_cast<std::size_t>(key));
    bench::Wait(5);
  }

 private:
  int Pick(int count) { return std::uniform_int_distribution<int>(0, count - 1)(random); }
  bool Chance(int percent) { return Pick(100) < percent; }
  void Toggle(std::size_t key) {
    down[key] = !down[key];
    MoveDeviceKey(static_cast<tDeviceKey>(key), down[key] ? tKeyMove::Down : tKeyMove::Up);
  }

  std::mt19937 random;
  void (*const pause)(int ms);
  std::array<bool, kDeviceKeys> down{};
  std::size_t last = 0;
};

/** EXIT leads back to the pages from anywhere, and PAGES opens its selector there. */
void CheckIsAlive(tMonkey& monkey, int presses) {
  monkey.LetGo();
  const auto fail = [presses](const char* what) {
    const tWindowKey front = ShownGroup().front;
    throw tScriptError(std::string(what) + " after " + std::to_string(presses) +
                       " presses, in window " + std::to_string(front.kind) + " " +
                       std::to_string(front.id));
  };
  if (QuitFlag()) fail("the unit went off");
  if (ShownGroup().pages == 0) fail("the screen is blank");
  // A page may be in a mode of its own, such as the picking of a window, which EXIT ends as well.
  for (int i = 0; i < 60; ++i) {
    if (ShownGroup().popups == 0) monkey.Press(tDeviceKey::Pages);
    if (ShownGroup().front == kPagesSelectorDialog) return;
    monkey.Press(tDeviceKey::Exit);
    // A dialog with an invalid entry is left only by the second button of its complaint.
    if (i >= 30 && ShownGroup().front == kMessageBoxDialog) {
      monkey.Press(tDeviceKey::Right);
      monkey.Press(tDeviceKey::Enter);
    }
  }
  fail(ShownGroup().popups > 0 ? "EXIT leads nowhere" : "PAGES does nothing");
}

void Rush(int ms) {
  constexpr int kMostTicksAhead = 40;
  for (static int ticks = 0; ms > 0; ms -= 5) {
    ++ticks % kMostTicksAhead == 0 ? bench::Wait(5) : bench::Tick();
    std::this_thread::sleep_for(std::chrono::microseconds(50));
  }
}

void Play(tMonkey monkey, int presses) {
  for (int i = 1; i <= presses; ++i) {
    monkey.Move();
    monkey.Move();
    if (i % kCheckEvery == 0) CheckIsAlive(monkey, i);
  }
}

}  // namespace

void LetMonkeyPlay(int presses, unsigned seed) { Play({seed, bench::Wait}, presses); }
void LetMonkeyRush(int presses, unsigned seed) { Play({seed, Rush}, presses); }
