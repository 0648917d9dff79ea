#include <gtest/gtest.h>

#include <cmath>

#include "core/date_time.h"
#include "core/geo/angle.h"
#include "tides/constituent_speeds.h"
#include "tides/current_predictor.h"
#include "tides/event_search.h"
#include "tides/tide_predictor.h"

namespace {

constexpr int kM2 = 0, kS2 = 1, kK1 = 3;
constexpr int kHour = 3600;
constexpr tTideTime kNewYear = 9497LL * kSecondsPerDay;  // of 2026
constexpr tTideTime kJune = kNewYear + 160 * kSecondsPerDay;

const tTideYear kYear{2026, std::vector<tTideYear::tSlot>(128, {1, 0})};

std::vector<tConstituent> Only(std::initializer_list<std::pair<int, tConstituent>> some) {
  std::vector<tConstituent> all(37);
  for (const auto& [slot, constituent] : some) all[slot] = constituent;
  return all;
}

/** The definition. */
double Sum(const std::vector<tConstituent>& constituents, tTideTime time) {
  double sum = 0;
  for (std::size_t i = 0; i < constituents.size(); ++i) {
    const double degrees = kConstituentSpeeds[i] * static_cast<double>(time - kNewYear) / kHour;
    sum += constituents[i].amplitude * std::cos(degrees * kPi / 180 - constituents[i].phaseRadians);
  }
  return sum;
}

const tTideStation kHarbour{3, Only({{kM2, {2, 1}}, {kS2, {0.5, 2}}, {kK1, {0.7f, 4}}})};
const tCurrentStation kStrait{
    .floodDegrees = 30, .ebbDegrees = 210, .first = {0.2f, kHarbour.constituents}};

}  // namespace

TEST(Tides, ADayHasEveryTurnOfTheCurveAlsoAroundNewYear) {
  const tTidePredictor predictor(kYear, kHarbour, {.isReference = true});
  for (const tTideTime midnight : {kNewYear, kJune, kNewYear + 364 * kSecondsPerDay}) {
    for (const int zone : {-5 * kHour, 0, 10 * kHour}) {
      const auto feet = [&](tTideTime local) {
        return 3 + Sum(kHarbour.constituents, local - zone);
      };
      std::vector<tTideTime> turns, found;
      for (tTideTime at = midnight; at < midnight + kSecondsPerDay; at += 60) {
        if ((feet(at) - feet(at - 60)) * (feet(at + 60) - feet(at)) < 0) turns.push_back(at);
      }
      const tTideDay day = predictor.PredictDay(midnight + 5000, zone, 332);
      for (const tTideEvent& event : day.events) {
        found.push_back(event.time);
        EXPECT_EQ(event.type == tTideEvent::High, feet(event.time) > feet(event.time + 600));
      }
      EXPECT_EQ(found, turns);
      ASSERT_EQ(day.samples.size(), 332u);
      for (auto& sample : day.samples) EXPECT_NEAR(sample.metres, feet(sample.time) * 0.3048, 1e-4);
    }
  }
}

TEST(Tides, ASubordinateStationFollowsItsReference) {
  const tTideOffset offset{.high = {90 * 60, 0.5, 0.25}, .low = {-30 * 60, 2, 0}};
  const tTidePredictor reference(kYear, kHarbour, {.isReference = true}),
      creek(kYear, kHarbour, offset);
  for (const tTideEvent& there : reference.PredictDay(kJune, 0, 1).events) {
    const bool isHigh = there.type == tTideEvent::High;
    const auto& correction = isHigh ? offset.high : offset.low;
    const auto state = creek.GetTideAt(there.time + correction.seconds);
    ASSERT_TRUE(state);
    EXPECT_NEAR(state->now.metres, there.metres * correction.factor + correction.addMetres, 1e-4);
    EXPECT_EQ((isHigh ? state->high : state->low).time, there.time + correction.seconds);
  }
}

