#include <utility>

#include "kernel/start.h"
#include "nav/gps/gps.h"
#include "nav/navigation/navigation.h"
#include "nav/navigator/navigator.h"
#include "nav/navigator/trip_meter.h"
#include "services/alarms/alarm_id.h"
#include "services/alarms/alarm_manager.h"
#include "services/demo/demo_mode.h"
#include "services/eventgen/event_generator.h"
#include "services/eventgen/orphan_waypoints.h"
#include "services/pclink/pc_link.h"
#include "services/plotjobs/draw_job_tracker.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/shell/unit_steps.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "userdata/gps_runs.h"
#include "userdata/settings/last_position.h"
#include "userdata/settings/recordings.h"
#include "userdata/user_data.h"

namespace {

/** A record that the navigator works with as it is. */
template <class T>
void Follow(T& copy) {
  WhenSaved<T>([&copy](const T& wanted) {
    const auto guard = Guard();
    copy = wanted;
  });
}

/** News of the GPS service that pages show as they are. */
template <class Message, class T>
void Keep(T tPresent::*place, tSystemEvent event) {
  EventGenerator().mail.Handle<Message>([place, event](auto& message) {
    auto guard = Guard();
    const bool isNews = std::exchange(Present().*place, message.news) != message.news;
    guard.unlock();
    if (isNews) System().PostEvent(event);
  });
}

/** In place of what the boat's devices say. */
bool IsRecordingPlayed() { return kSonarSimulator.Load().on || kRadarSimulator.Load().on; }

}  // namespace

// ---- settings

void tNavigator::Apply(const tGpsAlarmSettings& wanted) {
  auto guard = Guard();
  const bool wasWatching = alarms.Settings().anchorOn;
  SetAlarms(wanted);
  guard.unlock();
  if (wasWatching != wanted.anchorOn) kGpsAlarmSettings.Commit();  // as the destination is
  if (wasWatching && !wanted.anchorOn) OnAnchorWeighed();
  if (!wasWatching) WarnOfUnwatchedAnchor();
}

void tNavigator::ApplySettings() {
  {
    const auto guard = Guard();
    tRaisedGpsAlarms ofNoLeg;
    alarms.Set(kGpsAlarmSettings.Load(), ofNoLeg);
    if (alarms.Settings().anchorOn && !Present().nav.fix.valid) fixes.AwaitFirst();
    RestoreTrips();
    timers.clock = kAlarmClock.Load();
    // Timers stand still after power-off.
    tUpTimer up = kUpTimer.Load();
    up.running = false;
    up.elapsed = 0;
    kUpTimer.Save(up);
    tDownTimer down = kDownTimer.Load();
    down.running = false;
    down.remaining = down.start;
    kDownTimer.Save(down);
    hasAskedForTime = false;
  }
  // The destination goes when the user takes back all his settings.
  if (HasLeg() && !kNavDestination.Load().isActive) StopNavigation();
  {
    const auto guard = Guard();
    if (!alarms.Settings().anchorOn) route.OnAnchorWeighed();  // also while another boat is shown
  }
  trail.Apply(kTrailRecording.Load());
  trail.Resume();
}

// ---- power-on

void tNavigator::RestorePosition() {
  constexpr tLatLon kFactory{0.6317762218722393, -1.6735748883232446};
  if (TestMode() == tTestMode::Test) kLastPosition.Save({.position = kFactory});
  const tLastPosition last = kLastPosition.Load();
  const auto guard = Guard();
  tGpsFix& fix = Present().nav.fix;
  fix.SetPosition(last.position);
  fix.altitudeFt = last.altitude;
  fix.course = last.course;
  compass.Update(last.position);
  Present().variation = compass.variation;
}

void tNavigator::Attach() {
  const tMailAddress& address = EventGenerator().Address();
  GPS().Subscribe(tGpsNews::Time, 0, address);
  GPS().Subscribe(tGpsNews::Satellites, 0, address);
  GPS().Subscribe(tGpsNews::Corrections, 0, address);
  Navigation().Subscribe(0, address);
  {
    const auto guard = Guard();
    route.Restore();
    const tNavDestination& to = route.Destination();
    // The power may have failed while the anchor was weighed.
    if (!to.IsAtAnchor()) EndAnchorWatch();
    Present().hasLeg = to.isActive;
  }
  TellDestination();
}

void StartNavigator() {
  tNavigator& navigator = Navigator();
  tEventGenerator& system = EventGenerator();

  system.mail.Handle<tNavDataMessage>([&](auto& news) { navigator.OnNavData(news.data); });
  system.mail.Handle<tGpsTimeMessage>([&](auto& time) { navigator.OnTime(time.news); });
  Keep<tSatelliteMessage>(&tPresent::satellites, kSatellitesEvent);
  Keep<tCorrectionMessage>(&tPresent::corrections, kReceiverStatusEvent);
  system.ticks.Add({tTickStep::Navigator, 1000, [&, wasPlayed = false]() mutable {
                      if (PcLink().Progress().receiving != tPcLink::tProgress::Nothing) return;
                      auto guard = Guard();
                      navigator.replay.OnSecond();
                      const bool isSimulated = Present().nav.fix.simulated;
                      guard.unlock();
                      const bool isPlayed = IsRecordingPlayed();
                      const bool wasReal = !std::exchange(wasPlayed, isPlayed);
                      if (isPlayed && wasReal && !DemoMode().IsOn()) navigator.tour.OnSimulation();
                      navigator.tour.OnSecond(isSimulated || isPlayed);
                    }});

  WhenSaved<tGpsAlarmSettings>([&](auto& wanted) { navigator.Apply(wanted); });
  WhenSaved<tTrailRecording>([&](auto& wanted) { navigator.trail.Apply(wanted); });
  WhenSaved<tActiveTrail>([&](auto& wanted) { navigator.trail.Select(wanted.id); });
  WhenSaved<tLanguageSetting>([&](auto& wanted) { navigator.trail.NameIn(wanted.Used()); });
  Follow(navigator.timers.up);
  Follow(navigator.timers.down);
  Follow(navigator.timers.clock);

  using enum tStartUpStep;
  const auto storage = tComponent::DataStorage;
  system.startUp.Add({Resume, {storage}, {}, [&] { navigator.RestorePosition(); }});
  system.startUp.Add({Settings, {storage}, {}, [&] { navigator.ApplySettings(); }});
  system.startUp.Add({tStartUpStep::Navigation,
                      {storage, tComponent::Gps, tComponent::Navigation},
                      {Settings},
                      [&] { navigator.Attach(); }});
  AddUnitStep(tUnitMoment::PowerOffBegins, [] {
    Navigator().trail.Finish();
    GpsRuns().Flush();
  });

  AlarmManager().acknowledged.Listen([&](int alarm) {
    if (alarm == kAnchorAlarm) navigator.OnAnchorAlarmSeen();
  });
  DrawJobs().SetTrailPen(&navigator.trail);
  OrphanGoes().Listen([&](int waypoint) { navigator.OnWaypointDeleted(waypoint); });
  WaypointMoved().Listen([&](int waypoint) { navigator.OnWaypointChanged(waypoint); });
  DemoMode().Add({.begin = [&] {
    navigator.trail.Finish();  // what the user has is kept in a file, up to where he is
    navigator.StopNavigation();
    navigator.tour.OnDemoBegins();
  }});
}
