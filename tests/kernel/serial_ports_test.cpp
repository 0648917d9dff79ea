#include "kernel/host/serial_ports.h"

#include <gmock/gmock.h>

#include "bench/serial_cable.h"
#include "bench/task_bench.h"

namespace {

class SerialPorts : public testing::Test {
 protected:
  tSerialCable cable;
  std::string received;

  void SetUp() override {
    bench::Wait(5);
    tSerialPorts::SetLineSource([this](int port) { return port == 1 ? cable.Plug() : nullptr; });
  }
  void TearDown() override {
    tSerialPorts::CloseAll();
    tSerialPorts::SetLineSource(nullptr);
  }
  bool Open(int port, int baud) {
    return tSerialPorts::Open(port, baud, [this](std::span<const std::uint8_t> bytes) {
      received.append(bytes.begin(), bytes.end());
    });
  }
  static bool Write(int port, const std::string& text) {
    return tSerialPorts::Write(port,
                               {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
  }
  static std::string Zeros(std::size_t count) { return std::string(count, '\0'); }
};

TEST_F(SerialPorts, CarriesBytesBothWaysAtTheLineSpeed) {
  EXPECT_TRUE(Open(1, 4800));
  cable.Send(std::string(960, 'x'));
  bench::Wait(1000);
  EXPECT_NEAR(static_cast<double>(received.size()), 480, 5);
  bench::Wait(1100);
  EXPECT_EQ(received.size(), 960u);

  EXPECT_TRUE(Write(1, "$GPGGA"));
  EXPECT_TRUE(Write(1, ",1"));
  bench::Wait(100);
  EXPECT_EQ(cable.TakeReceived(), Zeros(1) + "$GPGGA,1");
}

TEST_F(SerialPorts, LeadsThePeerToANewRate) {
  Open(1, 4800);
  Write(1, "old");
  EXPECT_FALSE(Open(1, 9600));
  Write(1, "new");
  bench::Wait(20);
  EXPECT_EQ(cable.Rates(), std::vector{4800});
  bench::Wait(200);
  EXPECT_EQ(cable.Rates(), (std::vector{4800, 9600}));
  EXPECT_EQ(cable.TakeReceived(), Zeros(1) + "old" + Zeros(17) + Zeros(2) + "new");
}

TEST_F(SerialPorts, TakesFortyWritesAndNothingDoublesWhenThePeerIsSlow) {
  Open(1, 38400);
  cable.SetRoom(4);
  std::string sent = Zeros(1);
  for (int i = 0; i < 40; ++i) {
    const std::string line = "line " + std::to_string(i) + "\r\n";
    ASSERT_TRUE(Write(1, line));
    sent += line;
  }
  EXPECT_FALSE(Write(1, "too much"));
  std::string arrived;
  while (arrived.size() < sent.size()) {
    cable.SetRoom(7);
    bench::Wait(10);
    const std::string more = cable.TakeReceived();
    ASSERT_FALSE(more.empty());
    arrived += more;
  }
  EXPECT_EQ(arrived, sent);
}

TEST_F(SerialPorts, CarriesOnWhenTheDeviceComesBack) {
  Open(1, 19200);
  cable.PullOut();
  bench::Wait(100);
  EXPECT_TRUE(Write(1, "kept"));
  bench::Wait(2000);
  EXPECT_EQ(cable.TakeReceived(), Zeros(2) + "kept");
  EXPECT_EQ(cable.Rates().back(), 19200);
}

TEST_F(SerialPorts, GiveADeviceThatComesLateNothingOld) {
  Open(1, 19200);
  bench::Wait(100);
  cable.PullOut();
  tSerialPorts::SetLineSource([](int) { return nullptr; });
  bench::Wait(100);
  for (int i = 0; i < 100; ++i) {
    EXPECT_TRUE(Write(1, i < 80 ? "old " : "new "));
    bench::Wait(100);
  }
  tSerialCable late;
  tSerialPorts::SetLineSource([&](int) { return late.Plug(); });
  bench::Wait(2000);
  EXPECT_THAT(late.TakeReceived(),
              testing::AllOf(testing::HasSubstr("new"), testing::Not(testing::HasSubstr("old"))));
}

TEST_F(SerialPorts, TellANewDeviceOnlyTheLastRate) {
  Open(1, 9600);
  cable.PullOut();
  bench::Wait(100);
  cable.TakeReceived();
  // As the search for a receiver does.
  for (int i = 0; i < 40; ++i) tSerialPorts::SetBaudRate(1, i % 2 == 0 ? 4800 : 9600);
  Write(1, "here");
  tSerialPorts::SetBaudRate(1, 4800);
  bench::Wait(1050);
  EXPECT_EQ(cable.TakeReceived(), Zeros(1) + "here");
  EXPECT_EQ(cable.Rates(), (std::vector{9600, 4800}));
}

TEST_F(SerialPorts, LeadADeafPeerStraightToTheLastRate) {
  Open(1, 9600);
  cable.SetRoom(0);
  for (int i = 0; i < 100; ++i) {
    tSerialPorts::SetBaudRate(1, i % 2 == 0 ? 38400 : 4800);
    bench::Wait(30);
  }
  cable.SetRoom(-1);
  bench::Wait(100);
  EXPECT_EQ(cable.TakeReceived(), Zeros(1) + Zeros(17) + Zeros(2));
  EXPECT_EQ(cable.Rates(), (std::vector{9600, 4800}));
}

TEST_F(SerialPorts, AreQuietWithoutALine) {
  EXPECT_TRUE(Open(0, 4800));
  EXPECT_FALSE(Write(0, "x"));
  for (int port : {-1, 4}) {
    EXPECT_FALSE(Open(port, 4800));
    EXPECT_FALSE(Write(port, "x"));
    tSerialPorts::SetBaudRate(port, 9600);
    tSerialPorts::Close(port);
  }
  Open(1, 4800);
  tSerialPorts::Close(1);
  EXPECT_FALSE(Write(1, "x"));
}

}  // namespace
