#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

#include "bench/window_bench.h"
#include "core/text/date_text.h"
#include "dialogs/setup/daylight_region.h"
#include "dialogs/setup/system_dialogs.h"
#include "nav/gps/gps.h"
#include "nav/present.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/formatted_entry.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

constexpr int kHour = 3600;

std::int32_t Noon(int year, int month, int day) {
  tDateTime time;
  time.year = year;
  time.month = month;
  time.day = day;
  time.hour = 12;
  return time.ToSeconds();
}

class TimeSettings : public testing::Test {
 protected:
  TimeSettings() {
    static const bool isStarted = (StartGps(), true);
    (void)isStarted;
    if (!HasWindow(kScreenDialog)) AddSystemDialogs();
    SetZoneOfPc("UTC");
    Reset(Noon(2008, 1, 15), 50, 10);
  }
  ~TimeSettings() override {
    unsetenv("TZ");
    tzset();
  }
  static void SetZoneOfPc(const char* name) {
    setenv("TZ", name, 1);
    tzset();
  }
  static void Reset(std::int32_t utc, double latitude, double longitude) {
    SetSettingsStore(nullptr);
    TellOwner(tTimeZoneSettings{});
    GPS().SetUtc(utc);
    tGpsFix& seen = Present().lastFix;
    seen.valid = true;
    seen.SetPosition(tLatLon::Degrees(latitude, longitude));
  }
  tWindow& Open() { return *bench.OpenByKey({kDialogWindow, 2013}); }
  /** From the time down to the button and through it. */
  tWindow& OpenDaylightSaving() {
    Open();
    bench.Press("DOWN*4 ENT");
    return *bench.Top();
  }
  static std::string TimeIn(const tWindow& window) {
    return window.Control<tFormattedEntry>(0).GetText().ToUtf8();
  }

  tWindowBench bench;
};

TEST_F(TimeSettings, GuessesTheZoneByThePosition) {
  const struct {
    double latitude, longitude;
    int month, hours, selection;
    const char* rule;
  } cases[] = {
      {50, 10, 1, 1, 1, "European Union"},     {50, 10, 7, 2, 1, "European Union"},
      {40, 7.5, 1, 1, 1, "European Union"},    {40, -7.5, 1, -1, 1, "European Union"},
      {40, -4, 1, 0, 1, "European Union"},     {21, -157, 7, -10, 26, ""},
      {-17, -179.6, 7, 12, 12, "Fiji"},        {-42, 147, 1, 11, 6, "Australia - Tasmania"},
      {37.9, 23.7, 7, 3, 1, "European Union"}, {0, 100, 7, 7, 26, ""}};
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << c.latitude << ", " << c.longitude);
    Reset(Noon(2008, c.month, 15), c.latitude, c.longitude);
    const tWindow& screen = Open();
    EXPECT_EQ(GPS().Local() - GPS().Utc(), c.hours * kHour);
    tFormattedEntry expected(tRect{});
    expected.SetFormat(tTimeFormat::Hours12);
    expected.SetTime(tDateTime(GPS().Local()));
    EXPECT_EQ(TimeIn(screen), expected.GetText().ToUtf8());
    EXPECT_EQ(kTimeZoneSettings.LoadStored()->selection, c.selection);
    EXPECT_EQ(screen.Control(15).GetLabel(), c.rule);
    bench.Press("EXIT");
  }
}

