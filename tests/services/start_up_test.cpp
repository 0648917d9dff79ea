#include "services/eventgen/start_up.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

using tService = tComponent;
using tStep = tStartUpStep;

TEST(StartUp, EveryOrderOfRegistrationBringsAllStepsUp) {
  struct {
    tStep step;
    std::vector<tService> services;
    std::vector<tStep> after;
  } const rows[] = {
      {tStep::Demo, {}, {tStep::Radar, tStep::Sonar, tStep::Navigation}},
      {tStep::Navigation, {tService::Gps}, {tStep::Settings}},
      {tStep::Sonar, {tService::Sonar}, {tStep::Settings}},
      {tStep::Serial, {tService::SerialServer}, {tStep::Settings}},
      {tStep::Radar, {}, {tStep::Serial}},
      {tStep::Settings, {tService::DataStorage}, {}},
      {tStep::Audio, {tService::Audio}, {tStep::Settings}},
  };
  std::vector order{tService::Audio, tService::DataStorage, tService::Gps, tService::SerialServer,
                    tService::Sonar};
  do {
    tStartUp startUp;
    std::vector<tStep> ran;
    for (const auto& row : rows) {
      startUp.Add({row.step, row.services, row.after, [&] { ran.push_back(row.step); }});
    }
    for (const tService service : order) {
      startUp.OnRegistered(service);
      startUp.OnRegistered(service);
    }
    ASSERT_EQ(ran.size(), std::size(rows));
    const auto place = [&](tStep step) { return std::ranges::find(ran, step); };
    for (const auto& row : rows) {
      for (const tStep first : row.after) EXPECT_LT(place(first), place(row.step));
    }
    EXPECT_TRUE(std::ranges::equal(startUp.Log(), ran, {}, &tStartUp::tRecord::step));
  } while (std::ranges::next_permutation(order).found);
}

TEST(StartUp, OnlySettingsThatWereTakenOverAreTakenOverAgain) {
  tStartUp startUp;
  int early = 0, late = 0;
  startUp.Add({tStep::Settings, {tService::DataStorage}, {}, [&] { ++early; }});
  startUp.Add({tStep::Settings, {tService::Gps}, {}, [&] { ++late; }});
  startUp.OnRegistered(tService::DataStorage);
  startUp.Repeat(tStep::Settings);
  EXPECT_EQ(early, 2);
  EXPECT_EQ(late, 0);
  EXPECT_FALSE(startUp.IsDone(tStep::Settings));
}

}  // namespace
