#include "nav/serial/corrections.h"

#include <gmock/gmock.h>

#include "nav/serial/serial_bench.h"
#include "nav/serial/write_text.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

/** 299.0 kHz at 200 bits a second. */
const std::string kStation = "\xC1\xEE\xEE\xD7\xC0\xC0\xC0";
const std::string kReception = "\xC5\xC1\xC2\xC3";

class Corrections : public tSerialBench {
 protected:
  tReceiverLink receiver;
  tCorrections corrections{receiver};
  tSerialPortSettings ports;

  void SetUp() override {
    tSerialBench::SetUp();
    receiver.Open(115200);
    tSerialPorts::Open(1, 115200, corrections.Reader());
    ports.port1.beaconBinary = true;
    bench::Wait(20);
    cables[0].TakeReceived();
    cables[1].TakeReceived();
  }
  void TearDown() override { tSerialBench::TearDown(); }
  void Second() {
    bench::Wait(1000);
    corrections.OnSecond(ports);
    bench::Wait(20);
  }
};

TEST_F(Corrections, ComeFromTheStationThatTheUserWants) {
  Second();
  EXPECT_EQ(cables[1].TakeReceived(), "\xC1\xC5\xD7\xCE\xEE\xEE");
  cables[1].Send(kStation + kReception);
  Second();
  EXPECT_EQ(cables[1].TakeReceived(), "\xC1\xC5");
  ASSERT_EQ(heard.beacons.size(), 2u);
  EXPECT_EQ(heard.beacons[1].frequencyKHz, 299);
  EXPECT_EQ(heard.beacons[1].bitRateIndex, 3);
  EXPECT_EQ(heard.beacons[1].signalStrength, 66);
  EXPECT_EQ(heard.beacons[1].signalToNoise, 3);

  corrections.Apply({.beaconFrequencyKHz = 283.7F});
  cables[1].Send(kStation);
  Second();
  EXPECT_EQ(cables[1].TakeReceived(), "\xC1\xC5\xD7\xCE\xEC\xD5");
}

TEST_F(Corrections, AreAskedForInSentencesToo) {
  ports.port1.beaconBinary = false;
  ports.port1.beaconPslib = true;
  Second();
  EXPECT_EQ(Written(1), "$PSLIB,299.0,200*5A\r\n$PSLIB,,,J*22\r\n$PSLIB,,,K*23\r\n");
  corrections.Apply({.beaconAutoTune = true});
  Second();
  EXPECT_EQ(Written(1), "$PSLIB,0,0*44\r\n$PSLIB,,,J*22\r\n$PSLIB,,,K*23\r\n");
}

TEST_F(Corrections, ReachTheReceiverInPortions) {
  cables[1].Send(std::string(20, 'f'));
  bench::Wait(50);
  const std::string first = Written(0);
  EXPECT_THAT(first, HasSubstr("$PSRF108,15,102,102,"));
  EXPECT_THAT(first, Not(HasSubstr("$PSRF108,5,")));
  corrections.OnSecond(ports);
  EXPECT_THAT(Written(0), Not(HasSubstr("$PSRF108")));
  Second();
  EXPECT_THAT(Written(0), HasSubstr("$PSRF108,5,102,102,102,102,102*"));
}

TEST_F(Corrections, OfSatellitesTakeOverWhenTheBeaconIsSilent) {
  bench::Wait(5000);
  Second();
  EXPECT_THAT(Written(0), HasSubstr("$PSRF109,1,-1"));
  EXPECT_EQ(corrections.Source(), tDifferentialMode::Satellite);
  for (int second = 0; second < 6; ++second) {
    cables[1].Send(kReception);
    Second();
    EXPECT_THAT(Written(0), HasSubstr("$PSRF109,2,-1"));
  }
  EXPECT_EQ(corrections.Source(), tDifferentialMode::Beacon);
  Second();
  EXPECT_EQ(Written(0), "") << "an answer may be late";
  bench::Wait(5000);
  Second();
  EXPECT_THAT(Written(0), HasSubstr("$PSRF109,1,-1"));
}

}  // namespace
