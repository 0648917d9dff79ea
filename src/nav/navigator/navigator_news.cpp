#include <algorithm>

#include "core/geo/great_circle.h"
#include "core/lengths.h"
#include "core/text/translate.h"
#include "host/clock.h"
#include "nav/gps/gps.h"
#include "nav/gps/lent_boat.h"
#include "nav/navigation/navigation.h"
#include "nav/navigator/navigator.h"
#include "nav/navigator/trip_meter.h"
#include "nav/nmea0183/send_sentences.h"
#include "services/alarms/alarm_id.h"
#include "services/demo/demo_mode.h"
#include "services/eventgen/event_generator.h"
#include "services/eventgen/housekeeping.h"
#include "services/eventgen/log_recorder.h"
#include "services/sensors/own_sensors.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_names.h"
#include "userdata/gps_runs.h"
#include "userdata/settings/last_position.h"

namespace {

bool IsReal(const tGpsFix& fix) { return fix.valid && !fix.simulated; }

/** Nobody knows how the boat has come there. The PC has slept, or a connection has kept old positions.
 *  A simulated boat has been put there by the user, or by a recording that begins or ends. */
bool IsGap(const tGpsFix& before, const tGpsFix& now) {
  constexpr int kLongestSeconds = 60;
  if (!now.simulated) return now.utc - before.utc > kLongestSeconds;
  constexpr double kRoundedMiles = 0.02;
  constexpr double kSparsestHours = 6.0 / 3600;  // between two positions of a recording
  const double knots = std::max(before.speedKnots, now.speedKnots);
  return RhumbDistanceNm(before.Position(), now.Position()) >
         kRoundedMiles + knots * kSparsestHours;
}

void OfferReadings(const tGpsFix& fix) {
  auto& values = OwnSensors().position.values;
  values.Set(kAltitudeData, 0, fix.altitudeFt, fix.valid && fix.is3D);
  values.Set(kLatitudeData, 0, fix.latitude, fix.valid);
  values.Set(kLongitudeData, 0, fix.longitude, fix.valid);
  values.Set(kPositionErrorData, 0, fix.positionErrorFt, fix.valid && fix.positionErrorFt > 0);
  values.Set(kSpeedData, 0, fix.speedKnots, fix.valid && fix.hasMotion);
  values.Set(kTrackData, 0, fix.course, fix.valid && fix.hasMotion);
}

/** Recordings on cards get the position beside what they record. */
void TellRecorders(const tGpsFix& fix, const tGpsTime& time) {
  const std::int32_t utc = time.utc.ToSeconds();
  const tMercatorPoint here(fix.Position());
  for (tLogRecorder* recorder : LogRecorders()) {
    recorder->SetPosition(here, fix.speedKnots, fix.course, fix.is3D, fix.altitudeFt);
  }
  GpsRuns().Update({.position = here,
                    .time = utc,
                    .speed = static_cast<float>(fix.speedKnots),
                    .course = static_cast<float>(fix.course / kRadiansPerDegree)},
                   static_cast<std::uint32_t>(host::TheClock().Milliseconds()),
                   time.local.ToSeconds() - utc);
}

}  // namespace

// ---- with every fix

void tNavigator::OnNavData(const tNavData& news) {
  tPresent& now = Present();
  auto guard = Guard();
  tNavData before = now.nav;
  if (news.fix.receiverPresent) receiver.OnData();
  if (IsReal(news.fix) || (news.fix.valid && news.fix.is3D)) now.isTimeSet = true;
  now.nav = news;
  now.nav.routeDistance = news.distance + route.RemainingAfterLeg();
  fixes.Judge(now.nav.fix, before.fix);
  const tGpsFix fix = now.nav.fix;

  if (IsReal(before.fix) && fix.simulated) tour.OnSimulation();
  if (IsReal(fix)) {
    now.lastFix = fix;
    now.lastFixMs = host::TheClock().Milliseconds();
    AskForLocalTime();
  }
  KeepPosition(fix);
  RecordMove(before.fix);
  OfferReadings(fix);
  compass.Update(fix.Position());
  now.variation = compass.variation;
  const tNavDestination& to = route.Destination();
  const std::pair leg(to.legFrom, to.legTo);
  bool isOtherWay = fix.valid && FindWay(fix);
  FollowLeg();
  isOtherWay |= leg != std::pair(to.legFrom, to.legTo);

  before.fix.utc = fix.utc;  // which no page shows
  const bool isNews = now.nav != before;
  const tGpsTime time = now.time;
  guard.unlock();
  if (isOtherWay) TellDestination();
  if (fix.valid) TellRecorders(fix, time);
  if (isNews) System().PostEvent(kNavigationEvent);
}