TEST(DaylightRegion, IsThatOfTheCoast) {
  constexpr int kNone = tTimeZoneSettings::kNoDaylightSaving;
  const struct {
    const char* place;
    double latitude, longitude;
    int selection;
  } cases[] = {{"Piraeus", 37.94, 23.64, 1},
               {"Rhodes", 36.45, 28.23, 1},
               {"Palermo", 38.13, 13.37, 1},
               {"Cagliari", 39.21, 9.11, 1},
               {"Valletta", 35.9, 14.5, 1},
               {"Lisbon", 38.7, -9.2, 1},
               {"Gibraltar", 36.13, -5.35, 1},
               {"Las Palmas", 28.14, -15.42, 1},
               {"Horta", 38.53, -28.63, 1},
               {"Limassol", 34.67, 33.04, 1},
               {"Saint John's", 47.56, -52.71, 3},
               {"Sydney, Nova Scotia", 46.14, -60.2, 3},
               {"Charlottetown", 46.23, -63.12, 3},
               {"Port Isabel", 26.07, -97.21, 0},
               {"Sydney", -33.86, 151.2, 5},
               {"Adelaide", -34.8, 138.5, 5},
               {"Tangier", 35.79, -5.8, kNone},
               {"Tunis", 36.8, 10.3, kNone},
               {"Algiers", 36.78, 3.07, kNone},
               {"Istanbul", 41.01, 28.98, kNone},
               {"Izmir", 38.43, 27.14, kNone},
               {"Bodrum", 37.03, 27.43, kNone},
               {"Kaliningrad", 54.7, 20.5, kNone},
               {"Reykjavik", 64.15, -21.94, kNone},
               {"Guaymas", 27.92, -110.9, kNone},
               {"Whitsundays", -20.26, 148.72, kNone},
               {"Darwin", -12.46, 130.84, kNone},
               {"Fremantle", -32.05, 115.74, kNone},
               {"Kirkenes", 69.73, 30.05, 1},
               {"Odesa", 46.49, 30.74, 1},
               {"Sevastopol", 44.62, 33.52, kNone},
               {"Haifa", 32.82, 35, 16},
               {"Beirut", 33.9, 35.5, 17},
               {"Alexandria", 31.2, 29.9, 10},
               {"Arica", -18.47, -70.32, 8},
               {"Punta Arenas", -53.16, -70.9, kNone},
               {"Hanga Roa", -27.15, -109.4, 8},
               {"Chatham", -43.95, -176.5, 20},
               {"George Town", 19.3, -81.4, kNone},
               {"Santiago", 19.98, -75.87, 9},
               {"Port-au-Prince", 18.6, -72.3, 0},
               {"Grand Turk", 21.46, -71.15, 0},
               {"Ceuta", 35.89, -5.31, 1},
               {"Melilla", 35.29, -2.93, 1},
               {"Longyearbyen", 78.2, 15.6, 1},
               {"Norfolk Island", -29, 168, 5},
               {"Port Angeles", 48.13, -123.44, 0},
               {"Victoria", 48.42, -123.37, kNone},
               {"Friday Harbor", 48.54, -123, 3},
               {"Saturna", 48.8, -123.2, kNone},
               {"Ketchikan", 55.34, -131.65, 3},
               {"Masset", 54.01, -132.15, kNone},
               {"Arviat", 61.11, -94.06, 3},
               {"Churchill", 58.77, -94.17, kNone},
               {"Lake Havasu", 34.48, -114.35, kNone}};
  for (const auto& c : cases) {
    const auto found = DaylightSavingAt(tLatLon::Degrees(c.latitude, c.longitude), 2026);
    EXPECT_EQ(found.selection, c.selection) << c.place;
  }
}

TEST_F(TimeSettings, KeepsThePcsZoneWhereItMayBeThatOfThePlace) {
  const struct {
    const char* pc;
    double latitude, longitude;
    int hours;
  } cases[] = {{"Europe/Madrid", 43.4, -8.4, 1},
               {"America/Detroit", 42.3, -83, -5},
               {"Australia/Sydney", -33.9, 151.2, 11},
               {"America/New_York", 17.1, -61.8, -4},  // Antigua has no summer time
               {"Atlantic/Reykjavik", 64.1, -21.9, 0},
               {"MST7", 48.4, -123.4, -7},  // nor has Victoria, which is an hour ahead of the sun
               {"Europe/Madrid", 41.5, -71.3, -5}};
  for (const auto& c : cases) {
    SetZoneOfPc(c.pc);
    Reset(Noon(2008, 1, 15), c.latitude, c.longitude);
    Open();
    EXPECT_EQ(GPS().Local() - GPS().Utc(), c.hours * kHour) << c.pc;
    bench.Press("EXIT");
  }
}

