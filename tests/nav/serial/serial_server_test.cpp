#include "nav/serial/serial_server.h"

#include <gmock/gmock.h>

#include "core/checksum.h"
#include "nav/serial/serial_bench.h"
#include "services/pclink/pc_link.h"

namespace {

/** A plug that joins a port's two lines. */
class tLoop : public host::SerialLine {
 public:
  std::optional<int> Read(std::span<std::uint8_t> to) override {
    const std::size_t count = std::min(to.size(), bytes.size());
    std::copy_n(bytes.begin(), count, to.begin());
    bytes.erase(0, count);
    return static_cast<int>(count);
  }
  std::optional<int> Write(std::span<const std::uint8_t> from) override {
    bytes.append(from.begin(), from.end());
    return static_cast<int>(from.size());
  }
  bool IsDrained() override { return true; }
  void SetRate(int) override {}

 private:
  std::string bytes;
};

class SerialServerTest : public tSerialBench {
 protected:
  void TearDown() override {
    SerialServer().SetNmeaOutputHold(false);
    SerialServer().SetPassThrough(false, 1);
    Use({});
    tSerialBench::TearDown();
  }
  static void Use(const tSerialPortSettings& ports) {
    bench::Run([&] { kSerialPortSettings.Save(ports); });
  }
};

TEST_F(SerialServerTest, TakesSentencesOffThePortsInUse) {
  tSerialPortSettings ports;
  ports.port1.nmeaOut = true;
  ports.port2.nmeaIn = true;
  Use(ports);
  cables[1].Send("$GPGLL,1*00\r\n\n$GPGLL,2");
  cables[2].Send("noise\r\n$GPRM$GPRMC,3*00\r\n");
  bench::Wait(100);
  EXPECT_THAT(heard.sentences, testing::UnorderedElementsAre("1$GPGLL,1*00", "2$GPRMC,3*00"));
  cables[1].Send("*00\r\n");
  bench::Wait(100);
  EXPECT_EQ(heard.sentences.back(), "1$GPGLL,2*00");
}

TEST_F(SerialServerTest, SendsToThePortsThatWantIt) {
  SerialServer().SendNmeaSentence("$SDMTW,,C");
  tSerialPortSettings ports;
  ports.port1.nmeaOut = ports.port2.nmeaOut = true;
  Use(ports);
  EXPECT_EQ(cables[1].Rates().back(), 4800);
  EXPECT_EQ(cables[2].Rates().back(), 9600);
  SerialServer().SendNmeaSentence("$SDMTW,,C");
  SerialServer().SetNmeaOutputHold(true);
  SerialServer().SendNmeaSentence("$SDMTW,1.0,C");
  bench::Wait(100);
  EXPECT_EQ(Written(1), "$SDMTW,,C*1A\r\n");
  EXPECT_EQ(Written(2), "$SDMTW,,C*1A\r\n$SDMTW,1.0,C*35\r\n");
}

TEST_F(SerialServerTest, LeavesAPcItsPort) {
  PcLink().Open(1);
  tSerialPortSettings ports;
  ports.port1.nmeaOut = ports.port2.nmeaOut = true;
  Use(ports);
  SerialServer().SendNmeaSentence("$SDMTW,,C");
  bench::Wait(100);
  EXPECT_EQ(Written(1), "");
  EXPECT_EQ(Written(2), "$SDMTW,,C*1A\r\n");
  PcLink().Close();
}

TEST_F(SerialServerTest, JoinsAPcWithTheReceiver) {
  tSerialPortSettings ports;
  ports.port1.nmeaIn = true;
  ports.port1.baudIndex = 5;
  Use(ports);
  SerialServer().SetPassThrough(true, 1);
  Use(ports);
  bench::Wait(50);
  Written(0), Written(1);
  cables[1].Send("$to\r\n");
  cables[0].Send("$from\r\n");
  bench::Wait(50);
  EXPECT_EQ(Written(0), "$to\r\n");
  EXPECT_EQ(Written(1), "$from\r\n");
  EXPECT_EQ(cables[0].Rates().back(), 38400);
  EXPECT_THAT(heard.sentences, testing::ElementsAre("0$from"));
}

TEST_F(SerialServerTest, SendsBlocksOfUserDataToAPc) {
  tSerialPortSettings ports;
  ports.port1.nmeaOut = true;
  Use(ports);
  cables[1].TakeReceived();
  const std::vector<std::uint8_t> block(300, 7);
  SerialServer().SendDataBlock(block);
  SerialServer().SendDataBlock({});
  bench::Wait(1000);
  const std::string frame = cables[1].TakeReceived();
  ASSERT_EQ(frame.size(), 9u + 300 + 2);
  EXPECT_EQ(frame.substr(0, 8), std::string("\xAA\x55\x07\x00\x01\x2C\x00\x00", 8));
  EXPECT_EQ(static_cast<std::uint8_t>(frame[309]), Crc16(block) >> 8);
}

TEST_F(SerialServerTest, TestsAPortAndGivesItBack) {
  tSerialPortSettings ports;
  ports.port1.nmeaOut = true;
  Use(ports);
  bool passes = true;
  const auto test = [&] { passes = SerialServer().TestPort(1); };
  bench::Run(test);
  EXPECT_FALSE(passes) << "no plug";
  tSerialPorts::SetLineSource([](int) { return std::make_unique<tLoop>(); });
  bench::Run(test);
  EXPECT_TRUE(passes);

  tSerialPorts::SetLineSource([this](int port) { return cables.at(port).Plug(); });
  Use(ports);
  Written(1);
  SerialServer().SendNmeaSentence("$SDMTW,,C");
  bench::Wait(100);
  EXPECT_EQ(Written(1), "$SDMTW,,C*1A\r\n");
}

TEST_F(SerialServerTest, GivesTheRadarItsPort) {
  std::string echoes;
  SerialServer().radarData.Listen([&](auto bytes) { echoes.append(bytes.begin(), bytes.end()); });
  tSerialPortSettings ports;
  ports.port2.radar = true;
  ports.port2.baudIndex = 7;
  Use(ports);
  cables[2].Send("$echo");
  SerialServer().SendRadarData(std::vector<std::uint8_t>{'o', 'n'});
  bench::Wait(50);
  EXPECT_EQ(echoes, "$echo");
  EXPECT_EQ(Written(2), "on");
  EXPECT_EQ(cables[2].Rates().back(), 115200);
  EXPECT_THAT(heard.sentences, testing::IsEmpty());
  SerialServer().radarData.Forget();
}

}  // namespace
