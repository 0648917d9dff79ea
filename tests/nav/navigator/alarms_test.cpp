#include <gtest/gtest.h>

#include <cmath>

#include "bench/task_bench.h"
#include "nav/gps/gps.h"
#include "nav/navigator/arrival_times.h"
#include "nav/navigator/fix_watch.h"
#include "nav/navigator/leg_alarms.h"
#include "nav/navigator/user_timers.h"
#include "services/alarm_notes.h"
#include "userdata/data_storage_proxy.h"

namespace {

class NavigatorAlarms : public testing::Test {
 protected:
  NavigatorAlarms() { tDataStorageProxy::SetStore(nullptr); }
  tAlarmNotes notes;
};

// "+14" arrival, "+15" off course, "+16" passed, "+17" anchor; "-" takes one back.
TEST_F(NavigatorAlarms, WarnOnceUntilTheReasonHasGone) {
  using enum tLegAlarms::tOutcome;
  struct {
    double distance, crossTrackError, alongTrack;
    const char* notes;
    tLegAlarms::tOutcome outcome;
  } const cases[] = {
      {5, 0.1, 5, "", UnderWay},       {5, -0.2, 5, "+15", UnderWay}, {5, 0.3, 5, "", UnderWay},
      {5, 0.17, 5, "", UnderWay},      {5, 0.1, 5, "-15", UnderWay},  {0.2, 0, 0.2, "", UnderWay},
      {0.08, 0, 0.08, "+14", Arrived}, {0.08, 0, -0.08, "", Arrived}, {0.1, 0, -0.1, "", UnderWay},
      {0.1, 0, -0.1, "", Passed},      {0.08, 0, -0.08, "", Arrived}, {0.2, 0, 0.2, "", UnderWay},
      {0.08, 0, 0.08, "+14", Arrived},
  };
  tLegAlarms alarms;
  tLegProgress leg;
  tNavData data;
  for (const auto& c : cases) {
    ++data.fix.utc;
    data.distance = c.distance;
    data.crossTrackError = c.crossTrackError;
    data.alongTrack = c.alongTrack;
    EXPECT_EQ(alarms.Check(leg, data, {}), c.outcome) << c.distance;
    EXPECT_EQ(notes.Take(), c.notes) << c.distance << ' ' << c.crossTrackError;
  }
}

TEST_F(NavigatorAlarms, WhoHasBeenAtHisMarkIsOnCourseAgainAMileNearer) {
  using enum tLegAlarms::tOutcome;
  struct {
    double distance, crossTrackError, vmg;
    const char* notes;
    tLegAlarms::tOutcome outcome;
    const char* what;
    bool comesBack = false, wasOff = false;
  } const cases[] = {{3, 0.3, 5, "+15", UnderWay, "on the way there"},
                     {0.08, 0, 5, "-15 +14", Arrived, "home"},
                     {3, 2, -5, "", UnderWay, "at his pots"},
                     {2.99, 2, 5, "", UnderWay, "from pot to pot"},
                     {2.9, 2, 5, "", UnderWay, "back from there", true},
                     {2.8, 0, 5, "", UnderWay, "on the new line"},
                     {2.5, 0.2, 5, "", UnderWay, "tacking", true},
                     {2.1, 0, 5, "", UnderWay, "a mile nearer"},
                     {2, 0.2, 5, "+15", UnderWay, "off his course after a restart", false, true},
                     {-0.5, 0, -5, "-15", UnderWay, "beyond his mark"},
                     {-0.6, 0, -5, "", Passed, "which is no news to him"}};
  tLegAlarms alarms;
  tLegProgress leg;
  tNavData data;
  for (const auto& c : cases) {
    if (c.wasOff) alarms = {};
    ++data.fix.utc;
    data.distance = std::abs(c.distance);
    data.alongTrack = c.distance;
    data.crossTrackError = c.crossTrackError;
    data.vmg = c.vmg;
    EXPECT_EQ(alarms.ComesBack(leg, data), c.comesBack) << c.what;
    EXPECT_EQ(alarms.Check(leg, data, {}), c.outcome) << c.what;
    EXPECT_EQ(notes.Take(), c.notes) << c.what;
  }
}

TEST_F(NavigatorAlarms, OneWrongFixPassesNothing) {
  using enum tLegAlarms::tOutcome;
  tLegAlarms alarms;
  const auto check = [&](tLegProgress& leg, int second, double alongTrack, tLatLon mark = {},
                         bool hasRounded = false) {
    tNavData data;
    data.destination = mark;
    data.fix.utc = second;
    data.distance = 1;
    data.alongTrack = alongTrack;
    return alarms.Check(leg, data, {.hasRounded = hasRounded});
  };
  tLegProgress leg;
  EXPECT_EQ(check(leg, 1, -1), UnderWay);
  EXPECT_EQ(check(leg, 1, -1), UnderWay) << "the same fix, told again";
  EXPECT_EQ(check(leg, 2, 1), UnderWay);
  EXPECT_EQ(check(leg, 3, -1), UnderWay);
  EXPECT_EQ(notes.Take(), "");
  EXPECT_EQ(check(leg, 4, -1), Passed);
  EXPECT_EQ(notes.Take(), "+16");
  EXPECT_TRUE(leg.hasPassed);
  EXPECT_EQ(check(leg, 5, 1), UnderWay);
  EXPECT_FALSE(leg.hasPassed) << "the autopilot steers there once more";

  tLegProgress first, second;
  EXPECT_EQ(check(first, 8, -1), UnderWay);
  EXPECT_EQ(check(second, 9, -1, tLatLon::Degrees(50, 1)), UnderWay) << "of another mark";
  EXPECT_EQ(check(first, 10, 1, {}, true), UnderWay);
  EXPECT_EQ(check(first, 11, 1, {}, true), Passed) << "which never lay abeam";
}

TEST_F(NavigatorAlarms, AnchorWatchLooksAtNothingElse) {
  tLegAlarms alarms;
  tLegProgress leg;
  alarms.Set({.anchorOn = true, .anchorRadius = 0.1}, leg.raised);
  for (const auto& [distance, expected] :
       {std::pair{0.05, ""}, {0.1, "+17"}, {0.2, ""}, {0.5, "+17"}, {0.095, ""}, {0.09, "-17"}}) {
    tNavData data;
    data.distance = data.crossTrackError = distance;
    EXPECT_EQ(alarms.Check(leg, data, {}), tLegAlarms::UnderWay);
    EXPECT_EQ(notes.Take(), expected) << distance;
  }
}

TEST_F(NavigatorAlarms, ComeAgainAfterAMinuteInsideTheirLimit) {
  for (const bool isAnchor : {true, false}) {
    const std::string alarm = isAnchor ? "17" : "15";
    tGpsAlarmSettings settings{
        .anchorOn = isAnchor, .anchorRadius = 1, .offCourseOn = !isAnchor, .offCourseLimit = 1};
    tLegAlarms alarms;
    tLegProgress leg;
    alarms.Set(settings, leg.raised);
    notes.Take();
    const auto after = [&](int ms, double miles) {
      bench::Wait(ms);
      tNavData data;
      data.crossTrackError = miles;
      data.distance = data.alongTrack = isAnchor ? miles : 5;
      alarms.Check(leg, data, {});
      return notes.Take();
    };
    EXPECT_EQ(after(0, 1.1), "+" + alarm);
    EXPECT_EQ(after(50000, 0.95), "");
    EXPECT_EQ(after(5000, 1.1), "") << "she swings";
    EXPECT_EQ(after(55000, 0.95), "");
    EXPECT_EQ(after(5000, 0.95), "-" + alarm);
    EXPECT_EQ(after(1000, 1.1), "+" + alarm);

    settings.anchorRadius = settings.offCourseLimit = 1.05;
    alarms.Set(settings, leg.raised);
    EXPECT_EQ(notes.Take(), "-" + alarm) << "another limit";
    EXPECT_EQ(after(0, 1.1), "+" + alarm);

    settings.anchorOn = settings.offCourseOn = false;
    alarms.Set(settings, leg.raised);
    EXPECT_EQ(notes.Take(), "-" + alarm) << "switched off";
  }
}

tGpsFix Fix(bool isValid, tDifferentialMode mode = tDifferentialMode::None) {
  tGpsFix fix;
  fix.valid = fix.is3D = isValid;
  fix.differential = mode != tDifferentialMode::None;
  fix.differentialMode = mode;
  return fix;
}

// "+10" position lost, "+11" acquired; "+12" "+13" the same by a beacon, "+29" "+30" by WAAS.
TEST_F(NavigatorAlarms, TellWhenThePositionComesAndGoes) {
  using enum tDifferentialMode;
  tGpsFix simulated = Fix(true);
  simulated.simulated = true;
  struct {
    tGpsFix news;
    const char* notes;
    bool isValid, isDifferential;
  } const cases[] = {
      {Fix(false), "", false, false},
      {Fix(true), "+11", true, false},
      {Fix(true, Beacon), "+13", true, true},
      {Fix(true), "", true, true},
      {Fix(true, Beacon), "", true, true},
      {Fix(true), "", true, true},
      {Fix(true), "+12", true, false},
      {Fix(true, Satellite), "+30", true, true},
      {Fix(false), "", true, true},
      {simulated, "+10", true, false},
      {Fix(true, Satellite), "+30", true, true},
      {Fix(true), "", true, true},
      {Fix(true), "+29", true, false},
  };
  tFixWatch watch;
  tGpsFix last;
  for (int i = 0; const auto& c : cases) {
    tGpsFix now = c.news;
    watch.Judge(now, last);
    EXPECT_EQ(notes.Take(), c.notes) << i;
    EXPECT_EQ(now.valid, c.isValid) << i;
    EXPECT_EQ(now.differential, c.isDifferential) << i++;
    last = now;
  }

  int seconds = 1;
  while (!watch.OnSecond()) ++seconds;
  EXPECT_EQ(seconds, 5) << "without a fix";
  EXPECT_FALSE(watch.OnSecond()) << "it is lost once";

  kGpsAlarmSettings.Save({.anchorOn = true});
  tGpsFix played = simulated;
  watch.Judge(played, Fix(true));
  EXPECT_EQ(notes.Take(), "+44") << "nobody watches the anchor";

  kWaasRequirement.Save({true});
  tGpsFix poor = Fix(true);
  watch.Judge(poor, {});
  EXPECT_FALSE(poor.valid);
}

std::int32_t At(int hour, int minute, int second) {
  return 3000 * kSecondsPerDay + (hour * 60 + minute) * 60 + second;
}

TEST_F(NavigatorAlarms, AlarmClockRingsWhateverTheClockDoes) {
  struct {
    std::int32_t before, now;
    bool rings;
  } const cases[] = {
      {At(7, 29, 59), At(7, 30, 0), true},
      {At(7, 30, 0), At(7, 30, 1), false},
      {At(7, 29, 58), At(7, 30, 2), true},
      {At(6, 59, 59), At(8, 0, 0), true},
      {At(7, 31, 0), At(7, 29, 0), false},
      {At(7, 31, 0), At(7, 30, 0), true},
      {0, At(7, 31, 0), false},
      {At(7, 30, 0) - kSecondsPerDay, At(7, 29, 0), false},
  };
  for (const auto& c : cases) {
    tUserTimers timers;
    timers.clock = {.on = true, .minute = 30, .hour = 7};
    timers.OnSecond(c.before);
    notes.Take();
    timers.OnSecond(c.now);
    EXPECT_EQ(notes.Take(), c.rings ? "+25" : "") << c.before << ' ' << c.now;
  }
}

TEST_F(NavigatorAlarms, TimersCountTheTimeThatPasses) {
  bench::Wait(0);  // from here on the clock is turned by hand
  tUserTimers timers;
  timers.up = {.running = true, .alarmOn = true, .alarmAt = 2};
  timers.down = {.running = true, .alarmOn = true, .start = 3, .remaining = 3};
  std::string all;
  for (int i = 1; i <= 4; ++i) {
    bench::Wait(1000);
    timers.OnSecond(i);
    timers.OnSecond(i + 5000);  // a receiver sets the clock
    all += notes.Take() + ".";
  }
  EXPECT_EQ(all, ".+24.+23..");
  EXPECT_EQ(timers.down.remaining, 0);

  timers.up = {.running = true, .alarmOn = true, .alarmAt = 60};
  timers.down = {.running = true, .alarmOn = true, .start = 90, .remaining = 90};
  bench::Wait(100'000);  // the PC has slept
  timers.OnSecond(5100);
  EXPECT_EQ(notes.Take(), "+23 +24");
  EXPECT_EQ(timers.up.elapsed, 100);

  constexpr int kNight = 8 * 3600;
  timers.clock = {.on = true, .hour = 7};
  timers.OnSecond(kSecondsPerDay);
  bench::Wait(1000 * kNight);
  timers.OnSecond(kSecondsPerDay + kNight);
  EXPECT_EQ(notes.Take(), "+25") << "it has slept past seven";
  timers.OnSecond(2 * kSecondsPerDay);
  bench::Wait(1000);
  timers.OnSecond(2 * kSecondsPerDay + kNight);
  EXPECT_EQ(notes.Take(), "") << "a receiver has put the clock right";
}

TEST(ArrivalTimes, AreCappedWhereTheBoatGetsNoNearer) {
  GPS().SetZone(3600);
  tNavData data;
  data.distance = 5;
  data.routeDistance = 20;
  data.timeToGo = 1800;
  data.vmg = 10;
  const tArrivalTimes times = ArrivalTimes(data, 1000);
  EXPECT_EQ(times.leg.utc, tDateTime(2800));
  EXPECT_EQ(times.route.secondsToGo, 7200);
  EXPECT_EQ(times.route.local, tDateTime(11800));
  for (const double vmg : {0.0, -3.0, 1e-12, std::nan("")}) {
    data.vmg = vmg;
    data.timeToGo = tNavCalculator::kUnknownTime;
    const tArrivalTimes never = ArrivalTimes(data, 1000);
    EXPECT_EQ(never.leg.secondsToGo, 360000) << vmg;
    EXPECT_EQ(never.route.secondsToGo, 360000) << vmg;
  }
}

}  // namespace
