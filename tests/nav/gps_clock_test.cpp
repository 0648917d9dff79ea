#include "nav/gps/gps_clock.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <vector>

#include "core/settings_store.h"
#include "host/clock.h"
#include "nav/gps/daylight_rules.h"

namespace {

std::int32_t At(int year, int month, int day, int hour, int minute = 0, int second = 0) {
  tDateTime time;
  time.year = year;
  time.month = month;
  time.day = day;
  time.hour = hour;
  time.minute = minute;
  time.second = second;
  return time.ToSeconds();
}

class tPcClock : public host::Clock {
 public:
  std::int64_t Milliseconds() override { return usual.Milliseconds(); }
  std::int64_t UtcSeconds() override { return At(2026, 12, 27, 12); }
  std::int32_t ZoneOffset(std::int64_t utc) override { return usual.ZoneOffset(utc); }
  void SleepUntil(std::int64_t milliseconds) override { usual.SleepUntil(milliseconds); }

  host::Clock& usual = host::TheClock();
};

class GpsClock : public testing::Test {
 protected:
  GpsClock() { host::SetClock(&pc); }
  ~GpsClock() override { host::SetClock(&pc.usual); }
  void SetUp() override {
    SetSettingsStore(nullptr);
    clock.LoadZone();
    clock.SetUtc(kNow);
  }