TEST(Tides, AtEveryMinuteTheWaterLiesBetweenAHighAndALow) {
  for (const bool isReference : {true, false}) {
    const tTidePredictor predictor(kYear, kHarbour, {.isReference = isReference});
    for (tTideTime at = kJune; at < kJune + 13 * kHour; at += 60) {
      const auto state = predictor.GetTideAt(at);
      ASSERT_TRUE(state);
      ASSERT_EQ(state->high.type, tTideEvent::High);
      ASSERT_EQ(state->low.type, tTideEvent::Low);
      ASSERT_LE(state->now.metres, state->high.metres + 1e-5);
      ASSERT_GE(state->now.metres, state->low.metres - 1e-5);
    }
  }
}

TEST(Tides, WhatNeverTurnsGivesNoPrediction) {
  const tCurrentStation river{.first = {5, Only({})}};
  EXPECT_FALSE(tCurrentPredictor(kYear, river, {}).GetCurrentAt(kJune));
  EXPECT_TRUE(tCurrentPredictor(kYear, river, {}).PredictDay(kJune, 0, 332).samples.empty());
  EXPECT_FALSE(tTidePredictor(kYear, {3, Only({})}, {.isReference = true}).GetTideAt(kJune));
  EXPECT_TRUE(tTidePredictor({}, kHarbour, {}).PredictDay(kJune, 0, 332).samples.empty());
}

TEST(Tides, CurvesHaveWholeMinutes) {
  const auto usual = CurveMinutes(332);
  EXPECT_EQ(std::vector(usual.begin(), usual.begin() + 6), (std::vector{0, 5, 9, 13, 18, 22}));
  EXPECT_EQ(usual.back(), 1435);
  EXPECT_EQ(CurveMinutes(720).back(), 1438);
  EXPECT_EQ(CurveMinutes(5000).back(), 1598);
  EXPECT_EQ(CurveMinutes(0).size(), 1u);
}

TEST(Currents, EventsAreTheZerosAndPeaksAlsoWithoutDirections) {
  for (const bool isHydraulic : {false, true}) {
    const tCurrentStation station{.isHydraulic = isHydraulic, .first = kStrait.first};
    const auto knots = [&](tTideTime at) {
      const double sum = Sum(station.first.constituents, at);
      return 0.2 + (isHydraulic ? std::copysign(std::sqrt(std::abs(sum)), sum) : sum);
    };
    for (int days = 0; days < 30; ++days) {
      for (const bool isReference : {true, false}) {
        const tCurrentDay day = tCurrentPredictor(kYear, station, {.isReference = isReference})
                                    .PredictDay(kJune + days * kSecondsPerDay, 0, 332);
        ASSERT_GE(day.events.size(), 7u);
        for (const tCurrentEvent& event : day.events) {
          const double before = knots(event.time - 120), after = knots(event.time + 120);
          if (event.type == tCurrentEvent::SlackBeforeFlood) {
            EXPECT_TRUE(before < 0 && after > 0);
          } else if (event.type == tCurrentEvent::SlackBeforeEbb) {
            EXPECT_TRUE(before > 0 && after < 0);
          } else {
            const int sign = event.type == tCurrentEvent::MaxFlood ? 1 : -1;
            EXPECT_NEAR(sign * event.knots, knots(event.time), 1e-4);
            EXPECT_GT(event.knots, std::max(sign * before, sign * after));
          }
        }
      }
    }
  }
}

