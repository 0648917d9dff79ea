#include <gtest/gtest.h>

#include "bench/project_file.h"
#include "core/yardstick.h"
#include "map/chart_engine/tides/moon_phases.h"
#include "station_chart.h"

using namespace chart;

namespace {

using enum tStream::tKind;
using enum tWaterLevel::tKind;

constexpr tMoment kJune = StartOfYear(2026) + 160 * kDay;

struct tWave {
  std::string name;
  double amplitude, lag;
};

/** With lags for the zone whose clock tells the time. */
class tPlainSum {
 public:
  explicit tPlainSum(std::vector<tWave> waves) : waves(std::move(waves)) {
    std::vector<std::string> names;
    for (const tWave& wave : this->waves) names.push_back(wave.name);
    table = chartmaker::YearTable(names);
  }

  double At(tMoment time) const {
    const int year = DateOf(time).year;
    double sum = 0;
    for (size_t i = 0; i < waves.size(); ++i) {
      const auto [argument, factor] = table.constituents[i].years.at(year - table.firstYear);
      const double turned =
          table.constituents[i].degreesAnHour * (time - StartOfYear(year)) / kHour;
      sum += waves[i].amplitude * factor *
             std::cos((turned + argument - waves[i].lag) * kRadiansInDegree);
    }
    return sum;
  }

