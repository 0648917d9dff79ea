#include "services/eventgen/event_generator.h"

#include "core/kernel_lock.h"
#include "kernel/component_server.h"
#include "kernel/idle.h"
#include "kernel/tick.h"
#include "kernel/trace_echo.h"
#include "ui/shell/unit_steps.h"
#include "ui/toolkit/system_event.h"

namespace {

constexpr int kTickMs = 5;
constexpr int kFrameMs = 50;

using tDueMessage = tMessageOf<tComponent::EventGenerator, 2>;
struct tEventMessage : tMessageOf<tComponent::EventGenerator, 48> {
  explicit tEventMessage(int event) : event(event) {}
  const int event;
};
using tReloadMessage = tMessageOf<tComponent::EventGenerator, 49>;

}  // namespace

tEventGenerator& EventGenerator() {
  static auto& system = *new tEventGenerator;
  return system;
}

void tEventGenerator::PostEvent(int event) { Post<tEventMessage>(address, event); }

void tEventGenerator::ReloadSettings() { Post<tReloadMessage>(address); }

void tEventGenerator::Tick(int elapsedMs) {
  DbgFlush();
  timers.Advance(elapsedMs);
  const bool wakesWindow = windowTimers.Advance(elapsedMs);
  const bool hasWork = ticks.Advance(elapsedMs) || wakesWindow;
  if (!hasWork || !address || isAwaited) return;
  isAwaited = Post<tDueMessage>(address) == kDone;
}

void tEventGenerator::Serve() {
  isAwaited = false;
  windowTimers.Serve();
  ticks.Serve();
}

void tEventGenerator::OnMail(tMessage& message) {
  if (message.service == tComponent::ComponentServer) {
    if (message.code != tServiceMessage::Located) return;
    startUp.OnRegistered(message.As<tServiceMessage>().component);
    listeners.Tell(kServiceEvent);
  } else {
    mail.Give(message);
  }
}

void tEventGenerator::Run() {
  tMailbox mailbox;
  {
    tKernelLock lock;  // the tick looks at it
    address = mailbox.Address();
  }
  for (const tComponent service : startUp.AwaitedServices()) {
    tComponentServer::Watch(service, address);
  }
  tComponentServer::Register(tComponent::EventGenerator, {address, {1, 0, 0}});
  while (true) {
    mailbox.WaitForMail();
    if (const auto message = mailbox.GetMail()) OnMail(*message);
  }
}

void StartEventGenerator() {
  tEventGenerator& system = EventGenerator();
  AddTickDuty(EventTick, kTickMs, [&](int ms) { system.Tick(ms); });

  system.mail.Handle<tDueMessage>([&](auto&) { system.Serve(); });
  system.mail.Handle<tEventMessage>([&](auto& message) { system.listeners.Tell(message.event); });
  system.mail.Handle<tReloadMessage>([&](auto&) {
    system.startUp.Repeat(tStartUpStep::Settings);
    system.startUp.Repeat(tStartUpStep::Waypoints);
  });

  AddUnitStep(tUnitMoment::SettingsReset, [] { EventGenerator().ReloadSettings(); });

  AddTickDuty(EventTick, kFrameMs, [&](int) { system.load.Note(TakeIdleRan()); });
  system.ticks.Add(
      {.step = tTickStep::Frame,
       .everyMs = kFrameMs,
       .run = [&] { system.listeners.Tell(kFrameEvent); },
       .hasWork = [&] { return system.listeners.MayWantFrames() && !system.load.IsBusy(); }});
  system.ticks.Add({tTickStep::Heartbeat, 805, [&] {
                      if (!system.holdsHeartbeat) system.listeners.Tell(kHeartbeatEvent);
                    }});
}

void EventGeneratorMain() { EventGenerator().Run(); }
