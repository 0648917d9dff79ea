#include <gmock/gmock.h>

#include <cstdlib>
#include <ctime>

#include "core/daylight_saving.h"
#include "core/first_settings.h"
#include "core/seconds_clock.h"
#include "core/text/date_text.h"
#include "core/text/language.h"

namespace {

tDateTime At(int year, int month, int day, int hour = 0, int minute = 0, int second = 0) {
  tDateTime date;
  date.year = year;
  date.month = month;
  date.day = day;
  date.hour = hour;
  date.minute = minute;
  date.second = second;
  return date;
}

TEST(DateTime, SecondsThereAndBack) {
  struct {
    std::int32_t seconds;
    tDateTime date;
  } const cases[] = {{0, At(2000, 1, 1)},
                     {5184000, At(2000, 3, 1)},
                     {5097600, At(2000, 2, 29)},
                     {157852799, At(2004, 12, 31, 23, 59, 59)},
                     {INT32_MAX, At(2068, 1, 19, 3, 14, 7)}};
  for (auto& c : cases) {
    EXPECT_EQ(tDateTime(c.seconds), c.date);
    EXPECT_EQ(c.date.ToSeconds(), c.seconds);
  }
  EXPECT_EQ(tDateTime(-5), tDateTime());
  EXPECT_EQ(Weekday(0), 6);
  EXPECT_EQ(Weekday(86400), 0);
  EXPECT_EQ(DaysInMonth(2, 2004), 29);
  EXPECT_EQ(DaysInMonth(2, 2005), 28);
}

TEST(DateTime, ParsesTimesOfDay) {
  tDateTime time = At(2007, 3, 9);
  EXPECT_FALSE(time.ParseTime("24:00:00", false));
  EXPECT_FALSE(time.ParseTime("00:00:00 AM", true));
  EXPECT_EQ(time, At(2007, 3, 9));
  EXPECT_TRUE(time.ParseTime("07:05:09 PM", true));
  EXPECT_EQ(time, At(2000, 1, 1, 19, 5, 9));
  EXPECT_TRUE(time.ParseTime("12:00:00 AM", true));
  EXPECT_EQ(time, tDateTime());
}

using K = tDstChange;

/** Noon of every day of a year, by the zone data of this computer. */
TEST(DaylightSaving, AgreesWithTheZonesOfTheWorld) {
  struct {
    const char* zone;
    int year;
    tDstRule rule;
  } const cases[] = {
      {"America/New_York", 2006, {}},
      {"America/New_York", 2008, {{K::Second, 0, 1, 3}, {K::First, 0, 1, 11}}},
      {"Europe/Berlin", 2007, {{K::Last, 0, 1, 3}, {K::Last, 0, 1, 10}}},
      {"Europe/Berlin", 2010, {{K::Fifth, 0, 1, 3}, {K::Fifth, 0, 1, 10}}},
      {"Australia/Sydney", 2010, {{K::First, 0, 1, 10}, {K::First, 0, 1, 4}}},
      {"Pacific/Auckland", 2009, {{K::Last, 0, 1, 9}, {K::First, 0, 1, 4}}},
      {"Africa/Cairo", 2008, {{K::Last, 5, 1, 4}, {K::Last, 5, 1, 8}}},
      {"Asia/Tehran", 2010, {{K::DateItself, 0, 22, 3}, {K::DateItself, 0, 22, 9}}},
  };
  for (auto& c : cases) {
    setenv("TZ", c.zone, 1);
    tzset();
    for (int day = 0; day < 365; ++day) {
      std::tm noon = {};
      noon.tm_year = c.year - 1900;
      noon.tm_mday = 1 + day;
      noon.tm_hour = 12;
      noon.tm_isdst = -1;
      std::mktime(&noon);
      const tDateTime local = At(c.year, noon.tm_mon + 1, noon.tm_mday, 12);
      ASSERT_EQ(DaylightSavingOffset(local, c.rule, 0), noon.tm_isdst > 0 ? 3600 : 0)
          << c.zone << " " << c.year << "-" << local.month << "-" << local.day;
    }
  }
  unsetenv("TZ");
  tzset();
}

TEST(DaylightSaving, BeginsAndEndsOnTheHour) {
  EXPECT_EQ(DaylightSavingOffset(At(2006, 4, 2, 1, 59, 59), {}, 0), 0);
  EXPECT_EQ(DaylightSavingOffset(At(2006, 4, 2, 2), {}, 0), 3600);
  EXPECT_EQ(DaylightSavingOffset(At(2006, 10, 29, 0, 59, 59), {}, 0), 3600);
  EXPECT_EQ(DaylightSavingOffset(At(2006, 10, 29, 1), {}, 0), 0) << "2 AM by the summer clock";
}

TEST(DateText, Dates) {
  const tDateTime date = At(2007, 3, 9);
  struct {
    tDateFormat format;
    const char *shown, *french;
  } const cases[] = {{tDateFormat::MonthDayYear, "3/9/07", "mars 9, 2007"},
                     {tDateFormat::DayMonthYear, "9/3/07", "9 mars 2007"},
                     {tDateFormat::YearMonthDay, "07/3/9", "2007 mars 9"},
                     {tDateFormat(3), "", ""}};
  for (auto& c : cases) {
    EXPECT_EQ(FormatDate(date, c.format, true), c.shown);
    gLanguage = tLanguage::French;
    EXPECT_EQ(FormatDate(date, c.format, false), c.french);
    gLanguage = tLanguage::English;
  }
}

TEST(DateText, MonthsStandInTheirCase) {
  const std::pair<tLanguage, const char*> cases[] = {{tLanguage::Dutch, "15 juni 2008"},
                                                     {tLanguage::German, "15 Juni 2008"},
                                                     {tLanguage::Russian, "15 июня 2008"}};
  for (const auto& [language, shown] : cases) {
    gLanguage = language;
    EXPECT_EQ(FormatDate(At(2008, 6, 15), tDateFormat::DayMonthYear, false), shown);
  }
  gLanguage = tLanguage::English;
}

TEST(DateText, Times) {
  struct {
    tDateTime time;
    tTimeFormat format;
    bool seconds;
    std::optional<tUnit> fill;
    const char* shown;
  } const cases[] = {{At(2000, 1, 1, 19, 5, 9), tTimeFormat::Hours12, true, '0', "07:05:09 PM"},
                     {At(2000, 1, 1, 19, 5, 9), tTimeFormat::Hours24, false, {}, "19:05"},
                     {At(2000, 1, 1, 0, 30), tTimeFormat::Hours12, false, {}, "12:30 AM"},
                     {At(2000, 1, 1, 12), tTimeFormat::Hours12, false, ' ', "12:00 PM"},
                     {At(2000, 1, 4, 2, 5), tTimeFormat::Elapsed, true, {}, "74:05:00"},
                     {At(2000, 1, 5, 4), tTimeFormat::Elapsed, true, {}, "99:99:99"}};
  for (auto& c : cases) EXPECT_EQ(FormatTime(c.time, c.format, c.seconds, c.fill), c.shown);
}

TEST(DateText, TheModelChoosesTheFirstClock) {
  SetSettingsStore(nullptr);
  BeginWith24Hours(true);
  EXPECT_EQ(kDateTimeFormats.Load().time, tTimeFormat::Hours24);
  BeginWith24Hours(false);
  EXPECT_EQ(kDateTimeFormats.Load().time, tTimeFormat::Hours24) << "the first choice is kept";
}

TEST(SecondsClock, CarriesMilliseconds) {
  tSecondsClock clock;
  clock.Set(10);
  for (int i = 0; i < 35; ++i) clock.AddMilliseconds(100);
  EXPECT_EQ(clock.Seconds(), 13);
}

}  // namespace