TEST(Currents, TheStrongestStreamOfADayIsListedAndTheCurveFollowsIt) {
  // Between two slacks it peaks twice, and with a river behind it, it need not stand still at all.
  for (const float river : {0.f, 0.8f, 3.f}) {
    const tCurrentStation sound{.first = {river, Only({{kM2, {1, 1}}, {kK1, {1, 4}}})}};
    const auto knots = [&](tTideTime at) { return river + Sum(sound.first.constituents, at); };
    for (int days = 0; days < 28; ++days) {
      const tTideTime midnight = kJune + days * kSecondsPerDay;
      double flood = 0, ebb = 0;
      for (tTideTime at = midnight; at < midnight + kSecondsPerDay; at += 60) {
        const double now = knots(at);
        if (now > std::max(knots(at - 60), knots(at + 60))) flood = std::max(flood, now);
        if (now < std::min(knots(at - 60), knots(at + 60))) ebb = std::max(ebb, -now);
      }
      for (const bool isReference : {true, false}) {
        const tCurrentDay day = tCurrentPredictor(kYear, sound, {.isReference = isReference})
                                    .PredictDay(midnight, 0, 332);
        double listed[2] = {};
        for (std::size_t i = 0; i < day.events.size(); ++i) {
          const tCurrentEvent& event = day.events[i];
          EXPECT_TRUE(event.time >= midnight && event.time < midnight + kSecondsPerDay);
          EXPECT_TRUE(i == 0 || event.type != day.events[i - 1].type);
          double& strongest = listed[event.type == tCurrentEvent::MaxEbb];
          strongest = std::max<double>(strongest, event.knots);
        }
        EXPECT_NEAR(listed[0], flood, 0.01);
        EXPECT_NEAR(listed[1], ebb, 0.01);
        double astray = 0;
        for (auto& sample : day.samples) astray += std::abs(sample.knots - knots(sample.time));
        EXPECT_LT(astray / 332, 0.15);
      }
    }
  }
}

TEST(Currents, ASubordinateStationHasItsOwnTimesSpeedsAndDirections) {
  const tCurrentOffset offset{.flood = {600, 1200, 0.5, 90}, .ebb = {-600, -1800, 2, 270}};
  const tCurrentPredictor sound(kYear, kStrait, offset);
  const auto there =
      tCurrentPredictor(kYear, kStrait, {.isReference = true}).PredictDay(kJune, 0, 1);
  for (const tCurrentEvent& event : there.events) {
    const auto at = [&](int later) { return sound.GetCurrentAt(event.time + later).value(); };
    if (event.type == tCurrentEvent::MaxFlood) {
      EXPECT_NEAR(at(1200).knots, event.knots / 2, 1e-3);
      EXPECT_EQ(at(1200).degrees, 90);
    } else if (event.type == tCurrentEvent::MaxEbb) {
      EXPECT_NEAR(at(-1800).knots, -event.knots * 2, 1e-3);
      EXPECT_EQ(at(-1800).degrees, 270);
    } else {
      EXPECT_NEAR(at(event.type == tCurrentEvent::SlackBeforeFlood ? 600 : -600).knots, 0, 1e-3);
    }
  }
}

TEST(Currents, ARotaryCurrentPeaksAlongItsAxisAndSlackensAcrossIt) {
  for (const float swing : {1.f, -1.f}) {
    const tCurrentStation shoal{.kind = tCurrentStation::AlongAndAcross,
                                .floodDegrees = 40,
                                .ebbDegrees = 220,
                                .first = {0, Only({{kM2, {2, 0}}})},
                                .second = {0, Only({{kM2, {0.4f * swing, float{kPi / 2}}}})}};
    const tCurrentPredictor predictor(kYear, shoal, {.isReference = true});
    const tCurrentDay day = predictor.PredictDay(kJune, 0, 332);
    ASSERT_GE(day.events.size(), 7u);
    for (const tCurrentEvent& event : day.events) {
      const bool floods = event.type == tCurrentEvent::MaxFlood;
      const bool peaks = floods || event.type == tCurrentEvent::MaxEbb;
      EXPECT_NEAR(event.knots, peaks ? 2 : 0.4, 1e-3);
      if (peaks) {
        EXPECT_NEAR(event.degrees, floods ? 40 : 220, 1);
      }
    }
    for (tTideTime at = kJune; at < kJune + 13 * kHour; at += 60) {
      const double along = Sum(shoal.first.constituents, at);
      if (std::abs(along) < 0.03) continue;
      ASSERT_EQ(predictor.GetCurrentAt(at)->knots > 0, along > 0) << (at - kJune) / 60;
    }
  }
}
