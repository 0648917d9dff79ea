#pragma once

#include <atomic>
#include <vector>

#include "core/ref.h"

class tWindow;

/** The windows that keep themselves up to date by events (ui/toolkit/system_event.h). For any task.
 */
class tEventListeners {
 public:
  static constexpr int kMostListeners = 45;

  /** One beyond the limit hears nothing, with a line in the trace. */
  void Add(tWindow& window);
  void Remove(tWindow& window);

  /** Hands the event to every window that wants it and has the screen drawn when there is one. The
   *  caller holds no lock of the services: each window takes its own. */
  void Tell(int event);

  /** False while it is known that nobody wants kFrameEvent. */
  bool MayWantFrames() const { return mayWantFrames; }

  /** Changes once a second, for marks that blink. */
  bool BlinkPhase() const { return blinkPhase; }

 private:
  std::vector<tRef<tWindow>> Held() const;

  std::vector<tWindow*> listeners;
  std::atomic<bool> blinkPhase = true;
  std::atomic<bool> mayWantFrames = false;
};