TEST_F(TimeSettings, GoesByThePcUntilAReceiverHasToldThePlace) {
  SetZoneOfPc("Europe/Berlin");
  Present().lastFix = {};
  EXPECT_EQ(TimeIn(Open()), "01:00:00 PM");
  bench.Press("ENT RIGHT*3 UP ENT EXIT");  // 10 minutes
  EXPECT_FALSE(GPS().IsTimeZoneKnown());
  EXPECT_FALSE(kTimeZoneSettings.LoadStored());
}

TEST_F(TimeSettings, TheTimeOfAnotherZoneComesWithItsSummerTime) {
  const struct {
    const char* keys;
    bool isChosen;
    int hours, selection;
  } cases[] = {{"ENT RIGHT*6 UP ENT EXIT", false, -11, 26},
               {"ENT RIGHT*6 UP ENT EXIT", true, -11, 1},
               {"ENT RIGHT*4 UP ENT EXIT", false, 1, 1}};  // some minutes
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << c.keys << c.isChosen);
    Reset(Noon(2008, 1, 15), 50, 10);
    OpenDaylightSaving();
    bench.Press(c.isChosen ? "ENT UP ENT*2 DOWN ENT EXIT*2" : "EXIT*2");
    Present().lastFix.SetPosition(tLatLon::Degrees(-14.3, -170.7));  // Pago Pago
    Open();
    bench.Press(c.keys);
    EXPECT_EQ((GPS().Local() - GPS().Utc()) / kHour, c.hours);
    EXPECT_EQ(kTimeZoneSettings.LoadStored()->selection, c.selection);
  }
}

TEST_F(TimeSettings, WhoPutsHisClockOnOverMidnightHasTheNextDay) {
  Reset(Noon(2008, 1, 15) + 10 * kHour + 1800, 50, 10);
  Open();
  bench.Press("ENT RIGHT UP RIGHT*5 UP ENT EXIT");  // from 11:30 PM to 12:30 AM
  EXPECT_EQ(GPS().Local(), Noon(2008, 1, 16) - 12 * kHour + 1800);
}

TEST_F(TimeSettings, WithoutAReceiverTheDateStandsThatWasEnteredBeforeTheTime) {
  Reset(Noon(2008, 1, 15) - 10 * kHour, 50, 10);
  Present().lastFix = {};
  Open();
  bench.Press("DOWN RIGHT ENT DOWN*5 ENT");
  bench.Press("LEFT UP ENT UP RIGHT DOWN*2 RIGHT*5 UP ENT EXIT");  // from 2 AM to 10 PM
  EXPECT_EQ(GPS().Local(), Noon(2008, 1, 20) + 10 * kHour);
}

TEST_F(TimeSettings, ARuleThatIsChosenCountsAlsoBesideThePcsClock) {
  SetZoneOfPc("Europe/Berlin");
  Reset(Noon(2008, 7, 15), 50, 10);
  Present().lastFix = {};
  OpenDaylightSaving();
  bench.Press("ENT DOWN EXIT");
  EXPECT_FALSE(GPS().IsTimeZoneKnown()) << "he has only looked";
  bench.Press("ENT DOWN ENT EXIT");
  EXPECT_EQ(kTimeZoneSettings.LoadStored()->selection, tTimeZoneSettings::kNoDaylightSaving);
  EXPECT_EQ(GPS().Local() - GPS().Utc(), kHour);
}

