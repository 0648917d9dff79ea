#include "kernel/host/frame_buffer.h"

#include <algorithm>
#include <array>
#include <mutex>
#include <utility>

#include "core/kernel_lock.h"

namespace {

using tPixels = std::array<std::uint16_t, kScreenPixels>;

tPixels drawn;  // the frame bitmap, which belongs to the tasks

// The window's side. It has a copy of its own, so that it never paints half a drawing.
struct tScreen {
  std::mutex lock;
  tPixels shown{};
  bool lit = true;
  std::function<void()> onFrame;
};

// Never ended: tasks still present while the process exits.
tScreen& Screen() {
  static tScreen& screen = *new tScreen;
  return screen;
}

void TellWatcher(const tScreen& screen, std::unique_lock<std::mutex>& hold) {
  const auto onFrame = screen.onFrame;
  hold.unlock();
  if (onFrame) onFrame();
}

}  // namespace

std::uint16_t* GetFrameBufferPixels() { return drawn.data(); }

void ClearFrameBuffer() {
  drawn.fill(0);
  std::lock_guard hold(Screen().lock);
  Screen().shown.fill(0);
}

void PresentFrame(const std::uint16_t* pixels) {
  if (pixels != drawn.data()) std::copy_n(pixels, kScreenPixels, drawn.data());
  KernelSafePoint();
  tScreen& screen = Screen();
  std::unique_lock hold(screen.lock);
  // A page at rest is drawn again and again; the PC need not paint the same window each time.
  if (screen.shown == drawn) return;
  screen.shown = drawn;
  TellWatcher(screen, hold);
}

tFrame ShownFrame() {
  tScreen& screen = Screen();
  std::lock_guard hold(screen.lock);
  if (!screen.lit) return tFrame(kScreenPixels);
  return {screen.shown.begin(), screen.shown.end()};
}

void SetLcdDisplayPower(bool on) {
  tScreen& screen = Screen();
  std::unique_lock hold(screen.lock);
  if (std::exchange(screen.lit, on) == on) return;
  TellWatcher(screen, hold);
}

void TellLightChange() {
  std::unique_lock hold(Screen().lock);
  TellWatcher(Screen(), hold);
}

void WatchFrames(std::function<void()> onFrame) {
  std::lock_guard hold(Screen().lock);
  Screen().onFrame = std::move(onFrame);
}