 private:
  std::vector<tWave> waves;
  chartmaker::tYearTable table;
};

template <class T>
std::vector<T> OfKind(std::vector<T> events, typename T::tKind kind) {
  std::erase_if(events, [&](const T& event) { return event.kind != kind; });
  return events;
}

/** Of a fortnight, a day at a time. */
auto Fortnight(auto prediction) {
  auto all = prediction.value().Day(kJune).value();
  for (int day = 1; day < 15; ++day) {
    const auto events = prediction->Day(kJune + day * kDay).value();
    all.insert(all.end(), events.begin(), events.end());
  }
  return all;
}

/** Each event of the reference is there once, so many minutes later, also across midnight. */
template <class T>
void ExpectMoved(const std::vector<T>& reference, const std::vector<T>& derived,
                 typename T::tKind kind, int minutes, auto check, tMoment within = kMinute) {
  for (const T& event : OfKind(reference, kind)) {
    const tMoment due = event.time + minutes * kMinute;
    if (due < kJune + kHour || due > kJune + 15 * kDay - kHour) continue;
    auto near = OfKind(derived, kind);
    std::erase_if(near, [&](const T& other) { return std::abs(other.time - due) > within; });
    ASSERT_EQ(near.size(), 1u) << (due - kJune) / kMinute;
    check(event, near[0]);
  }
}

TEST(ChartMoon, AgreesWithAnotherAlmanac) {
  std::vector<tMoonPhase> phases;
  std::vector<std::string> questions;
  for (tMoment time = 0; time < StartOfYear(2070); time += 97 * kDay + 12345) {
    phases.push_back(NextMoonPhase(time));
    questions.push_back(std::to_string(int(phases.back().kind)) + " " + std::to_string(time));
    EXPECT_LT(phases.back().time - time, 8.3 * kDay);
    EXPECT_EQ(PreviousMoonPhase(NextMoonPhase(phases.back().time).time).time, phases.back().time);
  }
  const auto answers = AskYardstick(
      "/usr/bin/python3 " + bench::ProjectFile("tests/map/chart_engine/fixtures/moon_phases.py"),
      questions);
  ASSERT_EQ(answers.size(), phases.size());
  for (size_t i = 0; i < phases.size(); ++i)
    EXPECT_NEAR(phases[i].time, std::stod(answers[i]), 5 * kMinute);
}

TEST(HarmonicTide, IsThePlainSumInEveryZoneAndYear) {
  const tPlainSum sum({{"M2", 3, 217}, {"S2", 1, 235}, {"K1", 0.5, 91}, {"M4", 0.2, 10}});
  for (const int stationHours : {-5, 0, 10}) {
    const tStationChart chart({{"tide",
                                {{"zone", std::to_string(60 * stationHours)},
                                 {"feet", ""},
                                 {"mean", "4"},
                                 {"M2", "3,217"},
                                 {"S2", "1,235"},
                                 {"K1", "0.5,91"},
                                 {"M4", "0.2,10"}}}});
    for (const int userHours : {-4, 11}) {
      for (const tMoment day :
           {kJune, StartOfYear(2001) + 3 * kDay, StartOfYear(2060) + 200 * kDay}) {
        const auto expected = [&](tMoment local) {
          return 0.3048 * (4 + sum.At(local + (stationHours - userHours) * kHour));
        };
        tTide tide = chart.Tide(1, day, userHours * kHour).value();
        for (const auto levels = tide.Series({day, kHour, 25});
             const tWaterLevel& level : levels.value()) {
          EXPECT_NEAR(level.metres, expected(level.time), 0.001);
        }
        const auto events = tide.Day(day + 5 * kHour).value();
        EXPECT_GE(events.size(), 3u);
        for (const auto& [kind, time, metres] : events) {
          EXPECT_TRUE(IsOnDay(time, day));
          EXPECT_NEAR(metres, expected(time), 0.001);
          for (const tMoment other : {time - 2 * kMinute, time + 2 * kMinute}) {
            EXPECT_EQ(expected(other) < expected(time), kind == High);
          }
        }
      }
    }
  }
}

TEST(HarmonicTide, GoesSmoothlyIntoTheNewYearAndEndsWithItsTable) {
  auto source = tStationChart::Source(tStationChart::OfEachMethod());
  source.years.constituents[0].years[2027 - 1970].argumentDegrees += 30;
  const tStationChart chart(source);
  const tMoment midnight = StartOfYear(2027);
  for (const tMoment day : {midnight - kDay, midnight}) {
    tTide tide = chart.Tide(1, day).value();
    const auto levels = tide.Series({midnight - 2 * kHour, kMinute, 240}).value();
    for (size_t i = 1; i < levels.size(); ++i)
      EXPECT_NEAR(levels[i].metres, levels[i - 1].metres, 0.025);
    EXPECT_GE(tide.Day(day).value().size(), 3u);
  }
  EXPECT_TRUE(chart.Tide(1, StartOfYear(2070) - 1));
  EXPECT_FALSE(chart.Tide(1, StartOfYear(2070) - 1)->HeightAt(StartOfYear(2070)));
  EXPECT_FALSE(chart.Tide(1, StartOfYear(2070)));
}

TEST(HarmonicTide, AtASecondaryStationMeetsItsMovedEvents) {
  auto stations = tStationChart::OfEachMethod();
  stations[0].second.erase("K1");  // only the day's highest and lowest get the whole difference
  const tStationChart chart(stations);
  const auto reference = Fortnight(chart.Tide(1, kJune)), derived = Fortnight(chart.Tide(2, kJune));
  ExpectMoved(reference, derived, High, 40,
              [](auto a, auto b) { EXPECT_NEAR(b.metres, a.metres / 2 + 1, 1e-4); });
  ExpectMoved(reference, derived, Low, -20,
              [](auto a, auto b) { EXPECT_NEAR(b.metres, a.metres * 1.5 - 1, 1e-4); });
  for (const tWaterLevel& event : derived) {
    EXPECT_NEAR(chart.Tide(2, kJune)->HeightAt(event.time).value(), event.metres, 0.04);
  }
}

TEST(StandardPort, IsCloseToTheSumWithAllItsNeighbours) {
  const tPlainSum sum({{"M2", 1, 40},
                       {"N2", 0.191, 25},
                       {"NU2", 0.036, 25},
                       {"MU2", 0.031, 10},
                       {"2N2", 0.025, 10},
                       {"L2", 0.028, 55},
                       {"LDA2", 0.007, 55},
                       {"S2", 0.5, 80},
                       {"K2", 0.136, 80},
                       {"T2", 0.029, 80},
                       {"K1", 0.3, 200},
                       {"P1", 0.099, 200},
                       {"J1", 0.017, 200},
                       {"O1", 0.2, 300},
                       {"Q1", 0.038, 300}});
  const tStationChart chart({{"standard-port",
                              {{"zone", "120"},
                               {"mean", "2"},
                               {"gM2", "40"},
                               {"HM2", "1"},
                               {"gS2", "80"},
                               {"HS2", "0.5"},
                               {"gK1", "200"},
                               {"HK1", "0.3"},
                               {"gO1", "300"},
                               {"HO1", "0.2"}}}});
  for (tMoment time = kJune; time < StartOfYear(2069); time += 100 * kDay + 4321) {
    EXPECT_NEAR(chart.Tide(1, time, 3 * kHour)->HeightAt(time).value(), 2 + sum.At(time - kHour),
                0.06);
  }
  tTide tide = chart.Tide(1, kJune).value();
  const auto events = Fortnight(std::optional(tide));
  EXPECT_NEAR(events.size(), 58, 1);
  for (size_t i = 1; i < events.size(); ++i) {
    EXPECT_NE(events[i].kind, events[i - 1].kind);
    EXPECT_EQ(tide.HeightAt(events[i].time + kHour / 2) < events[i].metres, events[i].kind == High);
  }
}

TEST(StandardPort, TakesItsLevelFromMonthMoonAndShallowWater) {
  const tMoment afterFullMoon = StartOfYear(2026) + 153 * kDay;  // 3 June; it was on 31 May
  std::string tooMany = "1";
  for (int i = 2; i <= 200; ++i) tooMany += "," + std::to_string(i);
  const std::pair<tStationChart::tFigures, double> cases[] = {
      {{{"mean", "10"}, {"feet", ""}}, 3.048},
      {{{"mean", "1"}, {"seasons", tooMany}}, 7},
      {{{"mean", "0,9,10,11,12,13,14,15,16,17"}}, 13},
      {{{"mean", "2,9,10,11,12,13,14,15,16,17"}}, 11}};
  for (const auto& [figures, metres] : cases) {
    EXPECT_NEAR(
        tStationChart({{"monthly-port", figures}}).Tide(1, kJune)->HeightAt(afterFullMoon).value(),
        metres, 1e-6);
  }

  const tStationChart chart(
      {{"standard-port", {{"mean", "0"}, {"HM2", "2"}}},
       {"standard-port",
        {{"mean", "0"}, {"HM2", "2"}, {"f4", "0.1"}, {"F4", "180"}, {"f6", "0.01"}}}});
  const tWaterLevel high = OfKind(*chart.Tide(1, kJune)->Day(kJune), High).at(0);
  const double r = high.metres;
  EXPECT_NEAR(*chart.Tide(2, kJune)->HeightAt(high.time), r - 0.1 * r * r + 0.01 * r * r * r, 0.01);
}

TEST(SecondaryPort, HasTheDifferencesOfItsTable) {
  auto stations = tStationChart::OfEachMethod();
  stations.resize(5);
  stations[2].second.insert({"by-hour", ""});
  stations.push_back(
      {"secondary-port",
       {{"of", "3"}, {"high", "0,10,360,30"}, {"low", "0,0,360,0"}, {"heights", "2,?,?,0"}}});
  stations.push_back(
      {"secondary-port", {{"of", "3"}, {"high", "0,0"}, {"low", "0,0"}, {"heights", "1,1"}}});
  const tStationChart chart(stations);
  const auto reference = Fortnight(chart.Tide(3, kJune)), derived = Fortnight(chart.Tide(5, kJune));
  ExpectMoved(reference, derived, High, 40,
              [](auto a, auto b) { EXPECT_NEAR(b.metres, a.metres + 1, 1e-3); });
  ExpectMoved(reference, derived, Low, 10,
              [](auto a, auto b) { EXPECT_NEAR(b.metres, a.metres, 1e-3); });
  const auto curve = chart.Tide(5, kJune)->Series({kJune, kMinute, 2 * 24 * 60}).value();
  for (const tWaterLevel& event : std::span(derived).first(7)) {
    EXPECT_NEAR(curve.at((event.time - kJune) / kMinute).metres, event.metres, 0.01);
    EXPECT_NEAR(*chart.Tide(5, kJune)->HeightAt(event.time), event.metres, 0.01);
  }

  ExpectMoved(
      reference, Fortnight(chart.Tide(6, kJune)), High, 20,
      [](auto a, auto b) {
        const double fromSix = std::abs(double(a.time % (12 * kHour)) / kHour - 6);
        EXPECT_NEAR(b.time - a.time, (30 - 20 * fromSix / 6) * kMinute, 2);
        EXPECT_NEAR(b.metres, a.metres * 1.5, 1e-3);
      },
      10 * kMinute);
  EXPECT_TRUE(OfKind(*chart.Tide(7, kJune)->Day(kJune), Low).empty());
}

TEST(SecondaryPort, HasSeasonsOfItsOwn) {
  auto stations = tStationChart::OfEachMethod();
  stations[2].second.insert({"seasons", "9,9,9,9,9,0.5,9,9,9,9,9,9"});
  stations[4].second.insert({"seasons", "9,9,9,9,9,0.2,9,9,9,9,9,9"});
  const tStationChart chart(stations);
  const auto higherBy = [](double metres) {
    return [=](auto a, auto b) { EXPECT_NEAR(b.metres, a.metres + metres, 1e-3); };
  };
  const auto standard = Fortnight(chart.Tide(3, kJune)), here = Fortnight(chart.Tide(5, kJune));
  ExpectMoved(standard, here, High, 40, higherBy(1 - 0.5 + 0.2));
  ExpectMoved(standard, here, Low, 10, higherBy(0 - 0.5 + 0.2));
  ExpectMoved(Fortnight(tStationChart().Tide(3, kJune)), standard, High, 0, higherBy(0.5));
}

TEST(SecondaryPort, HasOneCurveFromWheneverItIsAsked) {
  auto stations = tStationChart::OfEachMethod();
  stations[2].second.insert({"HK1", "0.6"});
  for (const std::string later : {"0,-200", "0,200"}) {
    stations[4].second = {{"of", "3"}, {"high", later}, {"low", later}, {"heights", "1,1,0,0"}};
    tTide tide = tStationChart(stations).Tide(5, kJune).value();
    for (const auto curve = tide.Series({kJune, kHour, 25}); const auto& level : curve.value())
      EXPECT_NEAR(tide.HeightAt(level.time).value(), level.metres, 0.005) << later;
  }
}

TEST(HarmonicCurrent, GoesThroughItsFourEventsInTurn) {
  const tStationChart chart;
  const tPlainSum sum({{"M2", 2, 40}});
  const std::map<tStream::tKind, tStream::tKind> following{{SlackBeforeFlood, MaxFlood},
                                                           {MaxFlood, SlackBeforeEbb},
                                                           {SlackBeforeEbb, MaxEbb},
                                                           {MaxEbb, SlackBeforeFlood}};
  for (const auto& [object, flood, ebb] : {std::tuple{6, 90, 280}, {8, 0, 180}}) {
    const auto events = Fortnight(chart.Current(object, kJune));
    EXPECT_NEAR(events.size(), 116, 2);
    for (size_t i = 1; i < events.size(); ++i) {
      const tStream& event = events[i];
      if (event.time - events[i - 1].time < 10 * kMinute) continue;  // of either day
      EXPECT_EQ(event.kind, following.at(events[i - 1].kind)) << object << ' ' << i;
      if (event.kind != MaxFlood && event.kind != MaxEbb) {
        EXPECT_NEAR(sum.At(event.time), 0, 0.06);
        continue;
      }
      EXPECT_NEAR(sum.At(event.time), event.kind == MaxFlood ? event.knots : -event.knots, 0.01);
      EXPECT_NEAR(std::remainder(*event.degrees - (event.kind == MaxFlood ? flood : ebb), 360), 0,
                  1);
    }
  }
}

TEST(HarmonicCurrent, MayBeSquaredOrLieAlongTheFlood) {
  const tStationChart chart(
      {{"current", {{"M2", "4,40"}, {"squared", ""}}},
       {"rotary-current",
        {{"flood", "60"}, {"ebb", "240"}, {"along-flood", ""}, {"M2", "4,40"}, {"M2'", "4,40"}}}});
  const tPlainSum sum({{"M2", 4, 40}});
  for (tMoment time = kJune; time < kJune + kDay; time += kHour) {
    const double along = sum.At(time);
    const tStream squared = *chart.Current(1, time)->At(time),
                  turned = *chart.Current(2, time)->At(time);
    EXPECT_NEAR(squared.knots * squared.knots, std::abs(along), 0.002);
    EXPECT_EQ(squared.kind, along > 0 ? Flood : Ebb);
    EXPECT_NEAR(turned.knots, std::abs(along) * std::sqrt(2), 0.002);
    EXPECT_NEAR(*turned.degrees, along > 0 ? 105 : 285, 0.1);
  }
}

TEST(HarmonicCurrent, AtASecondaryStationIsMovedScaledAndTurned) {
  const tStationChart chart;
  const struct {
    int reference, derived;
    tStream::tKind kind;
    int minutes;
    double ratio;
    std::optional<double> degrees;
  } cases[] = {{6, 7, SlackBeforeFlood, 10, 1, {}}, {6, 7, MaxFlood, 20, 0.5, {}},
               {6, 7, SlackBeforeEbb, 30, 1, {}},   {6, 7, MaxEbb, 40, 0.25, {}},
               {8, 9, MaxFlood, 30, 0.5, 90},       {8, 9, MaxEbb, 30, 0.25, 270}};
  for (const auto& c : cases) {
    const auto check = [&](const tStream& a, const tStream& b) {
      EXPECT_NEAR(b.knots, a.knots * c.ratio, 0.01);
      EXPECT_EQ(b.degrees, c.degrees);
      if (c.ratio == 1) return;
      const tStream now = chart.Current(c.derived, kJune)->At(b.time).value();
      EXPECT_NEAR(now.knots, b.knots, 0.02);
      EXPECT_NEAR(now.degrees.value_or(-1), c.degrees.value_or(-1), 2);
    };
    ExpectMoved(Fortnight(chart.Current(c.reference, kJune)),
                Fortnight(chart.Current(c.derived, kJune)), c.kind, c.minutes, check, 3 * kMinute);
  }
}

/** With a strong daily part there are days on which the stream eases but does not turn. */
TEST(HarmonicCurrent, OfAMixedTideListsWhatItsCurveShows) {
  const tStationChart::tFigures mixed{{"flood", "10"}, {"ebb", "190"},   {"mean", "0.3"},
                                      {"M2", "1,40"},  {"S2", "0.3,90"}, {"K1", "1.2,100"},
                                      {"O1", "0.8,20"}};
  auto rotary = mixed;
  rotary.insert({{"M2'", "0.3,130"}, {"K1'", "0.3,10"}});
  const tStationChart chart(
      {{"current", mixed},
       {"rotary-current", rotary},
       {"secondary-current", {{"of", "2"}, {"later", "90,90,90,90"}, {"ratios", "1,1"}}}});
  for (const int object : {1, 2, 3}) {
    tCurrent current = chart.Current(object, kJune).value();
    for (const tStream& event : Fortnight(std::optional(current))) {
      const tStream now = current.At(event.time).value();
      if (event.kind == MaxFlood || event.kind == MaxEbb) {
        EXPECT_EQ(now.kind, event.kind == MaxFlood ? Flood : Ebb) << object;
        EXPECT_NEAR(now.knots, event.knots, 0.05) << object;
      } else {
        EXPECT_LT(event.knots, 0.8) << object;
      }
    }
    for (const auto curve = current.Series({kJune, kHour, 15 * 24}); auto& sample : curve.value())
      EXPECT_LT(sample.knots, 4) << object;
  }
}

TEST(StreamTable, FollowsHighWaterAndTheMoon) {
  const tStationChart chart;
  const auto highs = Fortnight(chart.Tide(3, kJune));
  tCurrent current = chart.Current(10, kJune).value();
  const tMoment high = OfKind(highs, High).at(2).time;
  EXPECT_NEAR(*current.At(high)->degrees, 90, 1e-6);
  EXPECT_NEAR(*current.At(high + kHour / 2)->degrees, 125, 1e-6);
  EXPECT_NEAR(std::remainder(*current.At(high - 7 * kHour / 2)->degrees, 360), 0, 1e-6);

  auto streams = Fortnight(std::optional(current));
  const auto ebbs = OfKind(streams, MaxEbb);
  const auto [neap, spring] = std::ranges::minmax(ebbs, {}, &tStream::knots);
  EXPECT_NEAR(neap.knots, 2, 0.3);
  EXPECT_NEAR(spring.knots, 4, 0.3);
  EXPECT_NEAR(spring.time, NextMoonPhase(kJune).time, 1.5 * kDay);  // the new moon of 15 June
  for (const auto& [kind, hours] :
       {std::pair{MaxFlood, -3}, {SlackBeforeEbb, 0}, {MaxEbb, 3}, {SlackBeforeFlood, -6}}) {
    EXPECT_NEAR(OfKind(streams, kind).size(), 29, 1);
    for (const tStream& event : std::span(streams).subspan(4, 100)) {
      if (event.kind == kind) {
        EXPECT_EQ(std::ranges::count(highs, event.time - hours * kHour, &tWaterLevel::time), 1);
      }
    }
  }
  // Steps of more than an hour, too.
  const auto series = current.Series({high - 3 * kHour, 6 * kHour, 2}).value();
  EXPECT_EQ(series[0].kind, Flood);
  EXPECT_EQ(series[1].kind, Ebb);
}

TEST(ChartStations, ThatMakeNoSenseGiveNothing) {
  auto source =
      tStationChart::Source({{"tide", {{"mean", "1"}}},
                             {"standard-port", {{"mean", "1"}}},
                             {"standard-port", {{"HM2", "1"}}},
                             {"tide", {{"SA", "1,0"}}},
                             {"secondary-tide", {{"of", "2"}, {"high", "0,1,0"}, {"low", "0,1,0"}}},
                             {"tide", {{"M2", "1,0"}}},
                             {"current", {{"M2", "1,0"}}}});
  source.years.constituents.back().degreesAnHour = 0;
  source.stations[5].method = 0x30;
  source.stations[6].method = 0x04;
  const tStationChart chart(source);
  for (int object = 1; object <= 8; ++object) {
    auto tide = chart.Tide(object, kJune);
    EXPECT_FALSE(tide && tide->Day(kJune)) << object;
    EXPECT_FALSE(chart.Current(object, kJune));
  }
}

}  // namespace
