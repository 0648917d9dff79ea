#include <gtest/gtest.h>

#include "nav/gps/gps.h"
#include "nav/gps_bench.h"
#include "services/eventgen/event_generator.h"
#include "userdata/settings/gps_receiver.h"
#include "userdata/settings/nav_destination.h"
#include "userdata/settings/recordings.h"

namespace {

class GpsSimulator : public tGpsBench {
 protected:
  static void Sail(const tGpsSimulator& settings) {
    bench::Run([&] { kGpsSimulator.Save(settings); });
    heard = {};
  }
  static void Play(bool sonar, bool radar) {
    bench::Run([&] {
      kSonarSimulator.Save({{.on = sonar, .movesBoat = kSonarSimulator.Load().movesBoat}});
      kRadarSimulator.Save({{.on = radar, .movesBoat = kRadarSimulator.Load().movesBoat}});
    });
  }
  static void Follow(const tSimulatedMotion& motion, tBoatMover by = tBoatMover::SonarLog) {
    bench::Run([&] { GPS().SetSimulatedMotion(by, motion); });
  }
  /** From a receiver on port 1. */
  void HearFix() {
    cables[1].Send(Wire("GPRMC,,A,5430.0000,N,01015.0000,E,5.0,90.0,150608,,"));
    bench::Wait(1000);
  }
  static tSimulatedMotion NearHelgoland() {
    return {.position = tLatLon::Degrees(54, 8), .course = 1, .speedKnots = 6};
  }
};

TEST_F(GpsSimulator, SailsByCourseAndSpeed) {
  Sail({.latitude = 0.9, .longitude = 0.1, .course = kHalfPi, .speed = 3600, .simulating = true});
  bench::Wait(3000);
  ASSERT_EQ(heard.fixes.size(), 3u);
  const tGpsFix& fix = heard.fixes.back();
  EXPECT_TRUE(fix.valid && fix.simulated && fix.is3D);
  // A mile a second, on a parallel.
  EXPECT_NEAR((fix.longitude - heard.fixes[0].longitude) * std::cos(0.9) * kNauticalMilesPerRadian,
              2, 0.01);
  EXPECT_NEAR(fix.latitude, 0.9, 1e-9);
}

TEST_F(GpsSimulator, StopsAtThePole) {
  tSimulatedBoat boat;
  boat.Apply({.latitude = kHalfPi - 1e-6, .longitude = 1, .speed = 1000, .simulating = true});
  const tGpsFix fix = boat.Sail(0);
  EXPECT_EQ(fix.latitude, kHalfPi);
  EXPECT_EQ(fix.longitude, 1);
}

TEST_F(GpsSimulator, FollowsARecording) {
  Play(true, false);
  Follow(NearHelgoland());
  bench::Wait(1000);
  EXPECT_EQ(heard.fixes.back().Position(), NearHelgoland().position);
  tSimulatedMotion impossible = NearHelgoland();
  impossible.position.lat = impossible.speedKnots = 5000;
  Follow(impossible);
  bench::Wait(1000);
  EXPECT_EQ(heard.fixes.back().Position(), NearHelgoland().position);
  bench::Wait(6000);
  EXPECT_NE(heard.fixes.back().Position(), NearHelgoland().position) << "sails on in the silence";
}

TEST_F(GpsSimulator, WhatTheUserWantsOfHisBoatLeavesARecordingAlone) {
  Play(true, false);
  Follow(NearHelgoland());
  Sail({.latitude = 0.5, .speed = 80, .simulating = true});
  bench::Wait(1000);
  EXPECT_EQ(heard.fixes.back().speedKnots, 6);
  Play(false, false);
  bench::Wait(1000);
  EXPECT_EQ(heard.fixes.back().speedKnots, 80);
}

TEST_F(GpsSimulator, ARecordingThatIsLookedAtTurnsNoBoatAtHerBerth) {
  const auto lie = [this] {
    cables[1].Send(Wire("GPRMC,,A,5430.0000,N,01015.0000,E,0.0,0.0,150608,,"));
    bench::Wait(1000);
  };
  UsePorts(ReceiverOnPort1());
  HearFix();
  for (int i = 0; i < 3; ++i) lie();
  const double berth = heard.fixes.back().course;
  EXPECT_NEAR(berth, kHalfPi, 0.02);
  Play(true, false);
  Follow(NearHelgoland());
  bench::Wait(1000);
  EXPECT_NEAR(heard.fixes.back().course, NearHelgoland().course, 1e-9);
  Play(false, false);
  lie();
  EXPECT_EQ(heard.fixes.back().course, berth);
}

TEST_F(GpsSimulator, GivesWayToAReceiverAndStaysOff) {
  UsePorts(ReceiverOnPort1());
  Sail({.latitude = 0.9, .simulating = true});
  HearFix();
  HearFix();
  EXPECT_FALSE(heard.fixes.back().simulated);
  EXPECT_FALSE(kGpsSimulator.Load().simulating) << "whoever saves the record would start it again";

  // Steering along a route turns only a boat that is being simulated.
  bench::Run([] { GPS().SteerSimulator(2); });
  HearFix();
  EXPECT_FALSE(heard.fixes.back().simulated);
  EXPECT_NE(kGpsSimulator.Load().course, 2);
}

TEST_F(GpsSimulator, IsRefusedWhileAReceiverAppears) {
  Play(true, false);
  UsePorts(ReceiverOnPort1());
  HearFix();
  HearFix();
  Follow(NearHelgoland());
  HearFix();
  EXPECT_FALSE(heard.fixes.back().simulated);
  Follow(NearHelgoland());
  bench::Wait(1000);
  EXPECT_TRUE(heard.fixes.back().simulated);
}

TEST_F(GpsSimulator, TheRecordingThatWasToldLastMovesTheBoat) {
  using enum tBoatMover;
  tSimulatedMotion elsewhere = NearHelgoland();
  elsewhere.position = tLatLon::Degrees(50, -1);
  Play(true, false);
  EXPECT_EQ(GPS().Mover(), Receiver) << "until the log has a position";
  Follow(NearHelgoland());
  EXPECT_EQ(GPS().Mover(), SonarLog);

  Play(true, true);
  EXPECT_FALSE(kSonarSimulator.Load().movesBoat);
  Follow(elsewhere, RadarLog);
  Follow(NearHelgoland(), SonarLog);
  bench::Wait(1000);
  EXPECT_EQ(heard.fixes.back().Position(), elsewhere.position);

  Play(false, true);
  EXPECT_EQ(GPS().Mover(), RadarLog);
  bench::Run([] { kRadarSimulator.Save({{.on = true, .movesBoat = false}}); });
  EXPECT_EQ(GPS().Mover(), Receiver) << "\"Simulate Position\" went out while the log plays on";
  Follow(elsewhere, RadarLog);
  EXPECT_EQ(GPS().Mover(), Receiver) << "a position that was still on its way";
}

TEST_F(GpsSimulator, ALentBoatComesBackToWhereTheUserLeftHer) {
  const tLatLon left = tLatLon::Degrees(50, -1);
  Sail({.latitude = left.lat, .longitude = left.lon, .speed = 0, .simulating = true});
  bench::Wait(1000);
  bench::Run([] { kSonarSimulator.Save({{.on = true, .movesBoat = true}}); });
  Follow(NearHelgoland());
  bench::Wait(1000);
  EXPECT_EQ(heard.fixes.back().Position(), NearHelgoland().position);
  Play(false, false);
  bench::Wait(1000);
  EXPECT_EQ(heard.fixes.back().Position(), left);
}

TEST_F(GpsSimulator, TheUsersBoatIsLentToARecordingOnly) {
  using enum tBoatMover;
  bench::Run([] { GPS().LetMove(User); });
  Play(true, true);
  EXPECT_EQ(GPS().Mover(), User) << "\"Simulate Position\" went out in both";
  bench::Run([] { kRadarSimulator.Save({{.on = true, .movesBoat = true}}); });
  EXPECT_EQ(GPS().Mover(), RadarLog);
  Play(true, false);
  EXPECT_EQ(GPS().Mover(), User);
  Play(false, false);
  EXPECT_EQ(GPS().Mover(), User);
  bench::Run([] { GPS().LetMove(Receiver); });
  EXPECT_EQ(GPS().Mover(), Receiver);
}

TEST_F(GpsSimulator, GoesOnAfterAStartWhereNoReceiverWasHeard) {
  using enum tSailedBy;
  const tLatLon left = tLatLon::Degrees(50, -1);
  const struct {
    bool manual, isWaiting;  // as earlier versions kept a boat that a recording had
    tSailedBy boat;
    bool goesOn;
  } cases[] = {{true, false, SimulatedBoat, true},
               {true, false, ShownBoat, false},
               {false, true, SimulatedBoat, true},
               {false, false, SimulatedBoat, false}};
  for (const auto& [manual, isWaiting, boat, goesOn] : cases) {
    bench::Run([&] {
      kGpsSimulator.Save({.speed = 0, .simulating = true, .manual = manual});
      kUsersBoat.Save({left, isWaiting});
      kNavDestination.Save({.boat = boat});
      EventGenerator().ReloadSettings();
    });
    bench::Wait(1000);
    EXPECT_EQ(GPS().Mover(), goesOn ? tBoatMover::User : tBoatMover::Receiver);
    if (goesOn) {
      EXPECT_EQ(heard.fixes.back().Position(), left);
    }
  }
}

}  // namespace
