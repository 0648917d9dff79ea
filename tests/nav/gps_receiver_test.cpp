#include <gmock/gmock.h>

#include <map>

#include "nav/gps/gps.h"
#include "nav/gps_bench.h"
#include "nav/serial/receiver_framer.h"
#include "nav/serial/serial_server.h"
#include "nav/serial/tell_gps.h"
#include "services/eventgen/event_generator.h"

namespace {

using testing::ElementsAre;

/** The module that units have built in, on the other end of port 0. It speaks at one speed only, and
 *  binary once it is asked to. */
class tFakeReceiver {
 public:
  tFakeReceiver(tSerialCable& cable, int baud) : cable(cable), baud(baud) {}

  bool isBinary = false;
  /** What it was told in its own protocol, by id. */
  std::map<int, std::vector<std::uint16_t>> told;

  /** Listens, speaks, and lets a second pass. */
  void Live() {
    const bool understands = cable.Rates().back() == baud;
    const std::string heard = cable.TakeReceived();
    if (understands && heard.find("$PRWIIPRO,,RBIN*") != heard.npos) isBinary = true;
    if (understands) {
      commands.Feed({reinterpret_cast<const std::uint8_t*>(heard.data()), heard.size()},
                    [this](auto message) { told[message.id] = message.words; });
    }
    if (!understands) {
      cable.Send(std::string(100, '\x5E'));
    } else if (isBinary) {
      Say(Solution());
    } else {
      cable.Send(Wire("GPRMC,120000,V,,,,,,,150608,,"));
    }
    bench::Wait(1000);
  }

  void Say(const tReceiverMessage& message) {
    const auto frame = ReceiverFrame(message);
    cable.Send({frame.begin(), frame.end()});
  }

  /** 54.5 N 10.25 E, 12 m above the sea, with 5 m/s to the south-east. */
  tReceiverMessage Solution() const {
    tReceiverMessage message{.id = 1000, .words = std::vector<std::uint16_t>(49)};
    auto& word = message.words;
    const auto put = [&](std::size_t at, std::int32_t value) {
      word[at] = static_cast<std::uint16_t>(value);
      word[at + 1] = static_cast<std::uint16_t>(value >> 16);
    };
    word[4] = hasFix ? 0 : 1;
    word[13] = 15, word[14] = 6, word[15] = 2008, word[16] = 12;
    put(21, 95120444);
    put(23, 17889624);
    put(25, 5600);
    word[27] = 4400;
    put(28, 500);
    word[30] = 2356;
    put(34, 500);
    return message;
  }
  bool hasFix = true;

