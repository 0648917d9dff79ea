#include <gtest/gtest.h>

#include <random>
#include <sstream>

#include "bench/project_file.h"
#include "bench/task_bench.h"
#include "core/text/date_text.h"
#include "core/yardstick.h"
#include "kernel/mailbox.h"
#include "services/sun_moon/sun_moon_proxy.h"
#include "tides/moon_times.h"
#include "tides/sun_moon_service.h"
#include "tides/sun_times.h"

namespace {

constexpr int kNone = -1;

struct tCase {
  int day;
  int zone;  // hours
  double latitude, longitude;

  tLatLon Place() const { return tLatLon::Degrees(latitude, longitude); }
};

/** Days of this century at places where people sail. */
std::vector<tCase> SomeCases() {
  std::mt19937 random(1);
  const auto pick = [&](double from, double to) {
    return std::uniform_real_distribution(from, to)(random);
  };
  std::vector<tCase> cases;
  for (int i = 0; i < 1000; ++i) {
    tCase c{static_cast<int>(pick(0, 15000)), 0, pick(-60, 60), pick(-180, 180)};
    c.zone = static_cast<int>(std::round(c.longitude / 15));
    cases.push_back(c);
  }
  return cases;
}

/** The moon may rise on this day or the next one: almanacs differ by minutes. */
bool IsAtMidnight(double hours) { return hours < 0.1 || hours > 23.9; }

TEST(SunMoon, AgreesWithAnotherAlmanac) {
  const auto cases = SomeCases();
  std::vector<std::string> questions;
  for (const tCase& c : cases) {
    std::ostringstream line;
    line << c.day << ' ' << c.zone * 3600 << ' ' << c.latitude << ' ' << c.longitude;
    questions.push_back(line.str());
  }
  const auto answers =
      AskYardstick("/usr/bin/python3 " + bench::ProjectFile("tests/tides/almanac.py"), questions);

  constexpr double kMinute = 1.0 / 60;
  for (std::size_t i = 0; i < cases.size(); ++i) {
    SCOPED_TRACE(questions[i] + " -> " + answers[i]);
    std::istringstream answer(answers[i]);
    double sunrise, sunset, moonrise, moonset, illuminated;
    answer >> sunrise >> sunset >> moonrise >> moonset >> illuminated;
    const tCase& c = cases[i];

    const tSunTimes sun = SunTimes(c.day, c.zone * 3600, c.Place());
    EXPECT_NEAR(sun.rise.value_or(kNone), sunrise, 2 * kMinute);
    EXPECT_NEAR(sun.set.value_or(kNone), sunset, 2 * kMinute);

    const tMoonTimes moon = MoonTimes(c.day, c.zone * 3600, c.Place());
    EXPECT_NEAR(moon.illuminated, illuminated, 0.02);
    for (const auto& [ours, theirs] : {std::pair(moon.rise.value_or(kNone), moonrise),
                                       std::pair(moon.set.value_or(kNone), moonset)}) {
      if (IsAtMidnight(ours) && IsAtMidnight(theirs)) continue;
      EXPECT_NEAR(ours, theirs, 4 * kMinute);
    }
  }
}

TEST(SunMoon, KnowsPolarDays) {
  const tLatLon spitsbergen = tLatLon::Degrees(80, 15);
  constexpr int kJune21 = 172, kDecember21 = 355;
  EXPECT_TRUE(SunTimes(kJune21, 0, spitsbergen).isUpAllDay);
  EXPECT_TRUE(SunTimes(kDecember21, 0, spitsbergen).isDownAllDay);
  EXPECT_FALSE(SunTimes(kDecember21, 0, spitsbergen).rise);
  EXPECT_TRUE(SunTimes(kJune21, 0, tLatLon::Degrees(90, 0)).isUpAllDay);
  EXPECT_FALSE(MoonTimes(kJune21, 0, tLatLon::Degrees(90, 0)).rise);

  // Between a rise and a set that are far from where the moon was at noon.
  constexpr int kSeptember2026 = 9751;  // the 12th
  EXPECT_NEAR(MoonTimes(kSeptember2026, -5 * 3600, tLatLon::Degrees(82.5, -62.3)).set.value_or(0),
              13 + 9 / 60.0, 0.1);
}

TEST(SunMoon, IsLitAsAtNoonOfTheDateAlsoBeyondTheDateLine) {
  constexpr int kJuly2026 = 9699;  // the 22nd
  EXPECT_NEAR(MoonTimes(kJuly2026, 13 * 3600, tLatLon::Degrees(-21, -175)).illuminated, 0.55, 0.01);
}

const bench::tServices started{{"SunMoon", 60, tTaskRow::Server, StartSunMoonServer}};

TEST(SunMoon, AnswersInTheTimeOfTheUser) {
  tSkyQuestion question;
  question.key = 7;
  question.position = tMercatorPoint(tLatLon::Degrees(51.48, 0));
  question.date.FromSeconds((8 * 365 + 2 + 172) * kSecondsPerDay);  // 21 June 2008
  question.timeOffset = 3600;
  bench::Run([&] {
    tMailbox mailbox;
    question.reply = mailbox.Address();
    tSunMoonProxy().RequestSunTimes(question);
    ASSERT_EQ(mailbox.WaitForMail(), kDone);
    const auto answer = mailbox.GetMail();
    const auto& sun = answer->As<tSunTimesMessage>();
    EXPECT_EQ(sun.key, 7);
    const auto text = [](const std::optional<tDateTime>& time) {
      return FormatTime(time.value(), tTimeFormat::Hours24, true);
    };
    EXPECT_EQ(text(sun.times.rise), "4:43:00");
    EXPECT_EQ(text(sun.times.set), "21:21:00");
  });
}

}  // namespace
