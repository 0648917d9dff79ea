#include "services/eventgen/event_listeners.h"

#include <algorithm>

#include "core/kernel_lock.h"
#include "core/trace.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window.h"

namespace {

tRedraw HowSoon(int event) {
  if (event == kPlotDoneEvent) return tRedraw::Now;
  if (event == kSonarColumnEvent) return tRedraw::Soon;
  return tRedraw::Lazy;
}

}  // namespace

void tEventListeners::Add(tWindow& window) {
  tKernelLock lock;
  if (listeners.size() >= kMostListeners) {
    DbgPrintf("Window %i/%i hears no events: %i listen", window.Key().kind, window.Key().id,
              kMostListeners);
    return;
  }
  listeners.push_back(&window);
  mayWantFrames = true;
}

void tEventListeners::Remove(tWindow& window) {
  tKernelLock lock;
  const auto place = std::ranges::find(listeners, &window);
  if (place != listeners.end()) listeners.erase(place);
}

void tEventListeners::Tell(int event) {
  if (event == kGpsSecondEvent) {
    blinkPhase = !blinkPhase;
    Tell(kBlinkEvent);
  }
  // What a window wants is known under its lock only, and may change: so it is tried now and then.
  if (event == kHeartbeatEvent) mayWantFrames = true;
  if (event == kFrameEvent) mayWantFrames = false;
  bool wanted = false;
  for (const auto& window : Held()) {
    if (!window->DeliverEvent(event) || wanted) continue;
    wanted = true;
    if (event == kFrameEvent) mayWantFrames = true;
    Shell().RequestRedraw(HowSoon(event));
  }
}

std::vector<tRef<tWindow>> tEventListeners::Held() const {
  tKernelLock lock;
  std::vector<tRef<tWindow>> held;
  held.reserve(listeners.size());
  for (tWindow* listener : listeners) {
    // One that is ending at this moment on another task stays out.
    if (auto window = tRef<tWindow>::IfHeld(listener)) held.push_back(std::move(window));
  }
  return held;
}