  static constexpr int kHour = 3600;
  const std::int32_t kNow = At(2008, 1, 15, 1);
  tPcClock pc;
  tGpsClock clock;
};

TEST_F(GpsClock, FindsTheZoneByTheTimeThatTheUserEnters) {
  const struct {
    int entered, hours;
  } cases[] = {{9 * kHour + 7 * 60, 9}, {-5 * kHour - 300, -5}, {16 * kHour, -8}, {0, 0}};
  clock.OnReceiverTime(tDateTime(kNow));
  for (const auto& c : cases) {
    clock.SetLocal(kNow + c.entered);
    EXPECT_EQ(clock.Local() - kNow, c.hours * kHour) << c.entered;
  }
}

TEST_F(GpsClock, GoesByThePcsZoneUntilTheUserTellsHis) {
  setenv("TZ", "America/New_York", 1);
  tzset();
  const tGpsClock fresh;
  const std::pair<std::int32_t, int> cases[] = {
      {At(2026, 3, 8, 6), -5},
      {At(2026, 3, 8, 7), -4},  // summer time begins in that hour
      {At(2026, 11, 1, 4), -4},
      {At(2026, 11, 1, 7), -5}};
  for (const auto& [utc, hours] : cases) {
    EXPECT_EQ(fresh.LocalAt(utc) - utc, hours * kHour) << tDateTime(utc).month;
    EXPECT_EQ(fresh.OffsetAt(utc + hours * kHour), hours * kHour) << tDateTime(utc).month;
  }
  // Midnights that do not exist, or come twice, belong to the clock of the day before.
  const struct {
    const char* zone;
    std::int32_t midnight;
    int hours;
  } changes[] = {{"America/Santiago", At(2026, 9, 6, 0), -4},
                 {"Atlantic/Azores", At(2026, 10, 25, 0), 0}};
  for (const auto& change : changes) {
    setenv("TZ", change.zone, 1);
    tzset();
    EXPECT_EQ(fresh.OffsetAt(change.midnight), change.hours * kHour) << change.zone;
  }
  unsetenv("TZ");
  tzset();
}

TEST_F(GpsClock, WaitsForAReceiverToRoundTheZone) {
  const std::int32_t entered = kNow + 2 * kHour + 100;
  clock.SetLocal(entered);
  EXPECT_EQ(clock.Local(), entered);
  EXPECT_EQ(kZoneOffset.LoadStored()->source, tZoneOffset::Entered);
  // The unit's own clock was five minutes slow.
  clock.OnReceiverTime(tDateTime(kNow + 300));
  EXPECT_EQ(clock.Local(), kNow + 300 + 2 * kHour);
  EXPECT_EQ(kZoneOffset.LoadStored()->source, tZoneOffset::Told);
}

TEST_F(GpsClock, ADateThatTheUserSetsIsNoZone) {
  constexpr std::int32_t kMonth = 30 * kSecondsPerDay;
  for (const int hours : {-10, -4, 0, 9, 13}) {
    SCOPED_TRACE(hours);
    SetSettingsStore(nullptr);
    tGpsClock pc;
    pc.LoadZone();
    pc.SetUtc(kNow);
    pc.SetZone(hours * kHour);
    pc.SetLocal(pc.Local() + kMonth);
    EXPECT_EQ(pc.Utc(), kNow + kMonth);
    EXPECT_EQ(pc.Local(), kNow + kMonth + hours * kHour);

    tGpsClock restarted;
    restarted.SetUtc(kNow);
    for (int i = 0; i < 2; ++i) restarted.LoadZone();
    EXPECT_EQ(restarted.Utc(), kNow + kMonth);
    restarted.SetUtc(kNow);
    EXPECT_EQ(kZoneOffset.LoadStored()->utcMoved, 0) << "the date of then is out of date";
    restarted.OnReceiverTime(tDateTime(kNow + 60));
    EXPECT_EQ(restarted.Local(), kNow + 60 + hours * kHour);
    restarted.LoadZone();
    EXPECT_EQ(restarted.Utc(), kNow + 60);
    restarted.SetLocal(restarted.Local() + kMonth);
    EXPECT_EQ(restarted.Local(), kNow + 60 + hours * kHour) << "a receiver knows the date";
  }
  // As units have stored it.
  kZoneOffset.Save({kMonth - 4 * kHour, tZoneOffset::Entered});
  clock.LoadZone();
  EXPECT_EQ(clock.Utc(), kNow + kMonth);
  EXPECT_EQ(clock.Local(), kNow + kMonth - 4 * kHour);
}

TEST_F(GpsClock, ADateBeyondTheDateLineIsTakenAsEntered) {
  clock.OnReceiverTime(tDateTime(kNow));
  clock.SetZone(-11 * kHour);
  clock.SetLocal(clock.Local() + kSecondsPerDay);
  EXPECT_EQ(clock.Local(), kNow + 13 * kHour);
}

TEST_F(GpsClock, WhoPutsMinutesRightKeepsThePcsTimeAndItsSummerTime) {
  setenv("TZ", "Europe/Berlin", 1);
  tzset();
  clock.SetLocal(clock.Local() + 180);
  EXPECT_FALSE(clock.IsZoneKnown());
  tGpsClock restarted;
  restarted.SetUtc(kNow);
  restarted.LoadZone();
  const std::int32_t june = At(2008, 6, 15, 12);
  EXPECT_EQ(restarted.Local(), kNow + kHour + 180);
  EXPECT_EQ(restarted.LocalAt(june), june + 2 * kHour);
  restarted.OnReceiverTime(tDateTime(kNow));
  EXPECT_EQ(restarted.Local(), kNow + kHour);
  unsetenv("TZ");
  tzset();
}

TEST_F(GpsClock, WithoutAReceiverAnotherDayHasItsOwnHoursAndAnHourAloneIsThatOfAnotherZone) {
  setenv("TZ", "America/New_York", 1);
  tzset();
  const std::int32_t now = At(2008, 1, 15, 23, 30);  // in New York, where it is 4:30 UTC
  const struct {
    const char* what;
    std::vector<std::int32_t> set;  // one after the other
    std::int32_t utc;
    bool isPcs;
  } cases[] = {
      {"a summer's departure", {At(2008, 7, 15, 8)}, At(2008, 7, 15, 12), true},
      {"two hours later", {At(2008, 7, 15, 8), At(2008, 7, 15, 10)}, At(2008, 7, 15, 14), true},
      {"tomorrow", {At(2008, 1, 16, 8)}, At(2008, 1, 16, 13), true},
      {"and back", {At(2008, 7, 15, 8), now}, now + 5 * kHour, true},
      {"Seattle", {now - 3 * kHour}, now + 5 * kHour, false},
      {"Halifax", {now + kHour}, now + 5 * kHour, false},
      {"Halifax, with today's date", {now + kHour - kSecondsPerDay}, now + 5 * kHour, false},
      {"which is put right", {now + kHour - kSecondsPerDay, now + kHour}, now + 5 * kHour, false},
      {"six hours ahead, by a fast watch", {now + 6 * kHour + 120}, now + 5 * kHour, false},
      {"his own time again", {now - 3 * kHour, now}, now + 5 * kHour, true},
      {"by the hour alone", {now + kHour, now + kSecondsPerDay}, now + 5 * kHour, true}};
  for (const auto& c : cases) {
    SetSettingsStore(nullptr);
    tGpsClock pcs;
    pcs.LoadZone();
    pcs.SetUtc(now + 5 * kHour);
    for (const std::int32_t local : c.set) pcs.SetLocal(local);
    EXPECT_EQ((pcs.Local() - c.set.back()) % kSecondsPerDay, 0) << c.what;
    EXPECT_EQ(pcs.Utc(), c.utc) << c.what;
    EXPECT_EQ(pcs.IsZoneKnown(), !c.isPcs) << c.what;
  }
  unsetenv("TZ");
  tzset();
}

TEST_F(GpsClock, ADateOfTheOtherSeasonKeepsTheHour) {
  kTimeZoneSettings.Save({0, {}});  // United States
  clock.LoadZone();
  clock.SetZone(-5 * kHour);
  clock.SetLocal(At(2008, 7, 14, 20));
  EXPECT_EQ(clock.Local(), At(2008, 7, 14, 20));
  EXPECT_EQ(clock.Utc(), At(2008, 7, 15, 0));
}

TEST_F(GpsClock, KeepsAZoneWhenTheTrueTimeComes) {
  clock.SetZone(2 * kHour);
  clock.OnReceiverTime(tDateTime(kNow + 7 * kHour));
  EXPECT_EQ(clock.Local(), kNow + 9 * kHour);
}

TEST_F(GpsClock, FollowsReceiversThatKnowTheDate) {
  clock.OnReceiverTime(tDateTime(At(2001, 12, 31, 0)));
  EXPECT_EQ(clock.Utc(), kNow);
  tDateTime rolledOver;
  rolledOver.year = 2099;
  clock.OnReceiverTime(rolledOver);
  EXPECT_EQ(clock.Utc(), kNow);
  clock.OnReceiverTime(tDateTime(kNow + 7), true);
  EXPECT_EQ(clock.Utc(), kNow + 7) << "an estimate starts the clock";
  clock.OnReceiverTime(tDateTime(kNow + 99), true);
  EXPECT_EQ(clock.Utc(), kNow + 7) << "and does no more";
  clock.OnReceiverTime(tDateTime(kNow + 10));
  EXPECT_EQ(clock.Utc(), kNow + 10) << "3 s: it jumps";
  for (int i = 0; i < 40; ++i) clock.OnReceiverTime(tDateTime(kNow + 12));
  EXPECT_EQ(clock.Utc(), kNow + 11) << "2 s: 50 ms a fix";
}

TEST_F(GpsClock, PutsARunOverCountOfWeeksRight) {
  const struct {
    std::int32_t said, taken;
  } cases[] = {{At(2007, 5, 13, 12), At(2026, 12, 27, 12)},
               {At(2007, 5, 14, 18), At(2026, 12, 28, 18)},
               {At(2007, 5, 23, 12), At(2007, 5, 23, 12)},
               {At(2026, 12, 1, 12), At(2026, 12, 1, 12)}};
  for (const auto& c : cases) {
    clock.OnReceiverTime(tDateTime(c.said));
    EXPECT_EQ(clock.Utc(), c.taken);
  }
}

TEST_F(GpsClock, KeepsSummerTime) {
  clock.OnReceiverTime(tDateTime(kNow));
  clock.SetLocal(kNow - 5 * kHour);
  const struct {
    int rule;
    std::int32_t utc;
    int hours;
  } cases[] = {
      {0, At(2006, 3, 20, 12), -5},  // the United States before and from 2007
      {0, At(2006, 4, 20, 12), -4}, {0, At(2008, 3, 20, 12), -4},
      {1, At(2008, 3, 20, 12), -5}, {5, At(2008, 1, 20, 12), -4},  // Australia, across the new year
      {26, At(2008, 7, 20, 12), -5}};
  for (const auto& c : cases) {
    kTimeZoneSettings.Save({.selection = c.rule, .ownRule = {}});
    clock.LoadZone();
    EXPECT_EQ(clock.LocalAt(c.utc) - c.utc, c.hours * kHour) << c.rule << " " << c.utc;
  }
  // Entered in summer, the zone is still that of winter.
  kTimeZoneSettings.Save({.selection = 1, .ownRule = {}});
  clock.LoadZone();
  clock.SetUtc(At(2008, 7, 1, 12));
  clock.SetLocal(At(2008, 7, 1, 14));
  EXPECT_EQ(clock.LocalAt(At(2008, 12, 1, 12)), At(2008, 12, 1, 13));
  clock.SetLocal(At(2008, 1, 1, 14));
  EXPECT_EQ(clock.Local(), At(2008, 7, 1, 14)) << "a date of the other season moves no hour";
}

TEST_F(GpsClock, ASmallCorrectionInTheHourThatComesTwiceKeepsTheZone) {
  clock.OnReceiverTime(tDateTime(kNow));
  clock.SetLocal(kNow - 5 * kHour);
  kTimeZoneSettings.Save({.selection = 0, .ownRule = {}});
  clock.LoadZone();
  for (const int utcHour : {5, 6}) {
    clock.SetUtc(At(2008, 11, 2, utcHour, 30));
    clock.SetLocal(At(2008, 11, 2, 1, 32));
    EXPECT_EQ(clock.Local(), At(2008, 11, 2, 1, 30)) << utcHour;
    EXPECT_EQ(clock.LocalAt(kNow), kNow - 5 * kHour) << utcHour;
  }
}

TEST_F(GpsClock, KnowsOtherDaysByTheirOwnSummerTime) {
  clock.OnReceiverTime(tDateTime(kNow));
  clock.SetLocal(kNow - 5 * kHour);
  kTimeZoneSettings.Save({0, {}});  // United States
  clock.LoadZone();
  EXPECT_EQ(clock.OffsetAt(At(2008, 1, 15, 12)), -5 * kHour);
  EXPECT_EQ(clock.OffsetAt(At(2008, 7, 15, 12)), -4 * kHour);
  for (std::int32_t utc = At(2008, 3, 8, 0); utc < At(2008, 3, 10, 0); utc += 1800) {
    EXPECT_EQ(clock.OffsetAt(clock.LocalAt(utc)), clock.LocalAt(utc) - utc);
  }
}

/** By the zone data of this computer. A year that is over: no country changes its law any more. */
TEST(DaylightRules, AreThoseOfTheCountries) {
  const std::pair<std::string_view, const char*> zones[] = {
      {"United States", "America/New_York"},
      {"European Union", "Europe/Berlin"},
      {"European Union", "Europe/Athens"},
      {"European Union", "Atlantic/Azores"},
      {"United Kingdom", "Europe/London"},
      {"Canada", "America/Halifax"},
      {"Mexico", "America/Mexico_City"},
      {"Australia", "Australia/Sydney"},
      {"Australia - Tasmania", "Australia/Hobart"},
      {"Brazil", "America/Sao_Paulo"},
      {"Chile", "America/Santiago"},
      {"Cuba", "America/Havana"},
      {"Egypt", "Africa/Cairo"},
      {"Falklands", "Atlantic/Stanley"},
      {"Fiji", "Pacific/Fiji"},
      {"Former states of USSR", "Europe/Moscow"},
      {"Greenland", "America/Nuuk"},
      {"Iraq", "Asia/Baghdad"},
      {"Israel", "Asia/Jerusalem"},
      {"Lebanon, Kirgizstan", "Asia/Beirut"},
      {"Mongolia", "Asia/Ulaanbaatar"},
      {"Namibia", "Africa/Windhoek"},
      {"New Zealand", "Pacific/Auckland"},
      {"Paraguay", "America/Asuncion"},
      {"Syria", "Asia/Damascus"},
      {"Tonga", "Pacific/Tongatapu"},
  };  // not Palestine, whose summer time stops for Ramadan
  for (const auto& [country, name] : zones) {
    const auto rule = std::ranges::find(DaylightRules(), country, &tDaylightRule::name);
    ASSERT_NE(rule, DaylightRules().end()) << country;
    const int selection = static_cast<int>(rule - DaylightRules().begin());
    setenv("TZ", name, 1);
    tzset();
    for (std::int32_t utc = At(2025, 1, 2, 0); utc < At(2025, 12, 31, 0); utc += 1800) {
      constexpr std::time_t kYear2000 = 946684800;
      const std::time_t moment = kYear2000 + utc;
      std::tm there = {};
      localtime_r(&moment, &there);
      const int summer = there.tm_isdst > 0 ? 3600 : 0;
      const auto zone = static_cast<std::int32_t>(there.tm_gmtoff - summer);
      ASSERT_EQ(DaylightSaving({selection, {}}, tDateTime(utc + zone), zone), summer)
          << name << ", " << there.tm_mon + 1 << '/' << there.tm_mday << ' ' << there.tm_hour;
    }
  }
  unsetenv("TZ");
  tzset();
}

}  // namespace
