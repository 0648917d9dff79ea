#pragma once

#include <algorithm>
#include <cstdlib>
#include <sstream>
#include <string>
#include <vector>

#include "bench/picture_file.h"
#include "graphics/canvas.h"
#include "graphics/graphics.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_manager.h"

/** A screen, keys and a clock for windows, without shell, services and tasks:
 *
 *      tWindowBench bench;
 *      bench.Open<tSoundsScreen>({kDialogWindow, 6});
 *      bench.Press("DOWN*2 RIGHT ENT");
 *      bench.Shot("/tmp/sounds.png");
 *
 *  Like the shell it carries wishes out after the key or event in which they came. */
class tWindowBench : public tShell, public tSystem {
 public:
  tWindowBench() : canvas(MakeRef<tCanvas>()) {
    canvas->Attach(tGraphics::CreateSurface({800, 600}));
    canvas->SetRestingColours();
    canvas->SelectIconSet(0);
    SetShell(this);
    SetSystem(this);
  }
  ~tWindowBench() override {
    popups.clear();
    SetShell(nullptr);
    SetSystem(nullptr);
  }

  /** Builds a window with the usual constructor and opens it. */
  template <class T>
  T& Open(const tWindowKey& key) {
    return Open(MakeRef<T>(Order(key)));
  }
  template <class T>
  T& Open(const tRef<T>& window) {
    if (!::OpenPopup(tRef<tWindow>(window))) std::abort();
    Settle();
    return *window;
  }
  /** By its row of the window factory. */
  tWindow* OpenByKey(const tWindowKey& key) {
    const tWindowHandle window = MakeWindow(Order(key));
    if (!window) return nullptr;
    OpenPopup(window);
    Settle();
    return Top();
  }
  tWindowOrder Order(const tWindowKey& key) const {
    tWindowOrder order;
    order.key = key;
    order.canvas = canvas;
    return order;
  }

  tWindow* Top() const { return popups.empty() ? nullptr : popups.back().Get(); }
  int Windows() const { return static_cast<int>(popups.size()); }

  /** Names as in helm scripts, each pressed and let go; "DOWN*3" three times. */
  void Press(const std::string& script) {
    std::istringstream keys(script);
    for (std::string key; keys >> key;) {
      const std::size_t star = key.find('*');
      const int times = star == std::string::npos ? 1 : std::stoi(key.substr(star + 1));
      for (int i = 0; i < times; ++i) {
        Send(Code(key.substr(0, star)));
        Send(KeyUp(Code(key.substr(0, star))));
      }
    }
  }
  /** Goes down, repeats and comes up. */
  void Hold(const std::string& key, int repeats) {
    for (int i = 0; i <= repeats; ++i) Send(Code(key));
    Send(KeyUp(Code(key)));
  }
  void Send(int code) {
    if (Top()) Top()->SendCode(code);
    Settle();
  }
  void PostEvent(int event) override {
    const auto all = listeners;
    for (tWindow* window : all) window->DeliverEvent(event);
    Settle();
  }
  /** Turns the clock on. */
  void Wait(int ms) {
    Settle();
    now += ms;
    const auto due = timers;
    for (const auto& [window, at] : due) {
      if (at > now) continue;
      WakeWindow(*window, 0);
      window->DeliverEvent(kTimerEvent);
    }
    Settle();
  }

  /** All windows, the top one as `front`; kShowHelp shows its help. */
  void Draw(int front = kShowInFront) {
    canvas->SetClipRect(0, 0, 799, 599);
    canvas->SetLogicalColor(kSlotFill, kColourNoMap);
    canvas->DrawBox(0, 0, 799, 599);
    canvas->SetRestingColours();
    for (std::size_t i = 0; i < popups.size(); ++i) {
      popups[i]->SendCode(i + 1 == popups.size() ? front : kShowUnderPopup);
    }
  }
  bool Shot(const std::string& path, int front = kShowInFront) {
    Draw(front);
    const tPixmap& picture = Picture();
    return WritePng(path, picture.pixels, picture.width, picture.height, picture.stride);
  }
  const tPixmap& Picture() const { return tDrawState::Of(canvas->GetSurface())->pixmap; }

  const tRef<tCanvas> canvas;
  int beeps = 0;
  std::vector<tWindowKey> wanted;  // what OpenWindow was asked for

  // ---- tShell
  using tShell::RequestRedraw;
  void OpenPopup(const tWindowHandle& window) override { opening.push_back(window); }
  void OpenWindow(const tWindowKey& key) override { wanted.push_back(key); }
  void ClosePopup(const tWindow& window) override { closing.push_back(&window); }
  void Beep() override { ++beeps; }

  // ---- tSystem
  void AddEventListener(tWindow& window) override { listeners.push_back(&window); }
  void RemoveEventListener(tWindow& window) override { std::erase(listeners, &window); }
  void WakeWindow(tWindow& window, int delayMs) override {
    std::erase_if(timers, [&](auto& timer) { return timer.window == &window; });
    if (delayMs > 0) timers.push_back({&window, now + delayMs});
  }

 private:
  struct tTimer {
    tWindow* window;
    int at;
  };

  static int Code(const std::string& name) {
    static const char* const kNames[] = {"UP",    "DOWN", "LEFT", "RIGHT", "ENT",  "EXIT", "WPT",
                                         "PAGES", "MENU", "-",    "ZIN",   "ZOUT", "BOTH", "PWR"};
    const auto at = std::find(std::begin(kNames), std::end(kNames), name);
    if (at == std::end(kNames)) std::abort();
    return kUpKey + 2 * static_cast<int>(at - kNames);
  }
  void Settle() {
    while (!opening.empty() || !closing.empty()) {
      const auto gone = std::move(closing);
      closing.clear();
      for (const tWindow* window : gone) {
        std::erase_if(popups, [&](auto& popup) { return popup.Get() == window; });
      }
      const auto fresh = std::move(opening);
      opening.clear();
      for (const auto& popup : fresh) {
        popups.push_back(popup);
        popup->SendCode(kOpenWindow);
      }
    }
  }

  std::vector<tWindowHandle> popups, opening;
  std::vector<const tWindow*> closing;
  std::vector<tWindow*> listeners;
  std::vector<tTimer> timers;
  int now = 0;
};