void tNavigator::AskForLocalTime() {
  constexpr int kFirstYearOfReceivers = 2002;  // until they know the date they say an earlier one
  const tPresent& now = Present();
  const bool knowsTime = now.time.utc.year >= kFirstYearOfReceivers;
  if (hasAskedForTime || !knowsTime || GPS().IsTimeZoneKnown()) return;
  // The unit asks for his language first, and then in that.
  if (kLanguageSetting.Load().language == tLanguage::NotSet) return;
  // Nor are his keys taken from what he is doing.
  if (ShownGroup().popups > 0) return;
  hasAskedForTime = true;
  Shell().OpenWindow(kTimeSettingsDialog);
}

void tNavigator::KeepPosition(const tGpsFix& fix) {
  if (!fix.valid) return;
  if (!fix.simulated) {
    kLastPosition.Save({fix.Position(), fix.altitudeFt, fix.course});
  } else if (DemoMode().IsOn()) {
    // So that the next demo begins where this one was.
    constexpr int kNowAndThenMs = 10000;
    const std::int64_t time = host::TheClock().Milliseconds();
    if (time < keptInDemoMs + kNowAndThenMs) return;
    keptInDemoMs = time;
    tLastPosition last = kLastPosition.Load();
    last.position = fix.Position();
    kLastPosition.Save(last);
  }
}

void tNavigator::RecordMove(const tGpsFix& before) {
  tGpsFix fix = Present().nav.fix;
  if (fix.IsOnlyShown()) fix.valid = false;  // the real boat is somewhere else
  const bool isConnected = fix.valid && before.valid && fix.simulated == before.simulated &&
                           !before.IsOnlyShown() && !IsGap(before, fix);
  constexpr double kNoise = 10 / kMetresPerNauticalMile;  // of a receiver
  const double step =
      GreatCircleDistanceNm(countedTo.lat, countedTo.lon, fix.latitude, fix.longitude);
  const double way = isConnected && step >= kNoise ? step : 0;
  if (way > 0 || !isConnected) countedTo = fix.Position();
  if (isConnected) {
    CountTripMove(way, fix.speedKnots);
    if (!fix.simulated && fix.speedKnots >= kSlowestTripKnots) UnitTotals().distance += way;
  }
  const bool isRecorded =
      !fix.simulated || kPageLayoutSettings.Load().use == tPageLayoutSettings::kMarine;
  if (isRecorded) trail.AddFix(fix, isConnected);
}

// ---- the way

bool tNavigator::FindWay(const tGpsFix& fix) {
  if (fix.simulated && IsBoatLent()) return false;
  const tGpsFix before = std::exchange(onWay, fix);
  const bool isPut = before.valid && fix.simulated && IsGap(before, fix);
  const bool wasReal = route.Destination().boat == tSailedBy::RealBoat;
  const bool isOther = route.OnPosition(fix, isPut);
  if (isOther) Present().hasLeg = false;
  if (!wasReal && !fix.simulated) alarms.Withdraw();
  return isOther;
}

void tNavigator::FollowLeg() {
  tPresent& now = Present();
  const tNavDestination& to = route.Destination();
  // News of the last leg may still be on their way.
  const bool isOurs = now.nav.legActive && to.isActive && now.nav.legStart == to.legFrom &&
                      now.nav.destination == to.legTo;
  if (!isOurs) return;
  now.hasLeg = true;
  if (kPageLayoutSettings.Load().use == tPageLayoutSettings::kDirectionsOnly) return;
  now.arrival = ArrivalTimes(now.nav, now.time.utc.ToSeconds());
  if (IsLegWatched()) CheckLeg();
}

bool tNavigator::IsLegWatched() const {
  const tGpsFix& fix = Present().nav.fix;
  // Whoever shows a simulator at anchor has been told that nobody watches that.
  const bool isPlayed = fix.IsOnlyShown() && route.Destination().isAnchor;
  return fix.valid && !route.IsManOverboard() && !isPlayed && !IsBoatLent();
}

