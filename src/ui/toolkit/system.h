#pragma once

#include <cstdint>

#include "core/ref.h"
#include "core/text/string.h"
#include "kernel/message.h"

class tWindow;

/** The mail of a one-shot timer. */
struct tTimerMessage : tMessageOf<tComponent::EventGenerator, 0> {
  explicit tTimerMessage(std::int16_t key) : key(key) {}
  std::int16_t key;
};
/** The mail of a periodic timer. */
struct tPeriodMessage : tMessageOf<tComponent::EventGenerator, 1> {
  explicit tPeriodMessage(int periodMs = 0) : periodMs(periodMs) {}
  int periodMs;
};

/** What windows and the shell ask of the services that stand above them. The services fill it at
 *  start-up with SetSystem; until then, and in tests that need none, nothing happens. Every call is
 *  for any task. */
class tSystem {
 public:
  virtual ~tSystem() = default;

  // ---- time
  /** One tTimerMessage with the key after a delay. */
  virtual void StartTimer(int /*delayMs*/, std::int16_t /*key*/, const tMailAddress& /*owner*/) {}
  virtual void CancelTimer(std::int16_t /*key*/, const tMailAddress& /*owner*/) {}
  /** A tPeriodMessage at every period, 5 ms the shortest. */
  virtual void StartPeriodicTimer(int /*periodMs*/, const tMailAddress& /*owner*/) {}
  virtual void StopPeriodicTimer(int /*periodMs*/, const tMailAddress& /*owner*/) {}
  /** Calls tWindow::DeliverEvent(kTimerEvent) of this window alone after a delay. A new call takes
   * the place of its last one; 0 cancels it. Does not keep the window alive: it cancels before it
   *  goes. */
  virtual void WakeWindow(tWindow&, int /*delayMs*/) {}

  // ---- events (system_event.h)
  /** From now on tWindow::DeliverEvent is called with every event. The listener holds no reference:
   *  the window takes itself off the list before it goes. */
  virtual void AddEventListener(tWindow&) {}
  virtual void RemoveEventListener(tWindow&) {}
  virtual void PostEvent(int /*event*/) {}

  // ---- alarms
  /** Shows the alarm's own text (services/alarms/alarm_id.h) with the detail behind it. */
  virtual void RaiseAlarm(int /*alarm*/, const tString& /*detail*/ = {}) {}
  virtual void ClearAlarm(int /*alarm*/) {}
  /** The user has seen the alarm on top. */
  virtual void AcknowledgeTopAlarm() {}
  /** Shows what is waiting, as soon as windows can be opened. */
  virtual void RefreshAlarms() {}

  // ---- sounds, as far as the user has them on
  /** A key goes down: 2048 Hz for 50 ms after a rest of 10 ms. */
  virtual void KeyClick() {}
  /** A key is refused: 384 Hz for 200 ms. */
  virtual void Beep() {}

  // ---- power
  /** A scanner turns: PWR has to be held for longer. */
  virtual bool IsRadarPresent() { return false; }
  /** Puts away what services keep in memory, before the user data is written. */
  virtual void FlushForPowerOff() {}
  /** The last step before the program ends: devices off, volumes flushed. */
  virtual void PowerOff() {}
};

tSystem& System();
/** Null puts the quiet one back. Before the tasks start, or in tests. */
void SetSystem(tSystem* system);
