#include "services/services.h"

#include "services/alarms/alarm_manager.h"
#include "services/audio/audio.h"
#include "services/cards/card_watcher.h"
#include "services/demo/demo_mode.h"
#include "services/eventgen/event_generator.h"
#include "services/eventgen/housekeeping.h"
#include "services/pclink/pc_link.h"
#include "services/plotjobs/draw_job_tracker.h"
#include "services/sensors/radar_control.h"
#include "services/sensors/radar_member.h"
#include "services/sensors/sonar_member.h"
#include "services/sun_moon/sun_moon_member.h"
#include "services/testservice/tests.h"
#include "ui/shell/unit_steps.h"
#include "ui/toolkit/system.h"

namespace {

/** Each call goes to the service that it is for. */
class tServices final : public tSystem {
 public:
  // ---- time
  void StartTimer(int delayMs, std::int16_t key, const tMailAddress& owner) override {
    EventGenerator().timers.Start(delayMs, key, owner);
  }
  void CancelTimer(std::int16_t key, const tMailAddress& owner) override {
    EventGenerator().timers.Cancel(key, owner);
  }
  void StartPeriodicTimer(int periodMs, const tMailAddress& owner) override {
    EventGenerator().timers.StartPeriodic(periodMs, owner);
  }
  void StopPeriodicTimer(int periodMs, const tMailAddress& owner) override {
    EventGenerator().timers.StopPeriodic(periodMs, owner);
  }
  void WakeWindow(tWindow& window, int delayMs) override {
    EventGenerator().windowTimers.Set(window, delayMs);
  }

  // ---- events
  void AddEventListener(tWindow& window) override { EventGenerator().listeners.Add(window); }
  void RemoveEventListener(tWindow& window) override { EventGenerator().listeners.Remove(window); }
  void PostEvent(int event) override { EventGenerator().PostEvent(event); }

  // ---- alarms
  void RaiseAlarm(int alarm, const tString& detail) override {
    AlarmManager().Raise(alarm, detail);
  }
  void ClearAlarm(int alarm) override { AlarmManager().Clear(alarm); }
  void AcknowledgeTopAlarm() override { AlarmManager().AcknowledgeTop(); }
  void RefreshAlarms() override { AlarmManager().Refresh(); }

  // ---- sounds
  void KeyClick() override { PlayKeyClick(); }
  void Beep() override { PlayBeep(); }

  // ---- power
  bool IsRadarPresent() override { return RadarControl().IsPresent(); }
  void FlushForPowerOff() override { RunUnitSteps(tUnitMoment::PowerOffBegins); }
  void PowerOff() override { RunUnitSteps(tUnitMoment::DevicesOff); }
};

}  // namespace

void StartServices() {
  static tServices services;
  SetSystem(&services);
  StartEventGenerator();
  StartTests();
  StartAudio();
  StartAlarms();
  StartHousekeeping();
  StartSonarMember();
  StartRadarMember();
  StartSunMoonMember();
  StartDrawJobs();
  StartCardWatcher();
  StartDemoMode();
  StartPcLink();
}
