#include <gtest/gtest.h>

#include "chart_rig.h"
#include "map/chart/station_day.h"
#include "map/chart/station_now.h"
#include "map/chart_engine/station_chart.h"
#include "nav/gps/gps.h"

namespace {

using chart::kDay;
using chart::kHour;

constexpr chart::tMoment kYear2000 = chart::StartOfYear(2000);
constexpr tTideTime kJune = chart::StartOfYear(2026) + 160 * kDay - kYear2000;

TEST(ChartTideDay, HasAsManyPointsAsAskedAndTheTurnsOfItsCurve) {
  chart::tTide tide = tStationChart().Tide(1, kJune + kYear2000).value();
  const auto exact = tide.Day(kJune + kYear2000).value();
  for (const int points : {1, 7, 30, 300, 799}) {
    const tTideDay day = TideDayOf(tide, kJune + 5 * kHour, points);
    ASSERT_EQ(std::ssize(day.samples), points);
    EXPECT_EQ(day.samples[0].time, kJune);
    if (points < 300) continue;
    for (const tTideEvent& sample : day.samples) {
      EXPECT_NEAR(sample.metres, *tide.HeightAt(sample.time + kYear2000), 0.002);
    }
    ASSERT_EQ(day.events.size(), 4u);
    for (size_t i = 0; i < exact.size(); ++i) {
      EXPECT_NEAR(day.events[i].time + kYear2000, exact[i].time, 4 * 60);
      EXPECT_EQ(day.events[i].type == tTideEvent::High,
                exact[i].kind == chart::tWaterLevel::tKind::High);
    }
  }
}

TEST(ChartTideDay, EachTurnFallsOnOneDay) {
  for (const int object : {1, 2, 3, 4, 5}) {
    SCOPED_TRACE(object);
    const tStationChart chart(tStationChart::OfEachMethod());
    chart::tTide tide = chart.Tide(object, kJune + kYear2000).value();
    tTideEvent last;
    for (int day = 0; day < 60; ++day) {
      for (const tTideEvent& turn : TideDayOf(tide, kJune + day * kDay, 332).events) {
        EXPECT_NE(turn.type, last.type) << "day " << day;
        EXPECT_GT(turn.time, last.time + kHour) << "day " << day;
        last = turn;
      }
    }
  }
}

TEST(ChartTideDay, WithoutATurnHasItsEndsForHighAndLow) {
  const tStationChart chart({{"tide", {{"SA", "10,0"}}}, {"tide", {{"SA", "10,180"}}}});
  for (const int object : {1, 2}) {
    chart::tTide tide = chart.Tide(object, kJune + kYear2000).value();
    const tTideDay day = TideDayOf(tide, kJune, 25);
    ASSERT_EQ(day.events.size(), 2u);
    EXPECT_EQ(day.events[0].time, kJune);
    EXPECT_EQ(day.events[0].type,
              day.events[0].metres > day.events[1].metres ? tTideEvent::High : tTideEvent::Low);
    EXPECT_NE(day.events[0].type, day.events[1].type);
  }
}

TEST(ChartStation, ShowsOnTheMapWhatItsScreenShows) {
  tChartRig rig;
  rig.WriteFile("Tides.nv2",
                chartmaker::Nv2File(tStationChart::Source(tStationChart::OfEachMethod())));
  ASSERT_TRUE(rig.InsertCard("Tides.nv2"));
  rig.Choose("Tides.nv2");
  VectorCharts().ReloadCharts();
  tTideStationInfo station;
  station.chart = tOpenChart().Id();

  for (const int hour : {3, 10, 30}) {
    GPS().SetUtc(kJune + (hour + 4) * kHour);
    GPS().SetLocal(kJune + hour * kHour);
    const tTideTime now = GPS().Local();
    ASSERT_EQ(now - GPS().Utc(), -4 * kHour);
    const auto at = [&](const auto& samples) { return samples.at((now % kDay) / 180 + 1); };
    for (station.object = 1; station.object <= 5; ++station.object) {
      const auto [name, day] = PredictChartTideStation(station, now, -4 * kHour, 500);
      const tTideGauge gauge = TideNow(tOpenChart(), station.object).value();
      EXPECT_EQ(name, std::to_string(station.object).c_str());
      EXPECT_NEAR(*gauge.now, at(day.samples).metres, 0.05);
      EXPECT_GT(*gauge.high, *gauge.low + 1);
      const float later = day.samples.at((now % kDay) / 180 + 6).metres;
      EXPECT_EQ(gauge.isFalling, later < at(day.samples).metres) << hour << ' ' << station.object;
    }
    EXPECT_NEAR(*TideNow(tOpenChart(), 1)->now,
                *tStationChart().Tide(1, now + kYear2000)->HeightAt(now + kYear2000 + 4 * kHour),
                1e-4);
    for (; station.object <= 10; ++station.object) {
      const tCurrentDay day = PredictChartCurrentStation(station, now, -4 * kHour, 500).day;
      const tCurrentEvent sample = at(day.samples);
      EXPECT_GE(day.events.size(), 7u);
      EXPECT_EQ(sample.knots < 0, sample.type == tCurrentEvent::Ebb);
      EXPECT_NEAR(CurrentNow(tOpenChart(), station.object).value().knots, std::abs(sample.knots),
                  0.2);
    }
  }
  rig.PullCard();
  VectorCharts().ReloadCharts();
  EXPECT_TRUE(PredictChartTideStation(station, kJune, 0, 100).day.samples.empty());
}

}  // namespace