TEST_F(TimeSettings, WhoEntersHisOwnTimeAgainIsRidOfTheOtherZonesSummerTime) {
  SetZoneOfPc("Europe/Berlin");
  Present().lastFix = {};
  const char* kOtherHalfOfDay = "ENT RIGHT*6 UP ENT EXIT";
  Open();
  bench.Press(kOtherHalfOfDay);
  OpenDaylightSaving();
  bench.Press("ENT DOWN*2 ENT EXIT*2");
  EXPECT_EQ(Open().Control(15).GetLabel(), "United States");
  bench.Press(kOtherHalfOfDay);
  EXPECT_EQ(Open().Control(15).GetLabel(), "");
  bench.Press("EXIT");
  Present().lastFix.valid = true;
  Present().lastFix.SetPosition(tLatLon::Degrees(50, 10));
  EXPECT_EQ(Open().Control(15).GetLabel(), "European Union");
}

TEST_F(TimeSettings, GuessesByTheChosenDaylightSaving) {
  GPS().SetUtc(Noon(2008, 7, 15));
  kTimeZoneSettings.Save({1, {}});
  Open();
  EXPECT_EQ(GPS().Local() - GPS().Utc(), 2 * kHour);
}

TEST_F(TimeSettings, WaitsForTheDate) {
  GPS().SetUtc(Noon(2003, 1, 15));
  Open();
  EXPECT_EQ(bench.Windows(), 0);
  EXPECT_FALSE(GPS().IsTimeZoneKnown());
  EXPECT_FALSE(kTimeZoneSettings.LoadStored());
}

TEST_F(TimeSettings, GoesOnFromTheTimeThatTheUserEnters) {
  const tWindow& screen = Open();
  EXPECT_EQ(TimeIn(screen), "01:00:00 PM");
  const auto pass = [&](int seconds) {
    GPS().SetUtc(GPS().Utc() + seconds);
    bench.PostEvent(kGpsSecondEvent);
  };
  pass(5);
  EXPECT_EQ(TimeIn(screen), "01:00:05 PM");
  bench.Press("ENT RIGHT UP");  // 02
  pass(5);
  EXPECT_EQ(TimeIn(screen), "02:00:05 PM") << "he is writing";
  bench.Press("EXIT");
  pass(5);
  EXPECT_EQ(TimeIn(screen), "02:00:10 PM") << "EXIT takes it, too, and it goes on";
  bench.Press("ENT RIGHT UP ENT");
  pass(300);
  EXPECT_EQ(TimeIn(screen), "03:05:10 PM");
  bench.Press("EXIT");
  EXPECT_EQ(bench.Windows(), 0);
  EXPECT_EQ(GPS().Local() - GPS().Utc(), 3 * kHour - 5);
}

TEST_F(TimeSettings, WhatWasEnteredStandsWhateverIsThenSaidOfSummerTime) {
  Reset(Noon(2008, 7, 15), 50, 10);
  const tWindow& screen = Open();
  bench.Press("ENT RIGHT UP ENT");
  kTimeZoneSettings.Save({});
  bench.PostEvent(kGpsSecondEvent);
  EXPECT_EQ(TimeIn(screen), "03:00:00 PM");
  bench.Press("EXIT");
  EXPECT_EQ(GPS().Local() - GPS().Utc(), 3 * kHour);
}

TEST_F(TimeSettings, RefusesWhatIsNoTime) {
  const tWindow& screen = Open();
  bench.Press("ENT UP ENT");  // 11:00:00 PM
  EXPECT_EQ(bench.Windows(), 1);
  for (const char* answer : {"ENT", "RIGHT ENT", "EXIT"}) {
    for (const char* leave : {"ENT", "EXIT"}) {
      if (!screen.IsEditing()) bench.Press("ENT UP");  // 21
      bench.Press(leave);
      ASSERT_EQ(bench.Windows(), 2) << leave;
      bench.Press(answer);
      EXPECT_EQ(bench.Windows(), 1);
      const bool changes = answer == std::string("ENT");
      EXPECT_EQ(screen.IsEditing(), changes) << answer;
      EXPECT_EQ(TimeIn(screen), changes ? "21:00:00 PM" : "11:00:00 PM");
    }
  }
  bench.Press("EXIT");
  EXPECT_EQ(tDateTime(GPS().Local()).hour, 23);
}