void tNavigator::CheckLeg() {
  const bool isDemo = DemoMode().IsOn();
  const tNavDestination& to = route.Destination();
  tLegProgress progress = to.progress;
  const tLatLon here = Present().nav.fix.Position();
  if (!to.isAnchor && alarms.ComesBack(progress, Present().nav) && route.ComeBack(here)) return;
  const auto outcome = alarms.Check(progress, Present().nav,
                                    {.isQuiet = isDemo,
                                     .isAnchorLeft = route.HasLeftAnchor(),
                                     .hasRounded = route.HasRoundedMark(here)});
  route.SetProgress(progress);
  // In a shop the boat sails up and down the route.
  const bool turnsBack = isDemo && outcome == tLegAlarms::Arrived && route.TurnBack();
  if (outcome != tLegAlarms::UnderWay && !turnsBack) route.AdvanceLeg();
}

/** A boat that is played watches no anchor. Without a receiver somebody practises. */
void tNavigator::WarnOfUnwatchedAnchor() const {
  const auto guard = Guard();
  const tGpsFix& fix = Present().nav.fix;
  const bool isWatched = fix.valid && !fix.IsOnlyShown();
  if (alarms.Settings().anchorOn && !isWatched) System().RaiseAlarm(kAnchorUnwatchedAlarm);
}

/** The watch over an anchor that has been weighed would pass for that over the next one. */
void tNavigator::OnAnchorAlarmSeen() {
  {
    const auto guard = Guard();
    const tPresent& now = Present();
    const bool isAtAnchor = now.hasLeg && route.Destination().isAnchor;
    if (!isAtAnchor || !IsLegWatched() || !alarms.HasWeighedAnchor(now.nav)) return;
  }
  StopNavigation();
  System().RaiseAlarm(kNoticeAlarm, Tr("Anchor Alarm") + "\n" + Tr("Disabled"));
}

// ---- with every second

void tNavigator::OnTime(const tGpsTime& time) {
  {
    const auto guard = Guard();
    tPresent& now = Present();
    const std::int32_t utc = time.utc.ToSeconds();
    const bool isNewDay = utc / kSecondsPerDay != now.time.utc.ToSeconds() / kSecondsPerDay;
    if (isNewDay) compass.SetTime(utc);
    now.time = time;
    const tGpsFix& fix = now.nav.fix;
    if (fixes.OnSecond()) OnLostFix();
    receiver.OnSecond();
    timers.OnSecond(time.local.ToSeconds());
    if (fix.valid && !fix.IsOnlyShown()) CountTripSecond(fix.speedKnots);
  }
  TellPorts();
  System().PostEvent(kGpsSecondEvent);
}

void tNavigator::OnLostFix() {
  tGpsFix& fix = Present().nav.fix;
  const bool isAtAnchor = alarms.Settings().anchorOn;
  if (isAtAnchor && !fix.valid) {
    System().RaiseAlarm(kAnchorUnwatchedAlarm);  // until the sleeper comes
  } else if (isAtAnchor || IsReal(fix)) {
    System().RaiseAlarm(kPositionLostAlarm);
    fixes.AwaitNext();
  }
  Navigation().InvalidateFix();
  fix.valid = fix.is3D = fix.differential = false;
  trail.AddFix(fix, false);
  System().PostEvent(kNavigationEvent);
}

void tNavigator::TellPorts() {
  tNmeaOutput news;
  {
    const auto guard = Guard();
    const tPresent& now = Present();
    news.nav = now.nav;
    news.nav.legActive &= !route.Destination().IsAtAnchor();  // no way to steer
    news.utc = now.time.utc;
    news.variation = now.variation;
    news.satellites = now.satellites;
    news.correctionAge = now.corrections.age;
    news.referenceStation = now.corrections.referenceStation;
    news.arrived = route.Destination().progress.hasArrived;
    news.passed = route.Destination().progress.hasPassed;
    news.originIndex = route.PreviousPointIndex();
    news.destinationIndex = route.LegIndex();
    news.destinationName = route.Destination().name;
  }
  SendSentences(news);
}
