#pragma once

#include <atomic>
#include <mutex>

#include "kernel/mailbox.h"
#include "kernel/mutex.h"
#include "services/eventgen/event_listeners.h"
#include "services/eventgen/load_watch.h"
#include "services/eventgen/service_mail.h"
#include "services/eventgen/start_up.h"
#include "services/eventgen/tick_steps.h"
#include "services/eventgen/timer_list.h"
#include "services/eventgen/window_timers.h"

/** The unit's clock and notice board, a task of its own. It runs the timers, tells windows what is
 *  new, looks after everything that is due from time to time, and hears the broadcasts of all
 *  services for the areas that turn them into what the unit shows.
 *
 *  An area joins in before the tasks start, in its StartXxx:
 *
 *      tEventGenerator& system = EventGenerator();
 *      system.startUp.Add({tStartUpStep::Navigation, {tComponent::Gps}, {tStartUpStep::Settings},
 *                          [] { GPS().Subscribe(tGpsNews::Time, 0, EventGenerator().Address()); }});
 *      system.mail.Handle<tGpsTimeMessage>([](auto& time) { Navigator().OnTime(time.news); });
 *      system.ticks.Add({tTickStep::Navigator, 1000, [] { Navigator().replay.OnSecond(); }});
 *      AddUnitStep(tUnitMoment::PowerOffBegins, [] { Navigator().trail.Finish(); });
 *
 *  Mail, ticks and start-up rows run on the EventGenerator task, one at a time, with no lock held.
 *  Windows and services reach timers and events as System() (ui/toolkit/system.h). */
class tEventGenerator {
 public:
  tStartUp startUp;
  tServiceMail mail;
  tTickSteps ticks;

  /** Where services send their broadcasts. The null address until the task has started. */
  const tMailAddress& Address() const { return address; }
  /** Guards what the areas know of position, depth and the like, for everybody to read. Let go of
   * it before posting events or calling a service. */
  tMutex mutex{tLockRank::SystemObject};

  /** To every window that wants it, when this task gets to it. For any task and interrupt. */
  void PostEvent(int event);
  /** The user's settings are as new: the areas take them over again. For any task. */
  void ReloadSettings();

  tTimerList timers;
  tEventListeners listeners;
  tWindowTimers windowTimers;
  tLoadWatch load;
  /** No kHeartbeatEvent while on: the unit's software is being replaced. */
  std::atomic<bool> holdsHeartbeat = false;

  /** The timer interrupt, every 5 ms. Wakes the task only when there is something for it to do. */
  void Tick(int elapsedMs);
  /** The task's entry. */
  void Run();

 private:
  friend void StartEventGenerator();
  void OnMail(tMessage& message);
  void Serve();

  tMailAddress address;
  std::atomic<bool> isAwaited = false;  // woken by the tick and not there yet
};

tEventGenerator& EventGenerator();
/** Holds the system object's mutex as long as it lives. */
inline std::unique_lock<tMutex> Guard() { return std::unique_lock(EventGenerator().mutex); }

/** Before the tasks start, and before the areas that join in. */
void StartEventGenerator();
/** The service's row of the task table. */
void EventGeneratorMain();