TEST_F(TimeSettings, RefusesWhatIsNoDate) {
  const std::int32_t before = (Open(), GPS().Local());
  bench.Press("DOWN ENT DOWN ENT RIGHT ENT DOWN*15 ENT EXIT");  // 30 February
  ASSERT_EQ(bench.Windows(), 2);
  bench.Press("ENT");
  EXPECT_EQ(bench.Windows(), 1) << "to be changed";
  bench.Press("EXIT RIGHT ENT");
  EXPECT_EQ(bench.Windows(), 0);
  EXPECT_EQ(GPS().Local(), before);

  Open();
  bench.Press("DOWN ENT DOWN ENT RIGHT ENT DOWN*14 ENT EXIT");
  EXPECT_EQ(bench.Windows(), 0) << "a leap year";
}

TEST_F(TimeSettings, FormatsApplyToTheShownTimeAndLast) {
  const tWindow& screen = Open();
  bench.Press("DOWN*3 ENT");
  EXPECT_EQ(TimeIn(screen), "13:00:00");
  bench.Press("RIGHT DOWN ENT EXIT");
  const tDateTimeFormats formats = kDateTimeFormats.Load();
  EXPECT_EQ(formats.time, tTimeFormat::Hours24);
  EXPECT_EQ(formats.date, tDateFormat::YearMonthDay);
}

TEST_F(TimeSettings, TellsTheRuleOfACountryInWords) {
  const struct {
    int year, selection;
    const char *start, *end;
  } cases[] = {
      {2006, 0, "The first Sunday in April at 2 AM", "The last Sunday in October at 2 AM"},
      {2008, 0, "The second Sunday in March at 2 AM", "The first Sunday in November at 2 AM"},
      {2007, 15, "April 1st at 2 AM", "October 1st at 2 AM"},
      {2008, 15, "DST is off", "DST is off"},
      {2008, 21, "The first Friday in April on or after the 15th at 2 AM",
       "The first Friday in October on or after the 15th at 2 AM"}};
  for (const auto& c : cases) {
    Reset(Noon(c.year, 1, 15), 50, 10);
    kTimeZoneSettings.Save({c.selection, {}});
    const tWindow& screen = OpenDaylightSaving();
    EXPECT_EQ(screen.Control(14).GetLabel(), c.start);
    EXPECT_EQ(screen.Control(15).GetLabel(), c.end);
    EXPECT_FALSE(screen.Control(1).IsVisible());
    bench.Press("EXIT*2");
  }
}

TEST_F(TimeSettings, AnOwnRuleBeginsWithTheCountrysAndSaysAllThatHolds) {
  kTimeZoneSettings.Save({11, {}});  // the first Sunday on or after 8 September
  const tWindow& screen = OpenDaylightSaving();
  bench.Press("ENT UP*12 ENT");
  EXPECT_EQ(screen.Control<tDropDownList>(3).GetSelectedText(), "September");
  EXPECT_FALSE(screen.Control(14).IsVisible());
  bench.Press("DOWN RIGHT ENT DOWN ENT EXIT");
  const tTimeZoneSettings chosen = *kTimeZoneSettings.LoadStored();
  EXPECT_EQ(chosen.selection, tTimeZoneSettings::kOwnRule);
  EXPECT_EQ(chosen.ownRule.start.weekday, 1);
  EXPECT_EQ(chosen.ownRule.start.day, 1);
  EXPECT_EQ(chosen.ownRule.start.month, 9);
  bench.Send(kDataChanged);
  EXPECT_EQ(bench.Top()->Control(15).GetLabel(), "manual configuration");

  bench.Press("ENT ENT UP ENT");
  EXPECT_FALSE(bench.Top()->Control(1).IsVisible());
  EXPECT_FALSE(bench.Top()->Control(14).IsVisible());
  bench.Press("EXIT");
  EXPECT_EQ(kTimeZoneSettings.LoadStored()->selection, tTimeZoneSettings::kNoDaylightSaving);
  EXPECT_EQ(kTimeZoneSettings.LoadStored()->ownRule.start.month, 9);
}

}  // namespace