 private:
  tSerialCable& cable;
  int baud;
  tReceiverFramer commands;
};

class GpsReceiver : public tGpsBench {};

TEST_F(GpsReceiver, IsFoundAtItsSpeedAndLedToAFix) {
  for (const int baud : {4800, 9600}) {
    SCOPED_TRACE(baud);
    SetUp();
    tFakeReceiver receiver(cables[0], baud);
    int seconds = 0;
    while ((heard.fixes.empty() || !heard.fixes.back().valid) && ++seconds < 10) receiver.Live();
    EXPECT_LE(seconds, 6);
    EXPECT_TRUE(receiver.isBinary);
  }
  const tGpsFix& fix = heard.fixes.back();
  EXPECT_NEAR(fix.latitude * kDegreesPerRadian, 54.5, 1e-6);
  EXPECT_NEAR(fix.longitude * kDegreesPerRadian, 10.25, 1e-6);
  EXPECT_NEAR(fix.altitudeFt * 0.3048, 12, 1e-6);
  EXPECT_NEAR(fix.speedKnots, 9.719, 1e-3);
  EXPECT_DOUBLE_EQ(fix.course, 2.356);
  EXPECT_TRUE(fix.is3D && fix.nativeSolution && fix.receiverPresent);
}

TEST_F(GpsReceiver, ThatSpeaksEveryOtherSecondIsHeardWheneverItBegins) {
  constexpr int kPeriodMs = 2000, kStepMs = 10, kBytesAStep = 4;
  const std::string sentence = Wire("GPRMC,120000,A,4800.0000,N,01100.0000,E,5,0,150608,,");
  const auto hasFix = [] { return !heard.fixes.empty() && heard.fixes.back().valid; };
  for (int startMs = 0; startMs < kPeriodMs; startMs += 100) {
    SetUp();
    bench::Wait(startMs);
    for (int ms = 0; ms < 20'000 && !hasFix(); ms += kStepMs) {
      const std::size_t at = ms % kPeriodMs / kStepMs * kBytesAStep;
      if (at < sentence.size() && cables[0].Rates().back() == 4800) {
        cables[0].Send(sentence.substr(at, kBytesAStep));
      }
      bench::Wait(kStepMs);
    }
    EXPECT_TRUE(hasFix()) << startMs;
  }
}

TEST_F(GpsReceiver, IsFoundSetUpAndKeptWheneverItComesWhileAPlotterTellsThePosition) {
  tPositionReport plotters;
  plotters.fix.SetPosition(tLatLon::Degrees(54.5, 10.25));
  plotters.fix.valid = true;
  const auto tellPlotters = [&] {
    TellGps<tNetworkPositionMail>(plotters, GPS().GetGpsSource().name.UniqueNumber());
  };
  for (int pause = 7; pause < 21; ++pause) {
    SCOPED_TRACE(pause);
    for (int i = 0; i < pause; ++i) {
      tellPlotters();
      bench::Wait(1000);
    }
    cables[0].TakeReceived();  // which nobody has heard
    tFakeReceiver receiver(cables[0], pause % 2 ? 4800 : 9600);
    const auto live = [&](int seconds) {
      for (; seconds > 0; --seconds) {
        tellPlotters();
        receiver.Live();
      }
      return cables[0].Rates();
    };
    const auto rates = live(20);
    EXPECT_FALSE(receiver.told.empty());
    EXPECT_EQ(live(20), rates);
  }
}

TEST_F(GpsReceiver, IsNotLookedForWhereSomebodyElseHasItsPort) {
  UsePorts(ReceiverOnPort1());
  tSerialPorts::Open(tReceiverLink::kPort, 57600, [](auto) {});
  bench::Wait(20'000);
  EXPECT_EQ(cables[0].Rates().back(), 57600);
}

TEST_F(GpsReceiver, IsSetUpOnce) {
  tFakeReceiver receiver(cables[0], 9600);
  receiver.isBinary = true;
  for (int i = 0; i < 15; ++i) receiver.Live();
  EXPECT_THAT(receiver.told,
              testing::UnorderedElementsAre(
                  std::pair(1005, std::vector<std::uint16_t>{0, 1, 0}),
                  std::pair(1214, std::vector<std::uint16_t>{0, 1, 60}),
                  std::pair(1217, std::vector<std::uint16_t>{0, 0, 0, 10000, 0, 15000, 0}),
                  std::pair(1221, std::vector<std::uint16_t>{0, 4, 0, 0, 0, 0, 0, 0, 0})));
  receiver.told.clear();
  receiver.Live();
  EXPECT_TRUE(receiver.told.empty());
  // It has missed what the user has set while another had its place.
  UsePorts(ReceiverOnPort1());
  bench::Wait(3000);
  UsePorts({});
  tFakeReceiver back(cables[0], 4800);
  back.isBinary = true;
  back.Live();
  back.Live();
  EXPECT_FALSE(back.told.empty());
}

TEST_F(GpsReceiver, HasItsPlaceBackFromAWorkshopsTheNextMorning) {
  UsePorts(ReceiverOnPort1());
  EXPECT_FALSE(SerialServer().receiver.IsOpen());
  bench::Run([] { EventGenerator().startUp.Repeat(tStartUpStep::Settings); });
  EXPECT_TRUE(SerialServer().receiver.IsOpen());
  EXPECT_FALSE(kSerialPortSettings.Load().HasExternalGps());
}

TEST_F(GpsReceiver, KeepsTheLastPositionWhenItLosesTheFix) {
  tFakeReceiver receiver(cables[0], 9600);
  receiver.isBinary = true;
  for (int i = 0; i < 6; ++i) receiver.Live();
  ASSERT_TRUE(heard.fixes.back().valid);
  receiver.hasFix = false;
  receiver.Live();
  EXPECT_FALSE(heard.fixes.back().valid);
  EXPECT_TRUE(heard.fixes.back().receiverPresent);
  EXPECT_NEAR(heard.fixes.back().latitude * kDegreesPerRadian, 54.5, 1e-6);

  bench::Wait(7000);  // pulled out
  EXPECT_FALSE(heard.fixes.back().receiverPresent);
  EXPECT_FALSE(GPS().IsReceiverDataPresent());
}

TEST_F(GpsReceiver, TellsOfSatellitesAndCorrections) {
  tFakeReceiver receiver(cables[0], 9600);
  receiver.isBinary = true;
  for (int i = 0; i < 5; ++i) receiver.Live();
  tReceiverMessage sky{.id = 1003, .words = std::vector<std::uint16_t>(45)};
  sky.words[5] = 150;
  sky.words[8] = 2;
  sky.words[12] = 17, sky.words[13] = static_cast<std::uint16_t>(-10000), sky.words[14] = 5000;
  receiver.Say(sky);
  tReceiverMessage channels{.id = 1002, .words = std::vector<std::uint16_t>(45)};
  channels.words[12] = 0b0101, channels.words[13] = 17, channels.words[14] = 42;
  receiver.Say(channels);
  receiver.Live();
  const tSatelliteStatus& status = heard.satellites.back();
  EXPECT_EQ(status.count, 2);
  EXPECT_EQ(status.satellites[1], (tGpsSatellite{17, -1, 0.5}));
  EXPECT_EQ(status.channels[1], (tGpsChannel{true, true, false, 17, 42}));
  // Without corrections the dilution counts: 12 m and 5 m, in the mean of the last fixes.
  for (int i = 0; i < 15; ++i) receiver.Live();
  EXPECT_NEAR(heard.fixes.back().positionErrorFt, 13 * 3.28084, 0.1);

  sky.words[8] = 13;
  receiver.Say(sky);
  receiver.Say(channels);
  receiver.Live();
  EXPECT_EQ(heard.satellites.back().count, 0) << "no more than there are places for";
}

}  // namespace
